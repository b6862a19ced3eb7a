namespace Game;

/// <summary>A light runs over the picture as soon as it is shown, and again from time to time.</summary>
public sealed partial class SlotSweep : Component
{
    private const string Light = "_ShineLocation";

    public float duration = 0.6f;
    public float interval = 3.6f;
    private float time;
    private Image? picture;

    protected override void Activated() => time = 0;

    protected override void Frame()
    {
        time = (time + Time.RealStep) % interval;
        (picture ??= Get<Image>())?.Material.SetFloat(Light, time < duration ? time / duration : 0);
    }
}
