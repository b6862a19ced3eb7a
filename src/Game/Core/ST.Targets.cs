using System.Numerics;

namespace Game;

public static partial class ST
{
    private const float EyeHeight = 1.5f;
    private const float SightLength = 20;

    /// <summary>Squared distance within which enemies count for <see cref="IsSingleTargetFight"/>.</summary>
    private const float SingleTargetRange = 120;

    /// <summary>Returns whether an object is the hero himself. Weapons, mounts and followers don't count.</summary>
    public static bool IsHero(this SceneObject body) => body.Tag == "Player";

    /// <summary>Returns the closest visible enemy whose hitbox is within the range, or null if there is none.</summary>
    public static Enemy? PickNonObscuredEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        Enemy? best = null;
        float bestDistance = float.MaxValue;
        foreach (var enemy in EnemyManager.activeEnemies)
        {
            if (!IsCandidate(enemy, exceptions, exception))
                continue;
            float distance = Vector3.DistanceSquared(enemy.Transform.Position, origin);
            // Checking whether the enemy is visible takes the most time. It is therefore done last, and only for enemies that would be the best choice.
            if (distance >= bestDistance || distance > squaredRange + enemy.hitboxRadius * enemy.hitboxRadius
                || IsTargetObscured(origin, enemy.Transform.Position))
                continue;
            best = enemy;
            bestDistance = distance;
        }
        return best;
    }

    /// <summary>Returns the enemy within the range that spawned first, or null if there is none.</summary>
    public static Enemy? PickEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, exceptions, exception) && Vector3.DistanceSquared(enemy.Transform.Position, origin) <= squaredRange)
                return enemy;
        return null;
    }

    /// <summary>Returns whether there is no more than one enemy nearby.</summary>
    public static bool IsSingleTargetFight(Vector3 origin)
    {
        int count = 0;
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, exceptions: null, exception: null) && Vector3.DistanceSquared(enemy.Transform.Position, origin) < SingleTargetRange
                && ++count > 1)
                return false;
        return true;
    }

    /// <summary>Returns a random position behind an object, with a random offset to the side and upward.</summary>
    public static Vector3 GetRandomPositionBehind(Transform owner, float distanceBehind, float lateralRange, float verticalRange) =>
        owner.Position - owner.Forward * distanceBehind + owner.Right * Rng.Between(-lateralRange, lateralRange) + owner.Up * Rng.Between(0, verticalRange);

    /// <summary>Returns whether anything except an enemy blocks the line of sight between two positions.</summary>
    public static bool IsTargetObscured(Vector3 from, Vector3 to) =>
        Physics.RayCast(from + Vector3.UnitY * EyeHeight, (to - from).Unit(), out var hit, SightLength, layerMask) && hit.Layer != Layer.Enemy;

    /// <summary>Returns the center of the enemies that still exist, or null if there are none.</summary>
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

    /// <summary>Returns the center of the enemies that still exist, or zero if there are none.</summary>
    public static Vector3 GetTargetsCenterPoint(HashSet<QVActor> enemies) => GetCenterPosition(enemies) ?? Vector3.Zero;

    /// <summary>Returns a random enemy within the range, or null if there is none.</summary>
    public static Enemy? PickRandomEnemy(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions = null, QVActor? exception = null) =>
        EnemiesInRange(origin, squaredRange, exceptions, exception) is { Count: > 0 } near ? Rng.Pick(near) : null;

    /// <summary>Returns a number of random enemies within the range, or null if there are none. The list can contain the same enemy several times.</summary>
    public static List<Enemy>? PickRandomEnemies(
        Vector3 origin, float squaredRange, int count, HashSet<QVActor>? exceptions = null, QVActor? exception = null)
    {
        var near = EnemiesInRange(origin, squaredRange, exceptions, exception);
        if (near.Count == 0)
            return null;
        var targets = new List<Enemy>();
        for (int i = 0; i < count; i++)
            targets.Add(Rng.Pick(near));
        return targets;
    }

    /// <summary>Returns the closest enemies within the range, but no more than <paramref name="count"/>.</summary>
    public static List<Enemy> PickEnemies(Vector3 origin, float squaredRange, int count) =>
        [.. EnemyManager.activeEnemies
            .Where(enemy => IsCandidate(enemy, exceptions: null, exception: null) && SquaredDistance(enemy, origin) < squaredRange)
            .OrderBy(enemy => SquaredDistance(enemy, origin))
            .Take(count)];

    /// <summary>Returns the kind of damage over time that belongs to the hero's weapon.</summary>
    public static DecayingDamageType GetDotTypeForMastery() => MasteryManager.activeMasteryCache switch
    {
        WeaponMasteryType.TwoHanded => DecayingDamageType.Bleed,
        WeaponMasteryType.DoubleBlade or WeaponMasteryType.Bow or WeaponMasteryType.Scythe => DecayingDamageType.Poison,
        _ => DecayingDamageType.Fire,
    };

    private static List<Enemy> EnemiesInRange(Vector3 origin, float squaredRange, HashSet<QVActor>? exceptions, QVActor? exception)
    {
        var near = new List<Enemy>();
        foreach (var enemy in EnemyManager.activeEnemies)
            if (IsCandidate(enemy, exceptions, exception) && SquaredDistance(enemy, origin) <= squaredRange)
                near.Add(enemy);
        return near;
    }

    private static float SquaredDistance(Enemy enemy, Vector3 origin) => Vector3.DistanceSquared(enemy.Transform.Position, origin);

    private static bool IsCandidate(Enemy enemy, HashSet<QVActor>? exceptions, QVActor? exception) =>
        enemy.Alive() && enemy.Object.Active && exceptions?.Contains(enemy) != true && !ReferenceEquals(enemy, exception) && enemy.CanBeTargeted;
}
