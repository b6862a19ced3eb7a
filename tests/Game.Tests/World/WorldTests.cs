using System.Numerics;
using System.Reflection;

namespace Game.Tests;

/// <summary>
/// Checks that the hero can reach everything in each world, from the first to the last quest. To check a new world, add it to <see cref="Worlds"/>.
/// </summary>
public class WorldTests
{
    /// <summary>Name of the scene, start position of the hero, and the ids of the first and the last quest to check.</summary>
    public static TheoryData<string, string, int, int> Worlds => new()
    {
        { "World1", "9 0 -10", 3, 37 }, { "World2", "2 0.2 -6.8", 38, 52 }, { "World3", "76.4 3.72 162", 53, 66 }, { "World4", "-17.4 5.9 -380.9", 67, 99 }
    };

    /// <summary>How many levels the enemies of a quest may be above or below the hero level that the quest requires.</summary>
    private const int Above = 4, Below = 2;

    [Theory]
    [MemberData(nameof(Worlds))]
    public void Hero_can_reach_all_quests_and_objects(string world, string start, int firstQuest, int lastQuest)
    {
        var numbers = start.Split(' ').Select(float.Parse).ToArray();
        var walk = new WorldWalk(world, new(numbers[0], numbers[1], numbers[2]));
        // The hero finds all his gear in the first world.
        walk.CanClimb = walk.CanRide = walk.CanSwim = firstQuest > 37;
        var wrong = new List<string>();
        var boards = Scene.FindAll<FallingPlatform>();
        var sources = Scene.FindAll<ProfessionInteractSpawnPoint>(includeInactive: true);
        for (int done = 0; done < firstQuest; done++)
            WorldWalk.CompleteQuest(done);

        foreach (var quest in Enumerable.Range(firstQuest, lastQuest - firstQuest + 1).Select(ST.QuestManager.GetQuestById).OfType<Quest>()
            .Where(quest => world == "World" + quest.worldId))
        {
            walk.StartQuest(quest);
            walk.Explore();
            walk.CollectGear();
            foreach (var objective in quest.objectives)
            {
                if (FindProblem(walk, quest, objective) is { } what)
                    wrong.Add($"Quest {quest.id}: {what}");
                // The lever may open the way to the next objective.
                walk.PullLever(objective);
            }
            if (!walk.CanReach(ST.QuestManager.GetQuestStartPosition(quest.id)))
                wrong.Add($"Quest {quest.id} starts at a place that the hero can't reach.");
            WorldWalk.CompleteQuest(quest);
            wrong.AddRange(ConflictingQuestChanges());
            walk.Explore();
            if (!walk.CanReach(ST.QuestManager.GetQuestEndPosition(quest.id)))
                wrong.Add($"Quest {quest.id} ends at a place that the hero can't reach.");
            foreach (var person in new[] { ST.QuestManager.GetQuestStartPosition(quest.id), ST.QuestManager.GetQuestEndPosition(quest.id) })
                if (sources.Find(source => Vector3.Distance(source.Transform.Position, person) < 4) is { } near)
                    wrong.Add($"The hero can't talk about quest {quest.id} without gathering {near.uniqueId}.");
        }

        // Opens the gate of the quarry, whose lever isn't part of a quest.
        walk.PullLever(new() { type = QuestObjectiveType.Interact, targetItemName = "w2_lever_051" });
        wrong.AddRange(from thing in Destinations()
                       where !RideTests.ChestsReachedByJumping.Contains(thing.Id) && !walk.CanReach(thing.Position, thing.Distance)
                       select $"The hero can't reach {thing.Id} at {thing.Position}.");
        wrong.AddRange(from thing in Destinations()
                       where Terrain.HeightAt(thing.Position) > thing.Position.Y + 0.6f
                           || Physics.CheckSphere(thing.Position + Vector3.UnitY, 0.1f, LayerMask.Of(Layer.Climbable), triggers: false)
                       select $"{thing.Id} is buried at {thing.Position}.");

        // The hero learns to fish before he can swim.
        var shoals = sources.FindAll(static source => source is { isOneTimeUse: true, oneTimeUseNodeType: ResourceNodeType.Minnow })
            .ConvertAll(static source => source.Transform.Position);
        wrong.AddRange(from shoal in shoals
                       from next in shoals
                       where WorldWalk.FindDeepWaterBetween(shoal, next) is not null
                       select $"The hero drowns between {shoal} and {next}.");
        Check.None(wrong);
        Assert.Equal(4, sources.Select(static point => point.professionType).Distinct().Count());
        Assert.Empty(walk.FindReachedMapEdges());
        // The last pier ends above a well, into which the hero is meant to jump. The shores of islands are open, because the lava there is obviously dangerous.
        Check.None(Scene.FindAll<Causeway>().Where(static bridge => bridge.Object.Name is not ("Pier" or "IslandBridge"))
            .SelectMany(static bridge => new[] { bridge.from, bridge.to }).Select(WorldWalk.FindFallBehindGap).OfType<Vector3>()
            .Select(static gap => $"The hero can fall next to a bridge at {gap:N1}."));
        // The hero may fall near falling platforms, because these are a warning.
        Check.None(walk.FindReachedDrops().Where(drop => !boards.Exists(board => Vector3.Distance(board.Transform.Position, drop) < 130))
            .Select(drop => $"The hero can fall at {drop:N0}."));
        Check.None(WorldWalk.FindTightSpots());
        Check.None(OpenDeepWater().Select(deep => $"Enemies can walk under water at {deep:N0}."));
        Check.None(from traps in Scene.FindAll<TrapController>()
                   from trap in traps.traps.Select(static entry => entry.trap!)
                   where Vector3.DistanceSquared(trap.Transform.Position, traps.Transform.Position) > traps.distance
                   select $"{trap.Object.Name} at {trap.Transform.Position:N0} is inactive even if the hero is there.");
        Check.None(CheckpointsNearPacks().Select(position => $"A hero who revives at {position:N0} is attacked immediately."));
        Check.None(DuplicateIds().Select(id => $"{id} exists twice."));
        Check.NoErrors();
    }

