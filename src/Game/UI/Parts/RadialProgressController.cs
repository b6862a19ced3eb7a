using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// A ring that fills while the hero is busy. It is canceled when he walks away or can no longer act.
/// Create it with <see cref="UIManager.RadialProgress"/>.
/// </summary>
public class RadialProgressController : Component
{
    private const float Height = 6;
    public Image radialProgressImage = null!;
    public CanvasGroup group = null!;
    public Image? icon;
    [NotAuthored] public float vectorUpOffset;
    [NotAuthored] public Transform? attachTo;
    [NotAuthored] public Transform? distanceCheckTarget;
    [NotAuthored] public bool isReady;

    /// <summary>Squared horizontal distance from the ring within which <see cref="distanceCheckTarget"/> must stay.</summary>
    [NotAuthored] public float distanceCheck;

    /// <summary>Fixed position to check instead of <see cref="distanceCheckTarget"/>, or null.</summary>
    [NotAuthored] public Vector3? distanceCheckTargetOverride;

    /// <summary>Called when the ring is removed, whether or not it has been completed.</summary>
    [NotAuthored] public Action? onCancel;

    internal Vector2 HalfSize => radialProgressImage.Rect.Size * (radialProgressImage.Rect.Scale.X / 2);

    private static PlayerController? player => ST.GameplayManager.OrNull()?.player;

    public void SetRadialProgress(
        float duration, float startValue, Vector3 position, Transform? attachTo, Action? onComplete, Transform? distanceCheckTarget, float offset,
        float scale, string? iconKey, Action? onCancel, float distanceCheck, Vector3? distanceCheckTargetOverride)
    {
        this.distanceCheckTargetOverride = distanceCheckTargetOverride;
        vectorUpOffset = offset;
        Place(position);
        group.TweenAlpha(1, 0.2).From(0);
        radialProgressImage.TweenFill(1, duration).From(startValue).Ease(Ease.Linear);
        this.attachTo = attachTo;
        this.distanceCheckTarget = distanceCheckTarget;
        Transform.LocalScale = new(scale);
        if (icon is not null)
        {
            icon.Object.Active = !string.IsNullOrEmpty(iconKey);
            if (icon.Object.Active)
                ST.UIManager.SetSpriteAsync(icon, iconKey);
        }
        this.onCancel = onCancel;
        this.distanceCheck = distanceCheck;
        Run(Complete(duration, onComplete));
        isReady = true;
    }

    /// <summary>Removes the ring immediately.</summary>
    public void Cancel()
    {
        if (Object.IsBeingDestroyed)
            return;
        isReady = false;
        Object.Destroy();
        Tweens.Stop(radialProgressImage);
        onCancel?.Invoke();
        StopAllRoutines();
    }

    protected override void Frame()
    {
        if (!isReady)
            return;
        if (player.Alive() && !player.CanOperate)
        {
            Cancel();
            return;
        }
        if (attachTo.Alive())
            Place(attachTo.Position);
        if (!distanceCheckTarget.Alive())
        {
            Cancel();
            return;
        }
        var target = distanceCheckTargetOverride ?? distanceCheckTarget.Position;
        if ((Transform.Position - target).Flat().LengthSquared() > distanceCheck)
            Cancel();
    }

    private IEnumerator Complete(float duration, Action? onComplete)
    {
        yield return Wait.Seconds(duration);
        onComplete?.Invoke();
        Cancel();
    }

    private void Place(Vector3 position) => Transform.Position = position + Vector3.UnitY * (vectorUpOffset + Height);
}
