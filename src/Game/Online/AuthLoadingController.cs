namespace Game;

/// <summary>A cover for sign-in whose ground darkens each time it is shown.</summary>
public partial class AuthLoadingController : Component
{
    public Image bgImage = null!;

    protected override void Activated()
    {
        Tweens.Stop(bgImage);
        bgImage.TweenAlpha(0.65f, 0.5).From(0).RealTime();
    }
}
