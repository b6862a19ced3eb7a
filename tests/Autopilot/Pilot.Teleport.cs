namespace Autopilot;

// The fast mode, in which the hero is moved over long distances. It measures the balance of the whole story within minutes.
internal sealed partial class Pilot
{
    private const float MaxWalkDistance = 40, HeightOfFloor = 12;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable);

    /// <summary>Whether the hero is moved over long distances, instead of walking them.</summary>
    public bool IsTeleporting { get; init; }

    private (Vector3 Position, double Since)? sideFight;
    private double lastTravelTime;

    /// <summary>Moves the hero to his goal if it is far away, or on another floor. Returns whether it did.</summary>
    private bool TravelFar(Vector3 goal)
    {
        float distance = (goal - Here).Flat().Length();
        bool isAbove = distance < ArrivalDistance && MathF.Abs(goal.Y - Here.Y) > HeightOfFloor;
        if (distance <= MaxWalkDistance && !isAbove)
            return false;
        Travel(!isTraining && PackOnTheWay(goal) is { } pack ? pack : goal);
        return true;
    }

    /// <summary>Returns the position of the first beatable pack of elite enemies near the path, or null if there is none.</summary>
    private Vector3? PackOnTheWay(Vector3 goal)
    {
        const float maxSideDistance = 14;
        var direction = (goal - Here).Flat();
        float length = direction.Length();
        int level = Hub.playerLevelController.playerLevel;
        var pack = ST.WorldManager.activeWorldSpawners.Where(
            spawner => spawner.Alive() && spawner.spawnerList is [{ } entry, ..] && IsElite(entry) && entry.respawnTimer < 100
                && entry.level <= level + 1 && !WasVisited(spawner, 300)
                && Along(spawner) is > 0 and var distance && distance < length)
            .MinBy(Along);
        if (pack is null)
            return null;
        visits[pack.Transform.Position] = Time.Now;
        sideFight = (pack.Transform.Position, Time.Now);
        return sideFight?.Position;

        // Returns how far along the path a pack is, or -1 if it is too far away from the path.
        float Along(Spawner spawner)
        {
            var position = (spawner.Transform.Position - Here).Flat();
            float distance = Vector3.Dot(position, direction / length);
            return (position - direction / length * distance).Length() < maxSideDistance ? distance : -1;
        }
    }

    /// <summary>Returns where to go for a fight next to the path, or null if there is none, if it is won, or if it takes too long.</summary>
    private Vector3? SideFight()
    {
        if (sideFight is not { } pack)
            return null;
        var enemy = Nearest(static _ => true, 16);
        if (enemy is null && Time.Now - pack.Since > 4 || Time.Now - pack.Since > 90 || Vector3.Distance(pack.Position, Here) > MaxWalkDistance)
            sideFight = null;
        return sideFight is null ? null : enemy ?? pack.Position;
    }

    /// <summary>Moves the hero to a position immediately, but counts the time that he would need to walk there.</summary>
    private void Travel(Vector3 position, int? world = null)
    {
        // The game needs a moment between two teleports.
        if (Time.Now - lastTravelTime < 1.5)
            return;
        lastTravelTime = Time.Now;
        float seconds = Vector3.Distance(position, Here) * RoadLength / Hero.MovementSpeed();
        countedSeconds += seconds;
        // The hero would regenerate health while walking.
        Hero.coreAbilities.Heal(Hero.stats.GetActualStatCapped(Stat.HpRegen) * seconds, justText: true);
        CountAsProgress();
        visitedSquares.Clear();
        Hub.LootAllItemsOnGround();
        // Don't arrive inside a boss.
        if (ST.WorldManager.activeWorldSpawners.Exists(
            spawner => spawner.Alive() && spawner.spawnerType == SpawnerType.Boss && Vector3.Distance(spawner.Transform.Position, position) < 3))
            position += Vector3.UnitX * 8;
        // The goal may be an object that is still below the ground, so look for the ground above it.
        bool isHit = Physics.RayCast(position + Vector3.UnitY * 3, -Vector3.UnitY, out var top, 30, ground, triggers: false)
            || Physics.RayCast(position + Vector3.UnitY * 60, -Vector3.UnitY, out top, 60, ground, triggers: false);
        Hero.Teleport(isHit && world is null ? top.Point + Vector3.UnitY * 0.2f : position, isWithLoading: false, worldIndex: world);
    }
}
