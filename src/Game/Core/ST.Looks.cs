using System.Numerics;

namespace Game;

public static partial class ST
{
    private const double FlashDelay = 0.065;

    public static readonly int GrayscaleAmountID = PropertySet.IdOf("_GrayscaleAmount");
    public static readonly int FlatRimSizeID = Material.RimSizeId;
    public static readonly int BaseColorID = Material.BaseColorId;
    public static readonly int ColorDimID = Material.ColorDimId;
    public static readonly int TextureImpactID = Material.TextureImpactId;
    public static readonly int EmissionColor = Material.EmissionId;

    /// <summary>For words about what went well, or can be paid.</summary>
    public static Color Good => Theme.Current.Color("good");

    /// <summary>For words about what failed, or is missing.</summary>
    public static Color Bad => Theme.Current.Color("bad");

    // Motion beside something that moves itself.

    /// <summary>Moves to a place beside another object, in the world's directions, and goes along with it meanwhile.</summary>
    public static Tween DOMoveInTargetLocalSpace(this Transform transform, Transform target, Vector3 targetLocalEndPosition, float duration) => Tweens.To(
        transform,
        () => target.Alive() ? transform.Position - target.Position : Vector3.Zero,
        offset =>
        {
            if (target.Alive())
                transform.Position = target.Position + offset;
        },
        targetLocalEndPosition, duration);

    /// <summary>The same for turning.</summary>
    public static Tween DORotateQuaternionLocalSpace(this Transform transform, Transform target, Quaternion endValue, float duration) => Tweens.To(
        transform,
        () => target.Alive() ? Quaternion.Inverse(target.Rotation) * transform.Rotation : Quaternion.Identity,
        turn =>
        {
            if (target.Alive())
                transform.Rotation = target.Rotation * turn;
        },
        endValue, duration);

    /// <summary>All pictures of a part of the interface without colour: it is locked, or not reached yet.</summary>
    public static void ShowGray(this SceneObject part, bool isGray)
    {
        foreach (var picture in part.GetAllInChildren<Image>())
            picture.Grayscale = isGray ? 1 : 0;
    }

    /// <summary>A bubble says why, when somebody touches the button while it is locked. Without an answer there is none.</summary>
    public static void ExplainLock(this Button button, Func<string?> why) => button.Refused.Add(() =>
    {
        if (why() is { } text)
            UIManager.BubbleNotification(button.Transform, text, 2, targetType: TutorialTargetType.RectTransformSSOverlay);
    });

    // Places of the interface.

    /// <summary>Where a rectangle must be anchored so that its middle lies on another's.</summary>
    public static Vector2 RelativeAnchoredPosition(RectTransform from, RectTransform to) =>
        RelativeAnchoredPosition(new Vector2(from.Position.X, from.Position.Y), to)
            + (new Vector2(0.5f) - from.Pivot) * from.Size - (new Vector2(0.5f) - to.Pivot) * to.Size;

    /// <summary>Where a rectangle must be anchored so that its pivot lies on a point of the screen.</summary>
    public static Vector2 RelativeAnchoredPosition(Vector2 from, RectTransform to) => to.AnchoredPosition + to.FromScreen(from);

    /// <summary>A rectangle's place on another canvas.</summary>
    public static Vector2 ConvertToOverlayCanvas(RectTransform joyStickBackgroundRect, Canvas cameraCanvas, Canvas overlayCanvas) =>
        overlayCanvas.Rect.FromScreen(cameraCanvas.ToScreen(joyStickBackgroundRect.Position));

    // Surfaces.

    /// <summary>Colours a surface for good, from whatever it shows now.</summary>
    /// <param name="textureImpact">How much of its own colours is left.</param>
    public static void AnimateColor(Renderer renderer, Color desiredColor, float duration, float textureImpact = 1)
    {
        var material = renderer.OwnMaterial();
        Tweens.Finish(material, callbacks: false);
        Tweens.Stop(material);
        material.TweenColor(BaseColorID, desiredColor, duration).Ease(Ease.OutQuart);
        material.TweenColor(ColorDimID, desiredColor, duration).Ease(Ease.OutQuart);
        material.TweenFloat(TextureImpactID, textureImpact, duration).Ease(Ease.OutQuart);
    }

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
