using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

// Danger zones. A stagger or a reset removes them and cancels their callbacks.
public partial class EnemyBoss
{
    private const float RectangleHeight = 0.075f;

    /// <summary>Shows a circular danger zone that grows, and then stays until the attack removes it.</summary>
    /// <param name="delay">Seconds before the zone starts to grow.</param>
    protected SceneObject? MarkCircle(Vector3 position, float seconds, float initialVal, float finalVal, float delay = 0, Action? onGrown = null)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("DangerZoneCircle", position + Vector3.UnitY * ContentDatabase.DangerZoneHeight) is not { } circle)
        {
            this.CallAfter(onGrown, delay + seconds, FightCalls);
            return null;
        }
        dangerZones.Add(circle);
        WarningMark.SetSeconds(circle, delay + seconds);
        circle.Transform.TweenScale(finalVal, seconds).From(initialVal).Delay(delay).OnEnd(() => onGrown?.Invoke());
        return circle;
    }

    /// <summary>Shows a circular danger zone that grows, and disappears right after the attack has hit.</summary>
    protected void SetCircleDangerZone(Vector3 position, float seconds, float initialVal, float finalVal) =>
        MarkCircle(position, seconds, initialVal, finalVal)?.Destroy(seconds + 0.1);

    /// <summary>Marks a place where something helpful is about to appear.</summary>
    protected void SetGoodZone(Vector3 position, float seconds, float initialVal, float finalVal)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("GoodZoneCircle", position + Vector3.UnitY * ContentDatabase.DangerZoneHeight) is not { } circle)
            return;
        dangerZones.Add(circle);
        WarningMark.SetSeconds(circle, seconds);
        circle.Transform.TweenScale(finalVal, seconds).From(initialVal);
        circle.Destroy(seconds);
    }

    /// <summary>Shows a danger zone around an object that deals damage as long as it exists.</summary>
    public static SceneObject? SetCircleDangerZoneBoundToObject(Transform t, float scale) => Surround(t, "DangerZoneCircle", scale);

    /// <summary>Marks an object that helps the hero as long as it exists.</summary>
    public static SceneObject? SetGoodZoneBoundToObject(Transform t, float scale) => Surround(t, "GoodZoneCircle", scale);

    private static SceneObject? Surround(Transform t, string key, float scale)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync(
            key, t.Position + Vector3.UnitY * ContentDatabase.DangerZoneHeight, Quaternion.Identity, t) is not { } circle)
            return null;
        circle.Transform.LocalScale *= scale;
        WarningMark.SetSeconds(circle, float.PositiveInfinity);
        return circle;
    }

    /// <inheritdoc cref="RectangularDangerZoneController.Appear"/>
    public RectangularDangerZoneController? ShowDangerZoneRect(
        Vector3 position, Quaternion direction, float castTime, float height, float width, float alpha = 0.3f, bool animatedSize = false,
        Action? onComplete = null, Action? onStart = null, Transform? snapTo = null, bool matchRotation = false, Vector3? snapOffset = null,
        DangerZoneAnimationType animationType = DangerZoneAnimationType.FadeIn, Transform? targetForHeight = null)
    {
        position += Vector3.UnitY * RectangleHeight;
        if (ST.ContentManager.CreateDangerZoneRect(position, direction) is not { } strip)
            return null;
        dangerZones.Add(strip.Object);
        strip.Appear(
            position, Vector3.Zero, castTime, height, width, alpha, animatedSize, onComplete, onStart, snapTo,
            matchRotation, snapOffset, animationType, direction,
            targetForHeight);
        return strip;
    }
}
