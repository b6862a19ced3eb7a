namespace Autopilot;

// Completing the tasks of a quest.
internal sealed partial class Pilot
{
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
            puzzle => puzzle.activeOnComplete.Exists(
                part => part.GetAllInChildren<WorldInteractableObjectController>(includeInactive: true).Exists(o => o.uniqueID == thing)))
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
        const float safeDistance = 20, dangerDistance = 10, fightDistance = 24, detour = 200, timeout = 25;
        const int weakerLevels = 8;
        int level = Hub.playerLevelController.playerLevel;
        if (Nearest(
            static enemy => enemy.state == EnemyState.Combat || Vector3.Distance(enemy.Transform.Position, Here) < dangerDistance, fightDistance) is { } target)
            return target;
        var found = Scene.FindAll<ProfessionInteractable>(includeInactive: true)
            .Where(node => !node.isUsed && node.Profession == profession
                && ProfessionController.GetRequiredRankFor(node.nodeType) <= ProfessionController.GetProfessionRankFor(profession))
            .MinBy(
                node => Vector3.Distance(node.Transform.Position, Here) + (WasVisited(node, 300) ? 1000 : 0)
                + (ST.WorldManager.activeWorldSpawners.Exists(pack => pack.Alive()
                    && pack.spawnerList.Exists(entry => entry.level > level - weakerLevels)
                    && Vector3.Distance(pack.Transform.Position, node.Transform.Position) < safeDistance) ? detour : 0));
        if (found is null)
            return null;
        var position = Approach(found, timeout);
        if (profession != ProfessionType.Fishing)
            return position;
        // The hero stops slightly short of his goal, so move the goal farther into the water.
        var shore = Shore(position);
        return Vector3.Distance(shore, Here) > safeDistance ? shore : shore + (position - shore).Flat().Unit() * (ArrivalDistance - 0.3f);
    }

    /// <summary>Returns the nearest position on land, or the same position if there is no land nearby.</summary>
    private static Vector3 Shore(Vector3 water)
    {
        const int directions = 12;
        const float rayHeight = 12;
        for (float distance = 1; distance < 8; distance++)
            for (int i = 0; i < directions; i++)
                if (Physics.RayCast(
                    water + Vector3.Transform(new(0, rayHeight, distance), Rotations.Yaw(360f / directions * i)), -Vector3.UnitY,
                    out var top, rayHeight * 2, ground | LayerMask.Of(Layer.Water))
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

    /// <summary>Marks the current position in the Book of Places, or travels with it. If this position can't be marked, returns where to go instead.</summary>
    private static Vector3? UseBook(Quest quest, bool isMark)
    {
        const double castingTime = 6;
        if (isMark && !TeleportBookUI.ValidateMarkPosition(Hero.Transform))
            return Quests.GetQuestEndPosition(quest.id);
        if (Hand.OpenFromMenu(
                static () => ST.UIManager.MainMenuView!.GetButtonInstance(MenuButtonType.TeleportBook), static () => ST.UIManager.activeTeleportBook.Alive())
            && Hand.Click(() => isMark
                ? ST.UIManager.activeTeleportBook?.markButton
                : ST.UIManager.activeTeleportBook?.teleportSlotUis.Find(static slot => slot.data is not null)?.teleportButton))
            // The hidden book disappears when the hero has finished. He must stand still until then.
            Hand.WaitFor(static () => !ST.UIManager.activeTeleportBook.Alive(), castingTime);
        Hand.Leave();
        return null;
    }
}
