namespace Game;

public static partial class ST
{
    private const double FlashDelay = 0.065;

    /// <summary>A body lights up in one colour and goes back to another.</summary>
    /// <param name="textureImpact">Its own colours vanish at first and come back.</param>
    /// <param name="textureImpactFrom">How much of its own colours is left at first.</param>
    /// <param name="forced">Even when the player has switched flashes off.</param>
    public static void AnimateSkinColorFromSingle(
        Renderer renderer, Color desiredColor, Color colorFrom, float duration, bool textureImpact = true, float textureImpactFrom = 0, bool forced = false)
    {
        if (!SaveManager.options.screenFlashesOn && !forced)
            return;
        Show(0);
        Tweens.Share(renderer, duration, Show).Ease(Ease.OutSine).Delay(FlashDelay);

        void Show(float part)
        {
            renderer.Tint = Color.Lerp(colorFrom, desiredColor, part);
            if (textureImpact)
                renderer.Cover = renderer.Tint.WithAlpha((1 - textureImpactFrom) * (1 - part));
        }
    }
}
