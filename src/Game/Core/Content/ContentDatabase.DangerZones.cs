using System.Numerics;

namespace Game;

// Creates danger zones, which mark the ground that an attack is about to hit.
public partial class ContentDatabase
{
    /// <summary>Height of danger zones above the ground.</summary>
    internal const float DangerZoneHeight = 0.05f;

    public RectangularDangerZoneController? CreateDangerZoneRect(Vector3 initialPos, Quaternion initialRot) =>
        InstantiatePrefabNonAsync("DangerZoneRectangle", initialPos, initialRot)?.Get<RectangularDangerZoneController>();

    /// <summary>Shows a circle that grows until the attack hits, and then disappears.</summary>
    /// <param name="snapTo">Object that the circle follows.</param>
    /// <param name="stopSnapAfter">Seconds until the circle stops following. 0 means that it never stops.</param>
    public SceneObject? ShowDangerZoneCircle(
        Vector3 pos, float duration, float initialVal, float finalVal, Transform? snapTo = null, float stopSnapAfter = 0, Vector3? offset = null)
    {
        if (InstantiatePrefabNonAsync("DangerZoneCircle", pos + Vector3.UnitY * DangerZoneHeight) is not { } circle)
            return null;
        if (snapTo.Alive() && circle.Get<DangerZoneSnapper>() is { } snapper)
        {
            snapper.SnapTo(snapTo);
            if (offset is { } snapOffset)
                snapper.SetOffset(snapOffset);
            if (stopSnapAfter > 0)
                this.CallAfter(() => snapper.isReady = false, stopSnapAfter);
        }
        circle.Transform.LocalScale = new(initialVal);
        circle.Transform.TweenScale(finalVal, duration);
        WarningMark.SetSeconds(circle, duration);
        circle.Destroy(duration);
        return circle;
    }
}
