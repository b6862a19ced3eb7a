using System.Numerics;

namespace Game;

public static partial class ST
{
    private const double FlashDelay = 0.065;

    // Not used by the game.
    public static readonly int GrayscaleAmountID = PropertySet.IdOf("_GrayscaleAmount");
    public static readonly int FlatRimSizeID = Material.RimSizeId;

    public static readonly int BaseColorID = Material.BaseColorId;
    public static readonly int ColorDimID = Material.ColorDimId;
    public static readonly int TextureImpactID = Material.TextureImpactId;

    /// <summary>Not used by the game.</summary>
    public static readonly int EmissionColor = Material.EmissionId;

    /// <summary>Color of texts about success, and of prices that the player can afford.</summary>
    public static Color Good => Theme.Current.Color("good");

    /// <summary>Color of texts about failure, and of things that the player lacks.</summary>
    public static Color Bad => Theme.Current.Color("bad");

    /// <summary>Moves an object to an offset (in world directions) from another object, and follows that object during the movement.</summary>
    public static Tween DOMoveInTargetLocalSpace(this Transform transform, Transform target, Vector3 targetLocalEndPosition, float duration) => Tweens.To(
        transform,
        () => target.Alive() ? transform.Position - target.Position : Vector3.Zero,
        offset =>
        {
            if (target.Alive())
                transform.Position = target.Position + offset;
        },
        targetLocalEndPosition, duration);

    /// <summary>Not used by the game: rotates an object relative to another object, and follows that object's rotation during the animation.</summary>
    public static Tween DORotateQuaternionLocalSpace(this Transform transform, Transform target, Quaternion endValue, float duration) => Tweens.To(
        transform,
        () => target.Alive() ? Quaternion.Inverse(target.Rotation) * transform.Rotation : Quaternion.Identity,
        rotation =>
        {
            if (target.Alive())
                transform.Rotation = target.Rotation * rotation;
        },
        endValue, duration);

    /// <summary>Shows all images of a UI element in gray, for example because it is locked, or in color again.</summary>
    public static void ShowGray(this SceneObject part, bool isGray)
    {
        foreach (var picture in part.GetAllInChildren<Image>())
            picture.Grayscale = isGray ? 1 : 0;
    }

    /// <summary>
    /// Shows a bubble that explains why a button is locked when the player clicks it. If <paramref name="why"/> returns null, there is no bubble.
    /// </summary>
    public static void ExplainLock(this Button button, Func<string?> why) => button.Refused.Add(() =>
    {
        if (why() is { } text)
            UIManager.BubbleNotification(button.Transform, text, 2);
    });

    /// <summary>Not used by the game: returns the anchored position that centers <paramref name="to"/> on <paramref name="from"/>.</summary>
    public static Vector2 RelativeAnchoredPosition(RectTransform from, RectTransform to) =>
        RelativeAnchoredPosition(new Vector2(from.Position.X, from.Position.Y), to)
            + (new Vector2(0.5f) - from.Pivot) * from.Size - (new Vector2(0.5f) - to.Pivot) * to.Size;

    /// <summary>Not used by the game: returns the anchored position that moves the pivot of a rectangle to a position on the screen.</summary>
    public static Vector2 RelativeAnchoredPosition(Vector2 from, RectTransform to) => to.AnchoredPosition + to.FromScreen(from);

    /// <summary>Not used by the game: returns the position of a rectangle on another canvas.</summary>
    public static Vector2 ConvertToOverlayCanvas(RectTransform joyStickBackgroundRect, Canvas cameraCanvas, Canvas overlayCanvas) =>
        overlayCanvas.Rect.FromScreen(cameraCanvas.ToScreen(joyStickBackgroundRect.Position));

    /// <summary>Permanently changes the color of a renderer, starting from its current color.</summary>
    /// <param name="textureImpact">Fraction (0 to 1) of the texture's own colors that remains visible.</param>
    public static void AnimateColor(Renderer renderer, Color desiredColor, float duration, float textureImpact = 1)
    {
        var material = renderer.OwnMaterial();
        Tweens.Finish(material, callbacks: false);
        Tweens.Stop(material);
        material.TweenColor(BaseColorID, desiredColor, duration).Ease(Ease.OutQuart);
        material.TweenColor(ColorDimID, desiredColor, duration).Ease(Ease.OutQuart);
        material.TweenFloat(TextureImpactID, textureImpact, duration).Ease(Ease.OutQuart);
    }

    /// <summary>Shows a renderer in one color, which then fades to another.</summary>
    /// <param name="textureImpact">Whether the flash covers the texture's own colors and then reveals them again.</param>
    /// <param name="textureImpactFrom">Fraction (0 to 1) of the texture's own colors that is visible at first.</param>
    /// <param name="forced">Whether to show the flash even if the player has disabled flashes.</param>
    public static void AnimateSkinColorFromSingle(
        Renderer renderer, Color desiredColor, Color colorFrom, float duration, bool textureImpact = true, float textureImpactFrom = 0, bool forced = false)
    {
        if (!SaveManager.options.screenFlashesOn && !forced)
            return;
        Show(0);
        Tweens.Progress(renderer, duration, Show).Ease(Ease.OutSine).Delay(FlashDelay);

        void Show(float progress)
        {
            renderer.Tint = Color.Lerp(colorFrom, desiredColor, progress);
            if (textureImpact)
                renderer.Cover = renderer.Tint.WithAlpha((1 - textureImpactFrom) * (1 - progress));
        }
    }

    /// <summary>Shows a puff of smoke in which something appears or disappears.</summary>
    /// <param name="size">Factor for the normal size.</param>
    /// <param name="seconds">Seconds until the puff is removed.</param>
    public static void Puff(Vector3 position, float size = 1, double seconds = 2)
    {
        if (ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", position) is not { } puff)
            return;
        puff.Transform.LocalScale *= size;
        puff.Destroy(seconds);
    }
}
