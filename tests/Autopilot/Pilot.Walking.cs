namespace Autopilot;

// The stick.
internal sealed partial class Pilot
{
    private const float Farthest = 40, Near = 1.5f, Storey = 12;

    /// <summary>Roads are longer than the straight line.</summary>
    private const float RoadLength = 1.3f;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable);

    private readonly Random luck = new(5);

    /// <summary>Where he wants to be.</summary>
    private Vector3? aim;

    private Vector3 lately, detour;
    private (Vector3 Place, double Since)? errand;
    private double travelled;

    /// <summary>How near he has come to the place that he goes to, and when.</summary>
    private (Vector3 Place, float Distance, double At) best;

    private void Steer()
    {
        if (aim is not { } goal || !Hero.CanOperate)
        {
            Hold(default);
            return;
        }
        var way = (goal - Here).Flat();
        bool isAbove = way.Length() < Near && MathF.Abs(goal.Y - Here.Y) > Storey;
        if ((way.Length() > Farthest && !IsNewcomer || isAbove) && Hub.gameMode == GameMode.OpenWorld)
        {
            Travel(gathersSince is null && PackOnTheWay(goal) is { } pack ? pack : goal);
            return;
        }
        // Whoever comes no farther goes somewhere else for a moment; if that does not help, he knows a better way.
        if (Vector3.Distance(best.Place, goal) > 3 || way.Length() < best.Distance - 1)
            best = (goal, way.Length(), Time.Now);
        if (Time.Frame % 45 == 0)
        {
            bool isStuck = way.Length() > Near && Vector3.Distance(Here, lately) < 1.5f && opponent is null;
            detour = isStuck ? Vector3.Transform(Vector3.UnitZ * 20, Rotations.Yaw(luck.Next(360))) : default;
            // Whoever gathers stands still, and is not stuck.
            lately = Hub.professionController.PerformingAction ? default : Here;
            if (way.Length() > Near && Time.Now - best.At > 10 && Hub.gameMode == GameMode.OpenWorld)
                Travel(goal);
        }
        Hold(way.Length() < (opponent is null ? Near : 0.3f) ? default : detour != default ? detour : way);
    }

    private static void Hold(Vector3 way)
    {
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(way == default ? default : new(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())));
    }

    /// <summary>Strong enemies beside the road are worth a fight: he takes up the first pack that he can beat.</summary>
    private Vector3? PackOnTheWay(Vector3 goal)
    {
        const float side = 14;
        var way = (goal - Here).Flat();
        float length = way.Length();
        int level = Hub.playerLevelController.playerLevel;
        var pack = ST.WorldManager.activeWorldSpawners.Where(
            spawner => spawner.Alive() && spawner.spawnerList is [{ } entry, ..] && IsElite(entry) && entry.respawnTimer < 100
                && entry.level <= level + 1 && Time.Now - visits.GetValueOrDefault(spawner.Transform.Position, -1000) > 300
                && Along(spawner) is > 0 and var far && far < length)
            .MinBy(Along);
        if (pack is null)
            return null;
        visits[pack.Transform.Position] = Time.Now;
        errand = (pack.Transform.Position, Time.Now);
        return errand?.Place;

        // Below zero if it lies too far beside the way.
        float Along(Spawner spawner)
        {
            var place = (spawner.Transform.Position - Here).Flat();
            float far = Vector3.Dot(place, way / length);
            return (place - way / length * far).Length() < side ? far : -1;
        }
    }

    /// <summary>The fight beside the road, until it is won or has taken too long.</summary>
    private Vector3? OnErrand()
    {
        if (errand is not { } pack)
            return null;
        var prey = Nearest(static _ => true, 16);
        if (prey is null && Time.Now - pack.Since > 4 || Time.Now - pack.Since > 90 || Vector3.Distance(pack.Place, Here) > Farthest)
            errand = null;
        return errand is null ? null : prey ?? pack.Place;
    }

    /// <summary>Counts the way and is there.</summary>
    private void Travel(Vector3 place, int? world = null)
    {
        // Portals want a breath in between.
        if (Time.Now - travelled < 1.5)
            return;
        travelled = Time.Now;
        float seconds = Vector3.Distance(place, Here) * RoadLength / Hero.MovementSpeed();
        counted += seconds;
        // Whoever walks recovers on the way.
        Hero.coreAbilities.Heal(Hero.stats.GetActualStatCapped(Stat.HpRegen) * seconds, justText: true);
        best = default;
        Hub.LootAllItemsOnGround();
        // Nobody walks into a sleeping boss.
        if (ST.WorldManager.activeWorldSpawners.Exists(
            spawner => spawner.Alive() && spawner.spawnerType == SpawnerType.Boss && Vector3.Distance(spawner.Transform.Position, place) < 3))
            place += Vector3.UnitX * 8;
        // What he looks for may still be under the ground.
        bool isHit = Physics.RayCast(place + Vector3.UnitY * 3, -Vector3.UnitY, out var top, 30, ground, triggers: false)
            || Physics.RayCast(place + Vector3.UnitY * 60, -Vector3.UnitY, out top, 60, ground, triggers: false);
        Hero.Teleport(isHit && world is null ? top.Point + Vector3.UnitY * 0.2f : place, isWithLoading: false, worldIndex: world);
    }
}
