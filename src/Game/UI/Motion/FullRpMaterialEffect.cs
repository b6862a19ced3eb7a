namespace Game;

/// <summary>Makes a bright line sweep across an image every few seconds.</summary>
public sealed class FullRpMaterialEffect : Component
{
    private const double Pause = 2;
    public Image Image = null!;
    private Tween shine;
    private bool isReady;

    protected override void FirstFrame()
    {
        isReady = true;
        Play();
    }

    protected override void Activated()
    {
        if (isReady)
            Play();
    }

    private void Play()
    {
        var material = Image.Material;
        Tweens.Stop(material);
        shine.Stop();
        Animate("_GradBoostX", 5, 3).Loops(-1, LoopMode.BackAndForth);
        Animate("_GradBoostY", 5, 6).Loops(-1, LoopMode.BackAndForth);
        shine = Tweens.Sequence(this).Wait(Pause).Append(Animate("_ShineLocation", 1, 1)).Loops(-1);

        Tween Animate(string property, float to, double seconds) =>
            Tweens.To(material, () => material.GetFloat(property), value => material.SetFloat(property, value), to, seconds).From(0).Link(Object);
    }
}
