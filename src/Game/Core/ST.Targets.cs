using System.Numerics;

namespace Game;

public static partial class ST
{
    private const float EyeHeight = 1.5f;
    private const float SightLength = 20;

    /// <summary>Squared.</summary>
    private const float SingleTargetRange = 120;

    /// <summary>The hero himself, and nothing that he holds, rides or leads.</summary>
    public static bool IsHero(this SceneObject body) => body.Tag == "Player";

    /// <summary>The nearest visible enemy whose body reaches into the range.</summary>
    public static Enemy? PickNonObscuredEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        Enemy? best = null;
        float bestDistance = float.MaxValue;
        foreach (var enemy in EnemyManager.activeEnemies)
        {
            if (!IsCandidate(enemy, exceptions, exception))
                continue;
            float distance = Vector3.DistanceSquared(enemy.Transform.Position, origin);
            // The test for cover comes last, and only for an enemy who would win: it costs the most.
            if (distance >= bestDistance || distance > squaredRange + enemy.hitboxRadius * enemy.hitboxRadius
                || IsTargetObscured(origin, enemy.Transform.Position))
                continue;
            (best, bestDistance) = (enemy, distance);
        }
        return best;
    }

    /// <summary>The first enemy in the game's order within a range.</summary>
    public static Enemy? PickEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, exceptions, exception) && Vector3.DistanceSquared(enemy.Transform.Position, origin) <= squaredRange)
                return enemy;
        return null;
    }

    /// <summary>At most one enemy is near.</summary>
    public static bool IsSingleTargetFight(Vector3 origin)
    {
        int count = 0;
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, null, null) && Vector3.DistanceSquared(enemy.Transform.Position, origin) < SingleTargetRange && ++count > 1)
                return false;
        return true;
    }

    /// <summary>A random place behind somebody, a little to the side and above.</summary>
    public static Vector3 GetRandomPositionBehind(Transform owner, float distanceBehind, float lateralRange, float verticalRange) =>
        owner.Position - owner.Forward * distanceBehind + owner.Right * Rng.Between(-lateralRange, lateralRange) + owner.Up * Rng.Between(0, verticalRange);

    /// <summary>Something other than an enemy stands first on the line between two places.</summary>
    public static bool IsTargetObscured(Vector3 from, Vector3 to) =>
        Physics.RayCast(from + Vector3.UnitY * EyeHeight, (to - from).Unit(), out var hit, SightLength, layerMask) && hit.Layer != Layer.Enemy;

    /// <summary>The middle of those that still exist; none when nobody does.</summary>
    public static Vector3? GetCenterPosition(HashSet<QVActor> enemies)
    {
        var sum = Vector3.Zero;
        int count = 0;
        foreach (var enemy in enemies)
            if (enemy.Alive())
            {
                sum += enemy.Transform.Position;
                count++;
            }
        return count == 0 ? null : sum / count;
    }

    /// <summary>As <see cref="GetCenterPosition"/>, but zero when nobody exists.</summary>
    public static Vector3 GetTargetsCenterPoint(HashSet<QVActor> enemies) => GetCenterPosition(enemies) ?? Vector3.Zero;

    /// <summary>Any enemy in reach.</summary>
    public static Enemy? PickRandomEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null) =>
        InReach(origin, squaredRange, exceptions, exception) is { Count: > 0 } near ? Rng.Pick(near) : null;

    /// <summary>Draws this many times among the enemies in reach, perhaps the same one again; null when nobody is there.</summary>
    public static List<Enemy>? PickRandomEnemies(
        Vector3 origin, float squaredRange, int count, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        var near = InReach(origin, squaredRange, exceptions, exception);
        if (near.Count == 0)
            return null;
        var picked = new List<Enemy>();
        for (int i = 0; i < count; i++)
            picked.Add(Rng.Pick(near));
        return picked;
    }

    /// <summary>At most so many enemies within the range, nearest first.</summary>
    public static List<Enemy> PickEnemies(Vector3 origin, float squaredRange, int count) =>
        [.. EnemyManager.activeEnemies
            .Where(enemy => IsCandidate(enemy, null, null) && SquaredTo(enemy, origin) < squaredRange)
            .OrderBy(enemy => SquaredTo(enemy, origin))
            .Take(count)];

    /// <summary>The lasting harm that belongs to the weapon in hand.</summary>
    public static DecayingDamageType GetDotTypeForMastery() => MasteryManager.activeMasteryCache switch
    {
        WeaponMasteryType.TwoHanded => DecayingDamageType.Bleed,
        WeaponMasteryType.DoubleBlade or WeaponMasteryType.Bow or WeaponMasteryType.Scythe => DecayingDamageType.Poison,
        _ => DecayingDamageType.Fire,
    };

    private static List<Enemy> InReach(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions, QVActor? exception)
    {
        var near = new List<Enemy>();
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, exceptions, exception) && SquaredTo(enemy, origin) <= squaredRange)
                near.Add(enemy);
        return near;
    }

    private static float SquaredTo(Enemy enemy, Vector3 origin) => Vector3.DistanceSquared(enemy.Transform.Position, origin);

    private static bool IsCandidate(Enemy enemy, HashSet<QVActor>? exceptions, QVActor? exception) =>
        enemy.Alive() && enemy.Object.Active && exceptions?.Contains(enemy) != true && !ReferenceEquals(enemy, exception) && enemy.CanBeTargeted;
}
