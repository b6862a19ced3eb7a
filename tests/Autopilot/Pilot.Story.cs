namespace Autopilot;

// What the quests ask for.
internal sealed partial class Pilot
{
    private const int LastQuest = 99, RiftQuest = 18;

    /// <summary>Seconds for a task that only the interface can do, and before he gives up on one that he should be able to do.</summary>
    private const double Chore = 90, Patience = 60, Hunting = 240, Duel = 900;

    /// <summary>By the places of packs: the worlds themselves come and go. Packs come back in the game's time, not in that of counted ways.</summary>
    private readonly Dictionary<Vector3, double> visits = [];
    private (Vector3 Place, double Since) lair;
    private QuestObjective? task;
    private double taskBegan;

    private static QuestManager Quests => ST.QuestManager;

    /// <summary>Whoever has noticed him, or stands in his way.</summary>
    private static Vector3? Attacker() => Nearest(static enemy => enemy.state == EnemyState.Combat, 9);

    /// <summary>Near enough to strike he goes round his foe: most blows and shots then miss him.</summary>
    private static Vector3? Nearest(Predicate<Enemy> isMeant, float within)
    {
        Enemy? nearest = null;
        float least = within;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && enemy.CanBeTargeted && !(enemy.isTestDummy && enemy.spawner.Alive()) && enemy.genericType != EnemyGenericType.Crate
                && isMeant(enemy)
                && Vector3.Distance(enemy.Transform.Position, Here) is var distance && distance < least)
                (nearest, least) = (enemy, distance);
        if (nearest is null)
            return null;
        var place = nearest.Transform.Position;
        var side = least > 0.5f ? (Here - place).Flat().Unit() : Vector3.UnitZ;
        return least > 4 ? place : place + Vector3.Transform(side * 2.6f, Rotations.Yaw(50));
    }

    private Vector3? InWorld()
    {
        // The gear for swimming lies beside the road; without it he drowns wherever he fishes later.
        if (!PlayerController.canSwim && Hub.GetWorldLevel() == 1 && Quests.IsQuestCompleted(26)
            && Scene.FindAll<WorldPickUpObjectController>().Find(static find => find.uniqueID == "w1_find_003") is { } gear)
            return gear.Transform.Position;
        double since = Played;
        (gathersSince, since) = (null, gathersSince ?? since);
        if (Quests.GetPlayerQuestSaveData().activeQuests.Where(static quest => quest.type is QuestType.Main or QuestType.Side)
            .MinBy(static quest => (quest.worldId != Hub.GetWorldLevel(), quest.type == QuestType.Main)) is { } quest)
            return quest.state != QuestState.ReadyToTurn && Next(quest) is { targetCurrencyType: CurrencyType.BrokenRelic } ? SearchCrypt()
                : quest.worldId != Hub.GetWorldLevel() ? Cross(quest.worldId, Quests.GetQuestStartPosition(quest.id))
                : quest.state == QuestState.ReadyToTurn ? Quests.GetQuestEndPosition(quest.id)
                : Pursue(quest, Next(quest));
        if (Quests.availableQuestsForTaking.Where(static offered => offered.type is QuestType.Main or QuestType.Side)
            .MinBy(static offered => offered.type == QuestType.Main) is { } next)
        {
            gathered += Played - since;
            return Quests.GetQuestStartPosition(next.id);
        }
        // The story goes on in another world, or asks for a higher level.
        int id = Quests.GetPlayerQuestSaveData().completedQuestIds.Where(static id => id < 100 && id != 73).DefaultIfEmpty(-1).Max() + 1;
        if (Quests.GetQuestById(id == 73 ? 74 : id) is { } later && later.worldId != Hub.GetWorldLevel()
            && later.requiredPlayerLevel <= Hub.playerLevelController.playerLevel)
        {
            gathered += Played - since;
            return Cross(later.worldId, Quests.GetQuestStartPosition(later.id));
        }
        gathersSince = since;
        return Gather();
    }

    /// <summary>What he cannot pay for yet waits.</summary>
    private static QuestObjective Next(Quest quest)
    {
        var open = quest.objectives.FindAll(static objective => objective.activeAmount < objective.targetAmount);
        return open.Find(static objective => objective.type != QuestObjectiveType.Refine || Upkeep.ToRefine() is not null) ?? open[0];
    }

    /// <summary>It stands in the words of the quest.</summary>
    private Vector3? SearchCrypt()
    {
        var crypt = new Vector3(-326, 0, 700);
        return Hub.GetWorldLevel() != 1 ? Cross(1, crypt)
            : Scene.FindAll<WorldPickUpObjectController>().Find(static find => find.uniqueID == "w1_find_004")?.Transform.Position ?? crypt;
    }

    /// <summary>Stands still for it, where it can be used.</summary>
    private static Vector3? UseBook(Quest quest, bool isMark)
    {
        if (isMark && !TeleportBookUI.ValidateMarkPosition(Hero.Transform))
            return Quests.GetQuestEndPosition(quest.id);
        if (!ST.UIManager.activeTeleportBook.Alive())
            ST.UIManager.OpenTeleportBook();
        else if (isMark)
            ST.UIManager.activeTeleportBook.OnMarkPosition();
        else if (ST.SaveManager.playerProgressData.teleportBookEntries.Values.FirstOrDefault(static entry => entry.WorldId > 0) is { } entry)
            ST.UIManager.activeTeleportBook.OnTeleport(entry);
        return null;
    }

    private Vector3? Cross(int world, Vector3 place)
    {
        Travel(place, world);
        return null;
    }

    private Vector3? Pursue(Quest quest, QuestObjective objective)
    {
        if (task != objective)
            (task, taskBegan) = (objective, Time.Now);
        bool isLost = Time.Now - taskBegan > objective.type switch
        {
            QuestObjectiveType.Kill => objective.targetAmount == 1 ? Duel : Hunting,
            QuestObjectiveType.CompleteEternalRift or QuestObjectiveType.CompleteHeroicRift or QuestObjectiveType.ReachTowerLevel => Duel,
            QuestObjectiveType.PerformProfessionAction => Duel,
            QuestObjectiveType.HaveCurrency => objective.targetCurrencyType == CurrencyType.RawGemstone ? Duel : Hunting,
            _ => Patience,
        };
        switch (objective.type)
        {
            case QuestObjectiveType.Kill when !isLost || Nearest(enemy => enemy.type == objective.targetEnemyType, 60) is not null:
                return Hunt(type => type == objective.targetEnemyType) ?? Quests.GetQuestStartPosition(quest.id);
            case QuestObjectiveType.Locate when !isLost:
                return objective.targetPosition;
            case QuestObjectiveType.Interact when !isLost:
                return Hub.GetInteractableObjectByUniqueId(objective.targetItemName) is { isInteractable: true } thing
                    ? thing.Transform.Position
                    : Solve(objective.targetItemName!);
            case QuestObjectiveType.CompleteEternalRift or QuestObjectiveType.CompleteHeroicRift when !isLost:
                EnterRift();
                return null;
            case QuestObjectiveType.ReachTowerLevel when !isLost:
                Hub.StartBossTower(objective.activeAmount);
                return null;
            case QuestObjectiveType.ActivateAltar when !isLost:
                return Hub.activeAltarsOnMap.Find(static altar => altar.Alive())?.Transform.Position;
            case QuestObjectiveType.PerformProfessionAction when !isLost:
                return Work(objective.professionType);
            case QuestObjectiveType.HaveCurrency when objective.targetCurrencyType == CurrencyType.RawGemstone && !isLost:
                return Work(ProfessionType.Prospecting);
            case QuestObjectiveType.Forge when Upkeep.ForgeAny():
            case QuestObjectiveType.Upgrade when Upkeep.UpgradeAny():
            case QuestObjectiveType.Salvage when Upkeep.SalvageAny():
            case QuestObjectiveType.Refine when Upkeep.RefineAny():
                return null;
            case QuestObjectiveType.BookMark or QuestObjectiveType.BookTeleport when !isLost:
                return UseBook(quest, objective.type == QuestObjectiveType.BookMark);
            case QuestObjectiveType.Forge or QuestObjectiveType.Upgrade or QuestObjectiveType.Salvage or QuestObjectiveType.Refine
                when Time.Now - taskBegan < Hunting:
                return Hunt(static _ => true);
            case QuestObjectiveType.HaveCurrency when !isLost:
                return Hunt(static _ => true);
            default:
                counted += Chore;
                notes.Add("without him: " + (objective.type is QuestObjectiveType.Kill ? $"{objective.targetEnemyType}"
                    : objective.targetItemName is { Length: > 0 } name ? name
                    : $"{objective.type}"));
                if (objective.type == QuestObjectiveType.ReachTowerLevel)
                    ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = objective.targetAmount;
                Quests.ProgressQuest(quest, objective, objective.targetAmount);
                return null;
        }
    }

    /// <summary>What stands behind a puzzle: its key, its lock, its plates in their order.</summary>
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

    /// <summary>Nobody works well among enemies: he takes quiet places, and clears them first.</summary>
    private Vector3? Work(ProfessionType profession)
    {
        const float quiet = 20, near = 10, shot = 24, detour = 200, enough = 25;
        const int harmless = 8;
        int level = ST.GameplayManager.playerLevelController.playerLevel;
        if (Nearest(static enemy => enemy.state == EnemyState.Combat || Vector3.Distance(enemy.Transform.Position, Here) < near, shot) is { } foe)
            return foe;
        var found = Scene.FindAll<ProfessionInteractable>(true)
            .Where(node => !node.isUsed && node.Profession == profession
                && ProfessionController.GetRequiredRankFor(node.nodeType) <= ProfessionController.GetProfessionRankFor(profession))
            .MinBy(
                node => Vector3.Distance(node.Transform.Position, Here) + (Time.Now - visits.GetValueOrDefault(node.Transform.Position, -1000) < 300 ? 1000 : 0)
                + (ST.WorldManager.activeWorldSpawners.Exists(pack => pack.Alive()
                    && pack.spawnerList.Exists(entry => entry.level > level - harmless)
                    && Vector3.Distance(pack.Transform.Position, node.Transform.Position) < quiet) ? detour : 0));
        if (found is null)
            return null;
        // What he cannot reach he leaves alone.
        if (lair.Place != found.Transform.Position)
            lair = (found.Transform.Position, Time.Now);
        if (Time.Now - lair.Since > enough)
            visits[lair.Place] = Time.Now;
        if (profession != ProfessionType.Fishing)
            return found.Transform.Position;
        // He stops a little before his goals.
        var (fish, shore) = (found.Transform.Position, Shore(found.Transform.Position));
        return Vector3.Distance(shore, Here) > quiet ? shore : shore + (fish - shore).Flat().Unit() * (Near - 0.3f);
    }

    /// <summary>The nearest dry place.</summary>
    private static Vector3 Shore(Vector3 water)
    {
        const int ways = 12;
        const float above = 12;
        for (float far = 1; far < 8; far++)
            for (int i = 0; i < ways; i++)
                if (Physics.RayCast(
                    water + Vector3.Transform(new(0, above, far), Rotations.Yaw(360f / ways * i)), -Vector3.UnitY,
                    out var top, above * 2, ground | LayerMask.Of(Layer.Water))
                    && top.Layer != Layer.Water)
                    return top.Point;
        return water;
    }

    /// <summary>The nearest of them, or where they live.</summary>
    private Vector3? Hunt(Predicate<EnemyType> isMeant)
    {
        if (Nearest(enemy => isMeant(enemy.type), 30) is { } prey)
            return prey;
        var place = ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.Alive() && Detour(spawner) is not null)
            .MinBy(spawner => Vector3.Distance(spawner.Transform.Position, Here) + Detour(spawner)
                + (Time.Now - visits.GetValueOrDefault(spawner.Transform.Position, -100) > 25 ? 0 : 1000));
        return place is null ? null : Visit(place);

        float? Detour(Spawner spawner) =>
            spawner.spawnerList.Where(entry => entry.enemyType != EnemyType.PracticeDummy && isMeant(entry.enemyType))
                .Min(entry => QuestManager.GetDetour(spawner, entry.enemyType));
    }

    /// <summary>What he does not reach in a while he leaves alone for as long as what he has emptied.</summary>
    private Vector3 Visit(Spawner spawner)
    {
        var place = spawner.Transform.Position;
        if (lair.Place != place)
            lair = (place, Time.Now);
        if (Vector3.Distance(place, Here) < 6 || Time.Now - lair.Since > 40)
            visits[place] = Time.Now;
        return place;
    }

    /// <summary>Experience for the next quest: a run in the rift, then whoever pays best around here.</summary>
    private Vector3? Gather()
    {
        int level = Hub.playerLevelController.playerLevel;
        if (Quests.IsQuestCompleted(RiftQuest) && riftsOfLeg == 0 && EnterRift())
            return null;
        if (Nearest(static enemy => enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob, 14) is { } prey)
            return prey;
        var packs = ST.WorldManager.activeWorldSpawners.Where(static spawner => spawner.Alive()
            && spawner.spawnerList is [{ enemyType: not EnemyType.PracticeDummy, respawnTimer: < 100 }, ..]).ToList();
        int weakest = packs.Select(static pack => pack.spawnerList[0].level).DefaultIfEmpty().Min();
        // Who changes his mind on the way sees nothing but roads.
        var place = packs.Where(pack => pack.spawnerList[0].level <= Math.Max(weakest, level + (IsElite(pack.spawnerList[0]) ? 0 : 2))
            && Time.Now - visits.GetValueOrDefault(pack.Transform.Position, -100) > 60)
            .MaxBy(pack => pack.Transform.Position == lair.Place ? float.MaxValue : Pay(pack, level));
        if (place is null)
            return null;
        return Visit(place);
    }

    private static bool IsElite(Spawner.SpawnerDetail pack) => pack.respawnTimer >= 60;

    /// <summary>Experience for a second of walking and fighting.</summary>
    private static float Pay(Spawner spawner, int level)
    {
        var pack = spawner.spawnerList[0];
        var (enemy, deed) = IsElite(pack)
            ? (EnemyGenericType.EliteMob, RewardingContentType.EliteMob)
            : (EnemyGenericType.NormalMob, RewardingContentType.NormalMob);
        float walk = Vector3.Distance(spawner.Transform.Position, Here) * RoadLength / Hero.MovementSpeed(),
            fight = GameProgressConfig.CalculateMobHp(enemy, pack.level) / Hero.GetDamage();
        return pack.count * GameProgressConfig.CalculateXPReward(level, pack.level, deed, 0, Hub.GetWorldLevel()) / (3 + walk + pack.count * fight);
    }
}
