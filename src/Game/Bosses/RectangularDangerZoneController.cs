using System.Numerics;

namespace Game;

/// <summary>A strip on the ground that is about to be struck. Shows nothing before <see cref="Appear"/>.</summary>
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

    public GroundShape spriteRenderer = null!;

    /// <summary>Followed while it exists.</summary>
    [NotAuthored] public Transform? snapTo;

    [NotAuthored] public bool matchRotation;
    [NotAuthored] public Vector3? snapOffset;
    [NotAuthored] public Quaternion? rotationOffset;

    /// <summary>Its one run; then it is gone.</summary>
    /// <param name="height">The length; the distance to <paramref name="targetForHeight"/> if given.</param>
    /// <param name="animatedSize">Grows to its length.</param>
    [NotBuilt]
    public void Appear(
        Vector3 position, Vector3 direction, float castTime, float height, float width, float alpha = 0.3f, bool animatedSize = false, Action? onComplete = null,
        Action? onStart = null, Transform? snapTo = null, bool matchRotation = false, Vector3? snapOffset = null,
        DangerZoneAnimationType animationType = DangerZoneAnimationType.FadeIn, Quaternion? useRotationInsteadDirection = null, Transform? targetForHeight = null) =>
        NotBuilt.Report();

    [NotBuilt]
    public void SetColor(Color color) => NotBuilt.Report();

    /// <summary>Turns with what it follows, by so much beside it.</summary>
    public void MatchRotationWithOffset(Quaternion rotation) => (matchRotation, rotationOffset) = (true, rotation);

    /// <summary>Stays where it is.</summary>
    public void ClearSnap() => (snapTo, matchRotation, snapOffset) = (null, false, null);
}
