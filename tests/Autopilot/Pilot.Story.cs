namespace Autopilot;

// Completing quests.
internal sealed partial class Pilot
{
    private const int LastQuest = 99, RiftQuest = 18;

    /// <summary>Seconds after which the hero gives up on reaching a pack, and distance at which he has arrived.</summary>
    private const float PackTimeout = 40, PackRange = 6;

    /// <summary>
    /// Game time at which the hero last visited a pack or another place, or gave up on reaching it, by position. The objects themselves can't be the keys,
    /// because they are created again with their world.
    /// </summary>
    private readonly Dictionary<Vector3, double> visits = [];

    /// <summary>The place that the hero is approaching, and the game time at which he set out for it.</summary>
    private (Vector3 Place, double Since) destination;

    private static QuestManager Quests => ST.QuestManager;

    /// <summary>Returns where to go to fight an enemy who is attacking the hero, or null if there is none.</summary>
    private static Vector3? AttackerPosition() => Nearest(static enemy => enemy.state == EnemyState.Combat, 9);

    /// <summary>
    /// Returns where to go to fight the nearest of the wanted enemies, or null if there is none within this distance. Near the enemy, the hero walks around
    /// it, so that most attacks miss him.
    /// </summary>
    private static Vector3? Nearest(Predicate<Enemy> isWanted, float within)
    {
        Enemy? nearest = null;
        float minDistance = within;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && enemy.CanBeTargeted && !(enemy.isTestDummy && enemy.spawner.Alive()) && enemy.genericType != EnemyGenericType.Crate
                && isWanted(enemy)
                && Vector3.Distance(enemy.Transform.Position, Here) is var distance && distance < minDistance)
                (nearest, minDistance) = (enemy, distance);
        if (nearest is null)
            return null;
        var place = nearest.Transform.Position;
        var side = minDistance > 0.5f ? (Here - place).Flat().Unit() : Vector3.UnitZ;
        return minDistance > 4 ? place : place + Vector3.Transform(side * 2.6f, Rotations.Yaw(50));
    }

    /// <summary>Returns where to go to continue the story, or null to stand still.</summary>
    private Vector3? StoryGoal()
    {
        const float besideWay = 100;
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
                : ArrowPlace(quest)
                ?? (quest.state == QuestState.ReadyToTurn ? Quests.GetQuestEndPosition(quest.id) : Pursue(quest, NextObjective(quest)));
        if (Quests.availableQuestsForTaking.Where(offered => offered.type == QuestType.Main
                || offered.type == QuestType.Side && (isOver || IsTeleporting || Vector3.Distance(Quests.GetQuestStartPosition(offered.id), Here) < besideWay))
            .MinBy(static offered => offered.type == QuestType.Main) is { } next)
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
    private Vector3? ArrowPlace(Quest quest)
    {
        return !IsTeleporting && QuestManager.GetNextPlace(quest, Here) is { } place
            && (Vector3.Distance(place, Here) > GoalInSight || RideStart.open.Exists(ride => ride.Transform.Position == place))
            ? place
            : null;
    }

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
    private Vector3? TravelToWorld(int world, Vector3 place)
    {
        if (IsTeleporting)
        {
            Travel(place, world);
            return null;
        }
        int here = Hub.GetWorldLevel(), next = here + world.CompareTo(here);
        return Scene.FindAll<WorldPortalController>().Find(gate => gate.isPortalBetweenWorlds && gate.portalDestinationWorldId == next) is not { } gate ? null
            : Vector3.Distance(gate.Transform.Position, Here) < GoalInSight ? gate.Transform.Position
            : Hub.pointerController.GetPlace(gate.Transform);
    }

    /// <summary>Returns where to go to complete an objective, or null to stand still. If that takes too long, skips the objective.</summary>
    private Vector3? Pursue(Quest quest, QuestObjective objective)
    {
        if (Time.Now - lastTaskProgress > MaxTaskSeconds && opponent is null)
        {
            AddProblem("skipped: " + (objective.type is QuestObjectiveType.Kill ? $"{objective.targetEnemyType}"
                : objective.targetItemName is { Length: > 0 } name ? name
                : $"{objective.type}"));
            if (objective.type == QuestObjectiveType.ReachTowerLevel)
                ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = objective.targetAmount;
            Quests.ProgressQuest(quest, objective, objective.targetAmount);
            return null;
        }
        return objective.type switch
        {
            QuestObjectiveType.Kill => HuntEnemies(type => type == objective.targetEnemyType) ?? Quests.GetQuestStartPosition(quest.id),
            QuestObjectiveType.Locate => objective.targetPosition,
            QuestObjectiveType.Interact => Hub.GetInteractableObjectByUniqueId(objective.targetItemName) is { isInteractable: true } thing
                ? thing.Transform.Position
                : Solve(objective.targetItemName!),
            QuestObjectiveType.CompleteEternalRift => GoAndEnterRift(),
            QuestObjectiveType.CompleteHeroicRift => GoAndEnterRift(isHeroic: true),
            QuestObjectiveType.ReachTowerLevel => GoAndEnterTower(objective.activeAmount + 1),
            QuestObjectiveType.ActivateAltar => Hub.activeAltarsOnMap.Where(static altar => altar.Alive())
                .MinBy(static altar => Vector3.Distance(altar.Transform.Position, Here))?.Transform.Position,
            QuestObjectiveType.PerformProfessionAction => GatherResources(objective.professionType),
            QuestObjectiveType.HaveCurrency when objective.targetCurrencyType == CurrencyType.RawGemstone => GatherResources(ProfessionType.Prospecting),
            QuestObjectiveType.BookMark or QuestObjectiveType.BookTeleport => UseBook(quest, objective.type == QuestObjectiveType.BookMark),
            // Enemies drop currencies, and whatever is missing for crafting.
            _ => Upkeep.TryToCraft(objective) ? null : HuntEnemies(static _ => true),
        };
    }

    /// <summary>
    /// Returns where to go next to solve the puzzle that unlocks an object: to its key, its lock or its next plate. Null if there is no such puzzle.
    /// </summary>
    private static Vector3? Solve(string thing)
    {
        if (Scene.FindAll<RunePuzzleController>().Find(
            puzzle => puzzle.activeOnComplete.Exists(part => part.GetAllInChildren<WorldInteractableObjectController>(true).Exists(o => o.uniqueID == thing)))
            is not { } puzzle)
            return null;
        if (puzzle.puzzleState == PuzzleState.Unlocked)
            return puzzle.runes.Find(rune => rune.runeIndex == puzzle.currentStepIndex)?.Transform.Position;
        return ST.SaveManager.playerWorldData.collectedSecretKeys.ContainsKey(puzzle.requiredKeyUniqueId)
            ? puzzle.Transform.Position
            : Scene.FindAll<WorldPickUpObjectController>().Find(key => key.uniqueID == puzzle.requiredKeyUniqueId)?.Transform.Position;
    }

    /// <summary>
    /// Returns where to go to gather resources, or null if there are none. Prefers places without strong enemies, and kills enemies that are close.
    /// </summary>
    private Vector3? GatherResources(ProfessionType profession)
    {
        const float safeDistance = 20, near = 10, fightDistance = 24, detour = 200, timeout = 25;
        const int weakerLevels = 8;
        int level = ST.GameplayManager.playerLevelController.playerLevel;
        if (Nearest(static enemy => enemy.state == EnemyState.Combat || Vector3.Distance(enemy.Transform.Position, Here) < near, fightDistance) is { } target)
            return target;
        var found = Scene.FindAll<ProfessionInteractable>(true)
            .Where(node => !node.isUsed && node.Profession == profession
                && ProfessionController.GetRequiredRankFor(node.nodeType) <= ProfessionController.GetProfessionRankFor(profession))
            .MinBy(
                node => Vector3.Distance(node.Transform.Position, Here) + (WasVisited(node, 300) ? 1000 : 0)
                + (ST.WorldManager.activeWorldSpawners.Exists(pack => pack.Alive()
                    && pack.spawnerList.Exists(entry => entry.level > level - weakerLevels)
                    && Vector3.Distance(pack.Transform.Position, node.Transform.Position) < safeDistance) ? detour : 0));
        if (found is null)
            return null;
        var place = Approach(found, timeout);
        if (profession != ProfessionType.Fishing)
            return place;
        // The hero stops slightly short of his goal, so move the goal farther into the water.
        var shore = Shore(place);
        return Vector3.Distance(shore, Here) > safeDistance ? shore : shore + (place - shore).Flat().Unit() * (ArrivalDistance - 0.3f);
    }

    /// <summary>Returns the nearest position on land, or the same position if there is no land nearby.</summary>
    private static Vector3 Shore(Vector3 water)
    {
        const int directions = 12;
        const float above = 12;
        for (float distance = 1; distance < 8; distance++)
            for (int i = 0; i < directions; i++)
                if (Physics.RayCast(
                    water + Vector3.Transform(new(0, above, distance), Rotations.Yaw(360f / directions * i)), -Vector3.UnitY,
                    out var top, above * 2, ground | LayerMask.Of(Layer.Water))
                    && top.Layer != Layer.Water)
                    return top.Point;
        return water;
    }

    /// <summary>Returns where to find the nearest of the wanted enemies, or null if there are none.</summary>
    private Vector3? HuntEnemies(Predicate<EnemyType> isWanted)
    {
        if (Nearest(enemy => isWanted(enemy.type), 30) is { } target)
            return target;
        var place = ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.Alive() && Detour(spawner) is not null)
            .MinBy(spawner => Vector3.Distance(spawner.Transform.Position, Here) + Detour(spawner)
                + (WasVisited(spawner, 25) ? 1000 : 0));
        return place is null ? null : Approach(place, PackTimeout, PackRange);

        float? Detour(Spawner spawner) =>
            spawner.spawnerList.Where(entry => entry.enemyType != EnemyType.PracticeDummy && isWanted(entry.enemyType))
                .Min(entry => QuestManager.GetDetour(spawner, entry.enemyType));
    }

    /// <summary>Returns the position of an object. Records the visit when the hero has arrived, or when he hasn't been able to get there in time.</summary>
    private Vector3 Approach(Component thing, double timeout, float range = 0)
    {
        var place = thing.Transform.Position;
        if (destination.Place != place)
            destination = (place, Time.Now);
        if (Vector3.Distance(place, Here) < range || Time.Now - destination.Since > timeout)
            visits[place] = Time.Now;
        return place;
    }

    /// <summary>Returns whether the hero has visited an object, or given up on reaching it, within the last seconds.</summary>
    private bool WasVisited(Component thing, double seconds) =>
        visits.TryGetValue(thing.Transform.Position, out double time) && Time.Now - time < seconds;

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
            .MaxBy(pack => pack.Transform.Position == destination.Place ? float.MaxValue : ExperienceRate(pack, level));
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
