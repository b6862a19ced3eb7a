using System.Numerics;

namespace Game;

/// <summary>A symbol above an object in the world. Its ring can fill while the hero stays close.</summary>
public class SymbolHolderUI : Component
{
    private const float PlacedHeight = 5;
    private const float FollowingHeight = 6;

    /// <summary>Squared horizontal distance within which the hero must stay while the ring fills.</summary>
    private const float SqrRange = 10;

    public CanvasGroup group = null!;

    /// <summary>Background of the symbol. Its color also fills icons that are only outlined.</summary>
    public Image background = null!;
    public Image symbol = null!;
    public Image outline = null!;
    public Image circle = null!;
    public Image radialFill = null!;

    [NotAuthored] public float vectorUpOffset;
    [NotAuthored] public Transform? attachTo;
    [NotAuthored] public bool initialized;
    [NotAuthored] public bool startedProcess;
    [NotAuthored] public Action? onCancel;
    [NotAuthored] public float originalScale = 1;

    private static PlayerController? player => ST.Hero;

    /// <param name="filled">Whether the whole icon is colored, or only its outline.</param>
    /// <param name="iconColor">Color of the icon. The default value stands for white.</param>
    public void SetSymbol(
        Vector3 position, string iconKey, bool filled = true, bool circled = false, Transform? attachTo = null, float scale = 1, float offset = 0,
        Color iconColor = default)
    {
        vectorUpOffset = offset;
        Transform.Position = position + Vector3.UnitY * (offset + PlacedHeight);
        group.TweenAlpha(1, 0.2).From(0);
        this.attachTo = attachTo;
        Transform.LocalScale = new(scale);
        originalScale = scale;
        var color = iconColor.R * iconColor.R + iconColor.G * iconColor.G + iconColor.B * iconColor.B + iconColor.A * iconColor.A < 1e-10f
            ? Color.White
            : iconColor;
        symbol.Color = filled ? color : background.Color;
        outline.Object.Active = !filled;
        if (!filled)
        {
            outline.Color = color;
            ST.UIManager.SetSpriteAsync(outline, iconKey);
        }
        ST.UIManager.SetSpriteAsync(symbol, iconKey);
        circle.Object.Active = circled;
        initialized = true;
    }

    public void SetRadialProgress(float duration, float startValue, Action? onComplete, Action? onCancel, float scaleMultiplier = 1)
    {
        if (startedProcess)
            return;
        startedProcess = true;
        radialFill.FillAmount = startValue;
        radialFill.TweenFill(1, duration).Ease(Ease.Linear).OnEnd(() =>
        {
            onComplete?.Invoke();
            group.TweenAlpha(0, 0.2);
        });
        Transform.TweenScale(originalScale * scaleMultiplier, 0.2);
        this.onCancel = onCancel;
    }

    public void Cancel()
    {
        startedProcess = false;
        onCancel?.Invoke();
        Tweens.Stop(radialFill);
        StopAllRoutines();
        Tweens.Stop(Transform);
        Transform.LocalScale = new(originalScale);
        radialFill.FillAmount = 0;
    }

    protected override void Frame()
    {
        if (!initialized)
            return;
        if (attachTo.Alive())
            Transform.Position = attachTo.Position + Vector3.UnitY * (vectorUpOffset + FollowingHeight);
        Get<FaceCamera>()?.UpdateBillboard();
        if (!startedProcess || player is not { } hero)
            return;
        if (!hero.CanOperate || attachTo.Alive() && (attachTo.Position - hero.Transform.Position).Flat().LengthSquared() > SqrRange)
            Cancel();
    }

    protected override void Destroyed() => onCancel = null;
}
