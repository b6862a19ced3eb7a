using System.Numerics;

namespace Game;

/// <summary>A strip on the ground that is about to be struck. Its template is inactive: nothing shows before <see cref="Appear"/>.</summary>
public partial class RectangularDangerZoneController : Component
{
    /// <summary>How visible it is during the wind-up.</summary>
    public enum DangerZoneAnimationType
    {
        FadeIn = 0,
        FadeOut = 1,
        FadeInOut = 2,
        FadeOutSlow = 3,
    }

    private const double EndSeconds = 0.1;

    /// <summary>Fainter ground than this has no line any more.</summary>
    private const float LeastGround = 0.01f;

    /// <summary>Extends forward from the middle of its near edge.</summary>
    public GroundShape spriteRenderer = null!;

    /// <summary>Followed while it exists.</summary>
    [NotAuthored] public Transform? snapTo;

    [NotAuthored] public bool matchRotation;
    [NotAuthored] public Vector3? snapOffset;
    [NotAuthored] public Quaternion? rotationOffset;

    /// <summary>Its one run; then it is gone.</summary>
    /// <param name="height">The length; the distance to <paramref name="targetForHeight"/> if given.</param>
    /// <param name="animatedSize">Its ground grows, and meets the far line at the blow.</param>
    public void Appear(
        Vector3 position, Vector3 direction, float castTime, float height, float width, float alpha = 0.3f,
        bool animatedSize = false, Action? onComplete = null,
        Action? onStart = null, Transform? snapTo = null, bool matchRotation = false, Vector3? snapOffset = null,
        DangerZoneAnimationType animationType = DangerZoneAnimationType.FadeIn,
        Quaternion? useRotationInsteadDirection = null, Transform? targetForHeight = null)
    {
        Object.Active = true;
        (this.snapTo, this.matchRotation, this.snapOffset) = (snapTo, matchRotation, snapOffset);
        Transform.SetPose(position, useRotationInsteadDirection ?? (direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction)));
        if (targetForHeight.Alive())
            height = Vector3.Distance(Transform.Position, targetForHeight.Position);
        var shape = spriteRenderer;
        shape.Size = new(width, height);
        float line = shape.Rim * alpha;
        Tweens.To(shape, () => shape.Filled, value => shape.Filled = value, 1, castTime).From(animatedSize ? 0 : 1)
            .OnStart(() =>
            {
                Fade(animationType, alpha, castTime);
                onStart?.Invoke();
            })
            .OnStep(_ =>
            {
                // The ground may be clear before the blow comes: its line stays.
                shape.Rim = line / MathF.Max(shape.Color.A, LeastGround);
                if (targetForHeight.Alive())
                    shape.Size = shape.Size with { Y = Vector3.Distance(Transform.Position, targetForHeight.Position) };
            })
            .OnEnd(() =>
            {
                FadeTo(0, EndSeconds).OnEnd(() => Object.Destroy());
                onComplete?.Invoke();
            });
    }

    /// <summary>Its transparency is <see cref="Appear"/>'s business.</summary>
    public void SetColor(Color color) => spriteRenderer.Color = color;

    /// <summary>Turns with what it follows, by so much beside it.</summary>
    public void MatchRotationWithOffset(Quaternion rotation) => (matchRotation, rotationOffset) = (true, rotation);

    /// <summary>Stays where it is.</summary>
    public void ClearSnap() => (snapTo, matchRotation, snapOffset) = (null, false, null);

    protected override void Frame()
    {
        if (!snapTo.Alive())
            return;
        Transform.Position = snapTo.Position + (snapOffset ?? Vector3.Zero);
        if (matchRotation)
            Transform.Rotation = snapTo.Rotation * (rotationOffset ?? Quaternion.Identity);
    }

    private void Fade(DangerZoneAnimationType kind, float alpha, float castTime)
    {
        bool startsHidden = kind is DangerZoneAnimationType.FadeIn or DangerZoneAnimationType.FadeInOut;
        spriteRenderer.Color = spriteRenderer.Color.WithAlpha(startsHidden ? 0 : alpha);
        switch (kind)
        {
            case DangerZoneAnimationType.FadeIn:
                FadeTo(alpha, castTime);
                break;
            case DangerZoneAnimationType.FadeOut:
                FadeTo(0, castTime * 0.2).Delay(castTime * 0.8);
                break;
            case DangerZoneAnimationType.FadeInOut:
                FadeTo(alpha, castTime * 0.5).OnEnd(() => FadeTo(0, castTime * 0.5));
                break;
            case DangerZoneAnimationType.FadeOutSlow:
                FadeTo(0, castTime);
                break;
        }
    }

    private Tween FadeTo(float alpha, double seconds) =>
        Tweens.To(spriteRenderer, () => spriteRenderer.Color.A, value => spriteRenderer.Color = spriteRenderer.Color.WithAlpha(value), alpha, seconds);
}
