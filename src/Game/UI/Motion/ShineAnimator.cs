namespace Game;

/// <summary>Not used by the game: makes a bright line sweep across its image repeatedly.</summary>
public sealed class ShineAnimator : Component
{
    public float duration = 1;

    /// <summary>Seconds between one sweep and the next.</summary>
    public float interval = 1;

    protected override void FirstFrame()
    {
        var material = Get<Image>()!.Material;
        Tweens.Sequence(this)
            .Append(material.TweenFloat("_ShineLocation", 1, duration).From(0).Ease(Ease.InQuad))
            .Join(material.TweenFloat("_ShineWidth", 0.2f, duration / 2).From(0.05f).Ease(Ease.Linear))
            .Insert(duration / 1.25, material.TweenFloat("_ShineWidth", 0.05f, duration / 2).Ease(Ease.Linear))
            .Wait(interval)
            .Loops(-1);
    }
}
