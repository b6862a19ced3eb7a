namespace Game;

/// <summary>Covers the screen while the player is being signed in. The background fades in.</summary>
public class AuthLoadingController : Component
{
    public Image bgImage = null!;

    protected override void Activated()
    {
        Tweens.Stop(bgImage);
        bgImage.TweenAlpha(0.65f, 0.5).From(0).RealTime();
    }
}
