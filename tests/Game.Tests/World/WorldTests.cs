using System.Numerics;
using System.Reflection;

namespace Game.Tests;

/// <summary>Each world as a whole: its story can be walked from the first to the last quest. A new world is one more line in <see cref="Worlds"/>.</summary>
public class WorldTests
{
    /// <summary>The scene, where the hero first stands in it, the first quest that is looked at, and the last.</summary>
    public static TheoryData<string, string, int, int> Worlds => new()
    {
        { "World1", "9 0 -10", 3, 37 }, { "World2", "2 0.2 -6.8", 38, 52 }, { "World3", "76.4 3.72 162", 53, 66 }, { "World4", "-17.4 5.9 -380.9", 67, 99 }
    };

    /// <summary>Enemies of a quest may be this much above or below its level.</summary>
    private const int Above = 4, Below = 2;

    [Theory]
    [MemberData(nameof(Worlds))]
    public void Its_story_can_be_walked(string world, string start, int firstQuest, int lastQuest)
    {
        var numbers = start.Split(' ').Select(float.Parse).ToArray();
        var walk = new WorldWalk(world, new(numbers[0], numbers[1], numbers[2]));
        // All gear lies in the first world.
        walk.CanClimb = walk.CanRide = walk.CanSwim = firstQuest > 37;
        var wrong = new List<string>();
        var boards = Scene.FindAll<FallingPlatform>();
        var sources = Scene.FindAll<ProfessionInteractSpawnPoint>(includeInactive: true);
        for (int done = 0; done < firstQuest; done++)
            WorldWalk.Complete(done);

        foreach (var quest in Enumerable.Range(firstQuest, lastQuest - firstQuest + 1).Select(ST.QuestManager.GetQuestById).OfType<Quest>()
            .Where(quest => world == "World" + quest.worldId))
        {
            walk.Take(quest);
            walk.GoOn();
            walk.LookAround();
            foreach (var objective in quest.objectives)
            {
                if (Missing(walk, quest, objective) is { } what)
                    wrong.Add($"Quest {quest.id}: {what}");
                // What a lever opens may be the way to the next objective.
                walk.Turn(objective);
            }
            if (!walk.Has(ST.QuestManager.GetQuestStartPosition(quest.id)))
                wrong.Add($"Quest {quest.id} begins where nobody comes.");
            WorldWalk.Finish(quest);
            wrong.AddRange(Undone());
            walk.GoOn();
            if (!walk.Has(ST.QuestManager.GetQuestEndPosition(quest.id)))
                wrong.Add($"Quest {quest.id} ends where nobody comes.");
            foreach (var person in new[] { ST.QuestManager.GetQuestStartPosition(quest.id), ST.QuestManager.GetQuestEndPosition(quest.id) })
                if (sources.Find(source => Vector3.Distance(source.Transform.Position, person) < 4) is { } near)
                    wrong.Add($"Who speaks about quest {quest.id} begins to gather {near.uniqueId}.");
        }

        // The quarry's gate: no quest asks for its lever.
        walk.Turn(new() { type = QuestObjectiveType.Interact, targetItemName = "w2_lever_051" });
        wrong.AddRange(from thing in Things()
                       where !RideTests.Leaps.Contains(thing.Id) && !walk.Has(thing.Place, thing.Reach)
                       select $"Nobody comes to {thing.Id} at {thing.Place}.");
        wrong.AddRange(from thing in Things()
                       where Terrain.HeightAt(thing.Place) > thing.Place.Y + 0.6f
                           || Physics.CheckSphere(thing.Place + Vector3.UnitY, 0.1f, LayerMask.Of(Layer.Climbable), triggers: false)
                       select $"{thing.Id} is buried at {thing.Place}.");

        // Whoever learns to fish cannot swim yet.
        var shoals = sources.FindAll(static source => source is { isOneTimeUse: true, oneTimeUseNodeType: ResourceNodeType.Minnow }).ConvertAll(static source => source.Transform.Position);
        wrong.AddRange(from shoal in shoals from next in shoals where WorldWalk.DepthBetween(shoal, next) is not null select $"He drowns between {shoal} and {next}.");
        Check.None(wrong);
        Assert.Equal(4, sources.Select(static point => point.professionType).Distinct().Count());
        Assert.Empty(walk.Ends());
        // The last pier ends over a well: one is meant to jump. An island has a shore, and lava around it, which says by itself that it burns.
        Check.None(Scene.FindAll<Causeway>().Where(static bridge => bridge.Object.Name is not ("Pier" or "IslandBridge"))
            .SelectMany(static bridge => new[] { bridge.from, bridge.to }).Select(WorldWalk.LeakAt).OfType<Vector3>()
            .Select(static gap => $"One can slip past a bridge at {gap:N1}."));
        // Whoever walks over loose boards has been warned.
        Check.None(walk.Brinks().Where(brink => !boards.Exists(board => Vector3.Distance(board.Transform.Position, brink) < 130))
            .Select(brink => $"One falls at {brink:N0}."));
        Check.None(WorldWalk.Traps());
        Check.None(Depths().Select(deep => $"An enemy goes under at {deep:N0}."));
        Check.None(from traps in Scene.FindAll<TrapController>()
                   from trap in traps.traps.Select(static entry => entry.trap!)
                   where Vector3.DistanceSquared(trap.Transform.Position, traps.Transform.Position) > traps.distance
                   select $"{trap.Object.Name} at {trap.Transform.Position:N0} rests while somebody stands there.");
        Check.None(Ambushed().Select(place => $"Whoever wakes at {place:N0} is attacked at once."));
        Check.None(Twice().Select(id => $"{id} stands twice."));
        Check.NoErrors();
    }