    private static string? FindProblem(WorldWalk walk, Quest quest, QuestObjective objective) => objective.type switch
    {
        QuestObjectiveType.Kill when objective.targetEnemyType is not (EnemyType.PracticeDummy or EnemyType.TargetDummy or EnemyType.TrainingDummy) =>
            ST.WorldManager.activeWorldSpawners.Exists(spawner => walk.CanReach(spawner.Transform.Position) && spawner.spawnerList.Exists(entry =>
                entry.enemyType == objective.targetEnemyType
                    && (spawner.spawnerType == SpawnerType.Boss || entry.level - quest.requiredPlayerLevel is >= -Below and <= Above)))
                ? null : $"no {objective.targetEnemyType} of the right level can be found.",
        QuestObjectiveType.Locate => walk.CanReach(objective.targetPosition) ? null : $"the hero can't reach {objective.targetPosition}.",
        QuestObjectiveType.Interact =>
            Scene.FindAll<WorldInteractableObjectController>(includeInactive: true).Find(thing => thing.uniqueID == objective.targetItemName) is not { } thing
            ? $"there is no {objective.targetItemName}."
            : walk.CanReach(thing.Transform.Position) ? null : $"the hero can't reach {objective.targetItemName}.",
        _ => null,
    };

    /// <summary>Finds objects that a completed quest has shown or hidden, but whose state another quest has changed back.</summary>
    private static IEnumerable<string> ConflictingQuestChanges() =>
        from listener in Scene.FindAll<QuestListener>()
        where listener is { listenerType: QuestListenerType.OnQuestComplete, targetMeetAction: not TargetMeetAction.Destroy }
            && ST.QuestManager.IsQuestCompleted(listener.questId)
        from thing in listener.controlledObjects
        where thing.Alive() && thing.Active != (listener.targetMeetAction == TargetMeetAction.Enable)
        select $"Quest {listener.questId} changes {thing.Transform.Parent?.Object.Name}/{thing.Name}, and another one undoes it.";

    /// <summary>Returns all objects that the hero may want to go to, and how close he must get to them.</summary>
    private static IEnumerable<(string Id, Vector3 Position, float Distance)> Destinations() =>
    [
        .. Scene.FindAll<Spawner>(includeInactive: true).Select(static pack => (pack.uniqueID, pack.Transform.Position, 6f)),
        .. Scene.FindAll<TreasureChestGroundPickUpController>(includeInactive: true).Select(static chest => (chest.uniqueID, chest.Transform.Position, 3f)),
        .. Scene.FindAll<PowerShrineController>(includeInactive: true).Select(static shrine => (shrine.uniqueID, shrine.Transform.Position, 3f)),
        .. Scene.FindAll<WorldPickUpObjectController>(includeInactive: true).Select(static pickUp => (pickUp.uniqueID, pickUp.Transform.Position, 3f)),
        .. Scene.FindAll<WorldAltar>(includeInactive: true).Select(static altar => (altar.uniqueID, altar.Transform.Position, 6f)),
        .. Scene.FindAll<ProfessionInteractSpawnPoint>(includeInactive: true).Select(static point => (point.uniqueId, point.Transform.Position, 3f)),
    ];

    /// <summary>Returns places under water that enemies could enter, because no zone excludes these places from the navigation grid.</summary>
    private static IEnumerable<Vector3> OpenDeepWater()
    {
        const float step = 3, minDepth = 1.2f;
        var zones = LayerMask.Of(Layer.Water, Layer.Shallows, Layer.FallToDeath);
        foreach (var surface in Scene.FindAll<MeshRenderer>().Where(static thing => thing.Material.Surface == Surface.Flow)
            .Select(static thing => thing.Bounds))
            for (float x = surface.Min.X; x <= surface.Max.X; x += step)
                for (float z = surface.Min.Z; z <= surface.Max.Z; z += step)
                    if (new Vector3(x, surface.Max.Y, z) is var position && Terrain.HeightAt(position) is var bed && bed < surface.Max.Y - minDepth
                        && !Physics.CheckSphere(position.WithY(bed), 0.5f, zones))
                        yield return position;
    }

    /// <summary>Returns the checkpoints within sight of a pack. Dead heroes revive there.</summary>
    private static IEnumerable<Vector3> CheckpointsNearPacks()
    {
        const float sightDistance = 11;
        var packs = ST.WorldManager.activeWorldSpawners.FindAll(
            static pack => !pack.spawnerList.Exists(static entry => entry.enemyType == EnemyType.PracticeDummy));
        return Scene.FindAll<Collider>().Where(static zone => zone.Object.Tag == "CheckPoint").Select(static zone => zone.Transform.Position)
            .Where(position => packs.Exists(pack => Vector3.Distance(pack.Transform.Position, position) < sightDistance));
    }

    /// <summary>Returns the ids that several objects share. The save would mix these objects up.</summary>
    private static IEnumerable<string> DuplicateIds() => Scene.FindAll<Component>(includeInactive: true)
        .Select(static component => component.GetType().GetField("uniqueID", BindingFlags.Public | BindingFlags.Instance)?.GetValue(component) as string)
        .Where(static id => !string.IsNullOrEmpty(id)).GroupBy(static id => id).Where(static group => group.Count() > 1).Select(static group => group.Key!);
}
