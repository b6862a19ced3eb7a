namespace Autopilot;

// What the quests ask for.
internal sealed partial class Pilot
{
    private const int LastQuest = 99, RiftQuest = 18;

    /// <summary>Seconds for a task that only the interface can do, and before he gives up on one that he should be able to do.</summary>
    private const double Chore = 90, Patience = 60, Hunting = 240, Duel = 900;

    private readonly Dictionary<Spawner, double> visits = [];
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
            if (enemy.Alive() && enemy.CanBeTargeted && !(enemy.isTestDummy && enemy.spawner.Alive()) && enemy.genericType != EnemyGenericType.Crate && isMeant(enemy)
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
        double since = Played;
        (gathersSince, since) = (null, gathersSince ?? since);
        if (Quests.GetPlayerQuestSaveData().activeQuests.Find(static quest => quest.type == QuestType.Main) is { } quest)
            return quest.worldId != Hub.GetWorldLevel() ? Cross(quest.worldId, Quests.GetQuestStartPosition(quest.id))
                : quest.state == QuestState.ReadyToTurn ? Quests.GetQuestEndPosition(quest.id)
                : Pursue(quest, quest.objectives.Find(static objective => objective.activeAmount < objective.targetAmount)!);
        if (Quests.availableQuestsForTaking.FirstOrDefault(static offered => offered.type == QuestType.Main) is { } next)
        {
            gathered += Played - since;
            return Quests.GetQuestStartPosition(next.id);
        }
        // The story goes on in another world, or asks for a higher level.
        int id = Quests.GetPlayerQuestSaveData().completedQuestIds.Where(static id => id < 100 && id != 73).DefaultIfEmpty(-1).Max() + 1;
        if (Quests.GetQuestById(id == 73 ? 74 : id) is { } later && later.worldId != Hub.GetWorldLevel() && later.requiredPlayerLevel <= Hub.playerLevelController.playerLevel)
            return Cross(later.worldId, Quests.GetQuestStartPosition(later.id));
        gathersSince = since;
        return Gather();
    }

    private Vector3? Cross(int world, Vector3 place)
    {
        Travel(place, world);
        return null;
    }

    private Vector3? Pursue(Quest quest, QuestObjective objective)
    {
        if (task != objective)
            (task, taskBegan) = (objective, Played);
        bool isLost = Played - taskBegan > objective.type switch
        {
            QuestObjectiveType.Kill => objective.targetAmount == 1 ? Duel : Hunting,
            QuestObjectiveType.CompleteEternalRift or QuestObjectiveType.CompleteHeroicRift => Duel,
            _ => Patience,
        };
        switch (objective.type)
        {
            case QuestObjectiveType.Kill when !isLost || Nearest(enemy => enemy.type == objective.targetEnemyType, 60) is not null:
                return Hunt(type => type == objective.targetEnemyType) ?? Quests.GetQuestStartPosition(quest.id);
            case QuestObjectiveType.Locate when !isLost:
                return objective.targetPosition;
            case QuestObjectiveType.Interact when !isLost && Hub.GetInteractableObjectByUniqueId(objective.targetItemName) is { isInteractable: true } thing:
                return thing.Transform.Position;
            case QuestObjectiveType.CompleteEternalRift or QuestObjectiveType.CompleteHeroicRift when !isLost:
                EnterRift();
                return null;
            case QuestObjectiveType.Forge when Upkeep.ForgeAny():
            case QuestObjectiveType.Upgrade when Upkeep.UpgradeAny():
                return null;
            case QuestObjectiveType.Forge or QuestObjectiveType.Upgrade or QuestObjectiveType.Salvage when Played - taskBegan < Hunting:
                return Hunt(static _ => true);
            case QuestObjectiveType.HaveCurrency when !isLost:
                return Hunt(static _ => true);
            default:
                counted += Chore;
                notes.Add("without him: " + (objective.type is QuestObjectiveType.Kill ? $"{objective.targetEnemyType}" : objective.targetItemName is { Length: > 0 } name ? name : $"{objective.type}"));
                Quests.ProgressQuest(quest, objective, objective.targetAmount);
                return null;
        }
    }

    /// <summary>The nearest of them, or where they live.</summary>
    private Vector3? Hunt(Predicate<EnemyType> isMeant)
    {
        if (Nearest(enemy => isMeant(enemy.type), 30) is { } prey)
            return prey;
        var place = ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.Alive() && spawner.spawnerList.Exists(entry => entry.enemyType != EnemyType.PracticeDummy && isMeant(entry.enemyType)))
            .MinBy(spawner => Vector3.Distance(spawner.Transform.Position, Here) + (Played - visits.GetValueOrDefault(spawner, -100) > 25 ? 0 : 1000));
        return place is null ? null : Visit(place);
    }

    private Vector3 Visit(Spawner spawner)
    {
        if (Vector3.Distance(spawner.Transform.Position, Here) < 6)
            visits[spawner] = Played;
        return spawner.Transform.Position;
    }

    /// <summary>Experience for the next quest: a run in the rift, then whoever pays best around here.</summary>
    private Vector3? Gather()
    {
        int level = Hub.playerLevelController.playerLevel;
        if (Quests.IsQuestCompleted(RiftQuest) && riftsOfLeg == 0 && EnterRift())
            return null;
        if (Nearest(static enemy => enemy.genericType is EnemyGenericType.NormalMob or EnemyGenericType.EliteMob, 14) is { } prey)
            return prey;
        var place = ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.Alive() && spawner.spawnerList is [{ enemyType: not EnemyType.PracticeDummy } entry, ..] && entry.level <= level + 2 && entry.respawnTimer < 100
                && Played - visits.GetValueOrDefault(spawner, -100) > 60)
            .MinBy(spawner => Vector3.Distance(spawner.Transform.Position, Here) + 12 * Math.Max(0, level - spawner.spawnerList[0].level));
        if (place is null)
            return null;
        return Visit(place);
    }
}