    private static string? Missing(WorldWalk walk, Quest quest, QuestObjective objective) => objective.type switch
    {
        QuestObjectiveType.Kill when objective.targetEnemyType is not (EnemyType.PracticeDummy or EnemyType.TargetDummy or EnemyType.TrainingDummy) =>
            ST.WorldManager.activeWorldSpawners.Exists(spawner => walk.Has(spawner.Transform.Position) && spawner.spawnerList.Exists(entry =>
                entry.enemyType == objective.targetEnemyType
                    && (spawner.spawnerType == SpawnerType.Boss || entry.level - quest.requiredPlayerLevel is >= -Below and <= Above)))
                ? null : $"no {objective.targetEnemyType} of its level can be found.",
        QuestObjectiveType.Locate => walk.Has(objective.targetPosition) ? null : $"nobody comes to {objective.targetPosition}.",
        QuestObjectiveType.Interact =>
            Scene.FindAll<WorldInteractableObjectController>(includeInactive: true).Find(thing => thing.uniqueID == objective.targetItemName) is not { } thing
            ? $"there is no {objective.targetItemName}."
            : walk.Has(thing.Transform.Position) ? null : $"nobody comes to {objective.targetItemName}.",
        _ => null,
    };

    /// <summary>What a finished quest shows or hides, and another one has undone: both have the same thing in hand.</summary>
    private static IEnumerable<string> Undone() =>
        from listener in Scene.FindAll<QuestListener>()
        where listener is { listenerType: QuestListenerType.OnQuestComplete, targetMeetAction: not TargetMeetAction.Destroy }
            && ST.QuestManager.IsQuestCompleted(listener.questId)
        from thing in listener.controlledObjects
        where thing.Alive() && thing.Active != (listener.targetMeetAction == TargetMeetAction.Enable)
        select $"Quest {listener.questId} changes {thing.Transform.Parent?.Object.Name}/{thing.Name}, and another one undoes it.";

    /// <summary>Whatever somebody may want to go to, and how near he has to come.</summary>
    private static IEnumerable<(string Id, Vector3 Place, float Reach)> Things() =>
    [
        .. Scene.FindAll<Spawner>(includeInactive: true).Select(static pack => (pack.uniqueID, pack.Transform.Position, 6f)),
        .. Scene.FindAll<TreasureChestGroundPickUpController>(includeInactive: true).Select(static chest => (chest.uniqueID, chest.Transform.Position, 3f)),
        .. Scene.FindAll<PowerShrineController>(includeInactive: true).Select(static shrine => (shrine.uniqueID, shrine.Transform.Position, 3f)),
        .. Scene.FindAll<WorldPickUpObjectController>(includeInactive: true).Select(static find => (find.uniqueID, find.Transform.Position, 3f)),
        .. Scene.FindAll<WorldAltar>(includeInactive: true).Select(static altar => (altar.uniqueID, altar.Transform.Position, 6f)),
        .. Scene.FindAll<ProfessionInteractSpawnPoint>(includeInactive: true).Select(static point => (point.uniqueId, point.Transform.Position, 3f)),
    ];

    /// <summary>Places below water that no zone keeps free of those who walk by the grid of paths.</summary>
    private static IEnumerable<Vector3> Depths()
    {
        const float step = 3, visible = 1.2f;
        var zones = LayerMask.Of(Layer.Water, Layer.Shallows, Layer.FallToDeath);
        foreach (var surface in Scene.FindAll<MeshRenderer>().Where(static thing => thing.Material.Surface == Surface.Flow).Select(static thing => thing.Bounds))
            for (float x = surface.Min.X; x <= surface.Max.X; x += step)
                for (float z = surface.Min.Z; z <= surface.Max.Z; z += step)
                    if (new Vector3(x, surface.Max.Y, z) is var place && Terrain.HeightAt(place) is var bed && bed < surface.Max.Y - visible
                        && !Physics.CheckSphere(place.WithY(bed), 0.5f, zones))
                        yield return place;
    }

    /// <summary>Where the fallen wake up in sight of a pack.</summary>
    private static IEnumerable<Vector3> Ambushed()
    {
        const float sight = 11;
        var packs = ST.WorldManager.activeWorldSpawners.FindAll(static pack => !pack.spawnerList.Exists(static entry => entry.enemyType == EnemyType.PracticeDummy));
        return Scene.FindAll<Collider>().Where(static zone => zone.Object.Tag == "CheckPoint").Select(static zone => zone.Transform.Position)
            .Where(place => packs.Exists(pack => Vector3.Distance(pack.Transform.Position, place) < sight));
    }

    /// <summary>Ids that two things have: the save would mix them up.</summary>
    private static IEnumerable<string> Twice() => Scene.FindAll<Component>(includeInactive: true)
        .Select(static component => component.GetType().GetField("uniqueID", BindingFlags.Public | BindingFlags.Instance)?.GetValue(component) as string)
        .Where(static id => !string.IsNullOrEmpty(id)).GroupBy(static id => id).Where(static group => group.Count() > 1).Select(static group => group.Key!);
}
