namespace Autopilot;

// Choosing the next quest, and the way to it.
internal sealed partial class Pilot
{
    private const int LastQuest = 99, RiftQuest = 18;

    /// <summary>Seconds after which the hero gives up on reaching a pack, and distance at which he has arrived.</summary>
    private const float PackTimeout = 40, PackRange = 6;

    private static QuestManager Quests => ST.QuestManager;

    /// <summary>Returns where to go to continue the story, or null to stand still.</summary>
    private Vector3? StoryGoal()
    {
        const float maxDistance = 100;
        // Pick up the swimming gear. Without it, a hero who is moved to fishing spots could drown.
        if (IsTeleporting && !PlayerController.canSwim && Hub.GetWorldLevel() == 1 && Quests.IsQuestCompleted(26)
            && Scene.FindAll<WorldPickUpObjectController>().Find(static find => find.uniqueID == "w1_find_003") is { } gear)
            return gear.Transform.Position;
        isTraining = false;
        int world = Hub.GetWorldLevel();
        bool isOver = Quests.IsQuestCompleted(LastQuest);
        // Side quests that lead to other worlds wait until the story is over.
        if (Quests.GetPlayerQuestSaveData().activeQuests.Where(quest => quest.type == QuestType.Main
                || quest.type == QuestType.Side && (isOver || IsTeleporting || quest.worldId == world && !AsksForRelic(quest)))
            .MinBy(quest => (quest.worldId != world, quest.type == QuestType.Main)) is { } quest)
            return AsksForRelic(quest) ? SearchCrypt()
                : quest.worldId != world ? TravelToWorld(quest.worldId, Quests.GetQuestStartPosition(quest.id))
                : ArrowPosition(quest)
                ?? (quest.state == QuestState.ReadyToTurn ? Quests.GetQuestEndPosition(quest.id) : Pursue(quest, NextObjective(quest)));
        if (Quests.availableQuestsForTaking.Where(quest => quest.type == QuestType.Main
                || quest.type == QuestType.Side && (isOver || IsTeleporting
                    || Vector3.Distance(Quests.GetQuestStartPosition(quest.id), Here) < maxDistance))
            .MinBy(static quest => quest.type == QuestType.Main) is { } next)
            return Quests.GetQuestStartPosition(next.id);
        // No quest is available here, because the story continues in another world or requires a higher level.
        if (OpenQuests().FirstOrDefault(later => !Quests.IsQuestActive(later.id) && (later.type == QuestType.Main || isOver)) is { } later
            && later.worldId != world && later.requiredPlayerLevel <= Hub.playerLevelController.playerLevel)
            return TravelToWorld(later.worldId, Quests.GetQuestStartPosition(later.id));
        isTraining = true;
        return Train();
    }

    /// <summary>Returns all main and side quests that aren't completed.</summary>
    private static IEnumerable<Quest> OpenQuests() => Enumerable.Range(0, 200).Select(static id => Quests.GetQuestById(id)).OfType<Quest>()
        .Where(static quest => quest.type is QuestType.Main or QuestType.Side && !Quests.IsQuestCompleted(quest.id));

    /// <summary>Returns where the arrow of a quest leads, or null if it has none, or if the player sees the goal and knows what to do there.</summary>
    private Vector3? ArrowPosition(Quest quest) => !IsTeleporting && QuestManager.GetNextPosition(quest, Here) is { } position
        && (Vector3.Distance(position, Here) > GoalInSight || RideStart.open.Exists(ride => ride.Transform.Position == position))
        ? position
        : null;

    /// <summary>Returns the next objective of a quest. Refining comes last as long as the hero can't pay for it.</summary>
    private static QuestObjective NextObjective(Quest quest)
    {
        var open = quest.objectives.FindAll(static objective => objective.activeAmount < objective.targetAmount);
        return open.Find(static objective => objective.type != QuestObjectiveType.Refine || Upkeep.ToRefine() is not null) ?? open[0];
    }

    private static bool AsksForRelic(Quest quest) =>
        quest.state != QuestState.ReadyToTurn && NextObjective(quest) is { targetCurrencyType: CurrencyType.BrokenRelic };

    /// <summary>Returns where to find the broken relic. The quest's text mentions the crypt.</summary>
    private Vector3? SearchCrypt()
    {
        var crypt = new Vector3(-326, 0, 700);
        return Hub.GetWorldLevel() != 1 ? TravelToWorld(1, crypt)
            : Scene.FindAll<WorldPickUpObjectController>().Find(static find => find.uniqueID == "w1_find_004")?.Transform.Position ?? crypt;
    }

    /// <summary>Moves the hero to another world. If he walks, returns the way to the portal, or null as long as no arrow leads there.</summary>
    private Vector3? TravelToWorld(int world, Vector3 position)
    {
        if (IsTeleporting)
        {
            Travel(position, world);
            return null;
        }
        int here = Hub.GetWorldLevel(), next = here + world.CompareTo(here);
        return Scene.FindAll<WorldPortalController>().Find(gate => gate.isPortalBetweenWorlds && gate.portalDestinationWorldId == next) is not { } gate ? null
            : Vector3.Distance(gate.Transform.Position, Here) < GoalInSight ? gate.Transform.Position
            : Hub.pointerController.GetPosition(gate.Transform);
    }

    /// <summary>
    /// Returns where to go to gain experience for the next quest, or null to stand still. The hero plays one run in the rift, and then hunts the packs that
    /// give the most experience.
    /// </summary>
    private Vector3? Train()
    {
        int level = Hub.playerLevelController.playerLevel;
        if (Quests.IsQuestCompleted(RiftQuest) && riftRuns == 0 && GoAndEnterRift() is { } way)
            return way;
        if (Nearest(static enemy => enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob, 14) is { } target)
            return target;
        var packs = ST.WorldManager.activeWorldSpawners.Where(static spawner => spawner.Alive()
            && spawner.spawnerList is [{ enemyType: not EnemyType.PracticeDummy, respawnTimer: < 100 }, ..]).ToList();
        int weakest = packs.Select(static pack => pack.spawnerList[0].level).DefaultIfEmpty().Min();
        // Don't choose another pack on the way. Otherwise the hero might never arrive.
        var place = packs.Where(pack => pack.spawnerList[0].level <= Math.Max(weakest, level + (IsElite(pack.spawnerList[0]) ? 0 : 2))
            && !WasVisited(pack, 60))
            .MaxBy(pack => pack.Transform.Position == destination.Position ? float.MaxValue : ExperienceRate(pack, level));
        return place is null ? null : Approach(place, PackTimeout, PackRange);
    }

    private static bool IsElite(Spawner.SpawnerDetail pack) => pack.respawnTimer >= 60;

    /// <summary>Returns the experience that a pack gives per second of walking and fighting.</summary>
    private static float ExperienceRate(Spawner spawner, int level)
    {
        var pack = spawner.spawnerList[0];
        var (enemy, content) = IsElite(pack)
            ? (EnemyGenericType.EliteMob, RewardingContentType.EliteMob)
            : (EnemyGenericType.NormalMob, RewardingContentType.NormalMob);
        float walk = Vector3.Distance(spawner.Transform.Position, Here) * RoadLength / Hero.MovementSpeed(),
            fight = GameProgressConfig.CalculateMobHp(enemy, pack.level) / Hero.GetDamage();
        return pack.count * GameProgressConfig.CalculateXPReward(level, pack.level, content, 0, Hub.GetWorldLevel()) / (3 + walk + pack.count * fight);
    }
}
