namespace Game;

/// <summary>Moves a shine across an image when it appears, and repeats this at regular intervals.</summary>
public sealed class SlotSweep : Component
{
    private const string Light = "_ShineLocation";

    public float duration = 0.6f;
    public float interval = 3.6f;
    private float time;
    private Image? image;

    protected override void Activated() => time = 0;

    protected override void Frame()
    {
        time = (time + Time.RealStep) % interval;
        (image ??= Get<Image>())?.Material.SetFloat(Light, time < duration ? time / duration : 0);
    }
}
