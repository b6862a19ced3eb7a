using System.Numerics;

namespace Game;

/// <summary>A rectangular danger zone on the ground. Invisible until <see cref="Appear"/> is called.</summary>
public class RectangularDangerZoneController : Component
{
    /// <summary>How the opacity changes during the wind-up.</summary>
    public enum DangerZoneAnimationType
    {
        FadeIn = 0,
        FadeOut = 1,
        FadeInOut = 2,
        FadeOutSlow = 3,
    }

    private const double EndSeconds = 0.1;

    /// <summary>Opacity of the filling below which the outline fades as well.</summary>
    private const float MinOpacity = 0.01f;

    /// <summary>The visible shape. Extends forward from the middle of its near edge.</summary>
    public GroundShape spriteRenderer = null!;

    /// <summary>The object that the danger zone follows, or null.</summary>
    [NotAuthored] public Transform? snapTo;

    [NotAuthored] public bool matchRotation;
    [NotAuthored] public Vector3? snapOffset;
    [NotAuthored] public Quaternion? rotationOffset;

    /// <summary>Shows the danger zone until the attack hits, then destroys it.</summary>
    /// <param name="height">Length of the zone. Ignored if there is a <paramref name="targetForHeight"/>, to which the zone then extends.</param>
    /// <param name="animatedSize">Whether the zone fills up and is full when the attack hits.</param>
    public void Appear(
        Vector3 position, Vector3 direction, float castTime, float height, float width, float alpha = 0.3f,
        bool animatedSize = false, Action? onComplete = null,
        Action? onStart = null, Transform? snapTo = null, bool matchRotation = false, Vector3? snapOffset = null,
        DangerZoneAnimationType animationType = DangerZoneAnimationType.FadeIn,
        Quaternion? useRotationInsteadDirection = null, Transform? targetForHeight = null)
    {
        Object.Active = true;
        this.snapTo = snapTo;
        this.matchRotation = matchRotation;
        this.snapOffset = snapOffset;
        Transform.SetPose(position, useRotationInsteadDirection ?? (direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction)));
        if (targetForHeight.Alive())
            height = Vector3.Distance(Transform.Position, targetForHeight.Position);
        var shape = spriteRenderer;
        shape.Size = new(width, height);
        float outline = shape.Rim * alpha;
        Tweens.To(shape, () => shape.Filled, value => shape.Filled = value, 1, castTime).From(animatedSize ? 0 : 1)
            .OnStart(() =>
            {
                Fade(animationType, alpha, castTime);
                onStart?.Invoke();
            })
            .OnStep(_ =>
            {
                // Keeps the outline visible while the filling fades.
                shape.Rim = outline / MathF.Max(shape.Color.A, MinOpacity);
                if (targetForHeight.Alive())
                    shape.Size = shape.Size with { Y = Vector3.Distance(Transform.Position, targetForHeight.Position) };
            })
            .OnEnd(() =>
            {
                FadeTo(0, EndSeconds).OnEnd(() => Object.Destroy());
                onComplete?.Invoke();
            });
    }

    /// <summary>Sets the color. <see cref="Appear"/> controls the opacity.</summary>
    public void SetColor(Color color) => spriteRenderer.Color = color;

    /// <summary>Makes the danger zone turn with the object that it follows, at a fixed angle to it.</summary>
    public void MatchRotationWithOffset(Quaternion rotation)
    {
        matchRotation = true;
        rotationOffset = rotation;
    }

    /// <summary>Stops following, and leaves the danger zone where it is.</summary>
    public void ClearSnap()
    {
        snapTo = null;
        matchRotation = false;
        snapOffset = null;
    }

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
