using System.Globalization;
using System.Numerics;

namespace Game;

// The types of objectives. To add one, add an entry to the table.
public partial class QuestManager
{
    /// <summary>Adds an amount to all active objectives of a type, or only to those that match.</summary>
    internal delegate void ObjectiveCounter(long amount = 1, Func<QuestObjective, bool>? isMatch = null);

    internal sealed class ObjectiveDefinition
    {
        /// <summary>Returns the text without the progress. Not used for objectives that have their own text.</summary>
        public required Func<QuestObjective, string> Text { get; init; }

        /// <summary>Subscribes to the events that mean progress, and passes them to the counter. Null if there are none.</summary>
        public required Action<GameplayManager, ObjectiveCounter>? CountEvents { get; init; }

        /// <summary>
        /// Returns where the arrow leads if the hero is at a position, or null if there is no such place in this world. Set this to null if the type never has
        /// a place.
        /// </summary>
        public required Func<Quest, QuestObjective, Vector3, ArrowTarget?>? FindTarget { get; init; }

        /// <summary>Whether the arrow leads to the next objective if this one has no place. By default, there is no arrow until this one is done.</summary>
        public bool IsSkippedWithoutPlace { get; init; }

        /// <summary>
        /// Returns progress that depends on the hero's current state, such as his level. It replaces the counted progress, unless it is null. The second
        /// argument is whether the player has just accepted the quest.
        /// </summary>
        public Func<QuestObjective, bool, long?> GetCurrentAmount { get; init; } = static (_, _) => null;

        /// <summary>Makes the objective possible. Called when the quest starts, and at each start of the game until the objective is done.</summary>
        public Action<QuestObjective>? Prepare { get; init; }

        /// <summary>Whether the hero can make progress in game modes other than the rift.</summary>
        public bool CountsInModes { get; init; } = true;

        /// <summary>Whether the hero can make progress in the rift.</summary>
        public bool CountsInRift { get; init; }
    }

    internal static readonly Dictionary<QuestObjectiveType, ObjectiveDefinition> objectiveDefinitions = new()
    {
        [QuestObjectiveType.CollectItem] = new()
        {
            Text = static task => ST.Text("collect", task.targetItemName),
            CountEvents = null,
            FindTarget = null,
            IsSkippedWithoutPlace = true,
        },
        [QuestObjectiveType.Kill] = new()
        {
            Text = static task => ST.Text("kill", EnemyManager.GetEnemyName(task.targetEnemyType, task.targetAmount)),
            CountEvents = static (_, count) => ST.EnemyManager.OnEnemyDeath += enemy =>
            {
                if (!enemy.isSummon)
                    count(isMatch: task => task.targetEnemyType == enemy.type);
            },
            // The first bow reaches 10.5 units. Until then, the arrow stays next to the hero. Above the enemy, it looks as if he had arrived.
            FindTarget = static (_, task, hero) =>
                NearestEnemy(task.targetEnemyType, hero) is { } enemy ? new(enemy, ST.MasteryManager.GetMasteryLevel() < 3 ? 10 : 20, 12) : null,
            // The hero may have defeated the boss before the quest started.
            Prepare = static task => ST.WorldManager.OrNull()?.activeWorldSpawners.ForEach(spawner => spawner.BringBack(task.targetEnemyType)),
            // Quests are about enemies in the open world.
            CountsInModes = false,
        },
        [QuestObjectiveType.Locate] = new()
        {
            Text = static _ => ST.Text("locate"),
            // Counted by UpdateReachedPlaces.
            CountEvents = null,
            FindTarget = static (_, task, _) => new(task.targetPosition, 7, 5, isPlace: true),
        },
        [QuestObjectiveType.HaveCurrency] = new()
        {
            Text = static task =>
                ST.Text("collect_currency", task.targetAmount, ContentDatabase.GetCurrencyTypeName(task.targetCurrencyType, task.targetAmount)),
            CountEvents = static (_, count) => ST.CurrencyManager.OnCurrencyChange += (type, before, after) =>
            {
                if (after > before && !CurrencyManager.IsRiftGem(type))
                    count(after - before, task => task.targetCurrencyType == type);
            },
            FindTarget = null,
            GetCurrentAmount = static (task, isNew) =>
                // Count the relic as soon as it is found, because the hero may trade it to Eldrak long before the quest asks for it.
                task.targetCurrencyType == CurrencyType.BrokenRelic && Save.playerWorldData.brokenRelicPickedUp ? task.targetAmount
                : isNew ? ST.CurrencyManager.GetAmount(task.targetCurrencyType)
                : null,
        },
        [QuestObjectiveType.ReachLevel] = new()
        {
            Text = static _ => ST.Text("reach_level"),
            CountEvents = static (hub, count) => hub.playerLevelController.OnPlayerLevelUp += level => count(level),
            FindTarget = null,
            GetCurrentAmount = static (_, _) => PlayerLevel,
            CountsInRift = true,
        },
        [QuestObjectiveType.Special] = new()
        {
            Text = static _ => "",
            CountEvents = null,
            FindTarget = null,
        },
        [QuestObjectiveType.CompleteEternalRift] = new()
        {
            Text = static _ => ST.Text("complete_rift"),
            CountEvents = static (hub, count) => hub.eternalRiftController.OnEternalRiftComplete += isHeroic =>
            {
                if (!isHeroic)
                    count();
            },
            FindTarget = static (_, _, hero) => NearestRift(hero, isHeroic: false),
            CountsInRift = true,
        },
        [QuestObjectiveType.CompleteHeroicRift] = new()
        {
            Text = static _ => ST.Text("complete_heroic_rift"),
            CountEvents = static (hub, count) => hub.eternalRiftController.OnEternalRiftComplete += isHeroic =>
            {
                if (isHeroic)
                    count();
            },
            FindTarget = static (_, _, hero) => NearestRift(hero, isHeroic: true),
            CountsInRift = true,
        },
        [QuestObjectiveType.Interact] = new()
        {
            Text = static _ => ST.Text("interact"),
            CountEvents = static (_, count) => Save.playerWorldData.OnWorldObjectStateChange += (id, _) => count(isMatch: task => task.targetItemName == id),
            FindTarget = static (quest, task, hero) =>
                ST.GameplayManager.GetInteractableObjectByUniqueId(task.targetItemName) is { } thing ? new(thing.Transform.Position, 8, 6)
                : FindPuzzle(quest, task, hero),
        },
        [QuestObjectiveType.Forge] = new()
        {
            Text = static task => ST.Text("forge_items", ST.ContentManager.GetItemRankName(task.targetItemRank)),
            CountEvents = static (hub, count) => hub.OnItemForge += rank => count(isMatch: task => task.targetItemRank <= rank),
            FindTarget = null,
            CountsInRift = true,
        },
        [QuestObjectiveType.Upgrade] = new()
        {
            Text = static _ => ST.Text("upgrade_item"),
            CountEvents = static (hub, count) => hub.OnItemUpgrade += () => count(),
            FindTarget = null,
        },
        [QuestObjectiveType.Salvage] = new()
        {
            Text = static _ => ST.Text("salvage_item"),
            CountEvents = static (hub, count) => hub.OnItemSalvaged += () => count(),
            FindTarget = null,
        },
        [QuestObjectiveType.Refine] = new()
        {
            Text = static _ => ST.Text("refine_item"),
            CountEvents = static (hub, count) => hub.OnAnyItemRefine += () => count(),
            FindTarget = null,
            CountsInRift = true,
        },
        [QuestObjectiveType.CompleteLabyrinth] = new()
        {
            Text = static _ => ST.Text("complete_labyrinth"),
            CountEvents = static (hub, count) => hub.labyrinthController.OnLabyrinthCompleted += () => count(),
            FindTarget = static (_, _, hero) => Nearest(ST.GameplayManager.labyrinthController.activePortalsOnMap, hero) is { } gate ? new(gate, 8, 14) : null,
        },
        [QuestObjectiveType.BookMark] = new()
        {
            Text = static _ => ST.Text("mark_location"),
            CountEvents = static (hub, count) => hub.OnTeleportBookMark += () => count(),
            FindTarget = null,
        },
        [QuestObjectiveType.BookTeleport] = new()
        {
            Text = static _ => ST.Text("teleport_to_marked_location"),
            CountEvents = static (hub, count) => hub.OnTeleportBookTeleport += () => count(),
            FindTarget = null,
        },
        [QuestObjectiveType.PerformProfessionAction] = new()
        {
            Text = static task => ST.Text("perform_profession_action", ProfessionController.GetProfessionName(task.professionType)),
            CountEvents = static (hub, count) =>
                hub.professionController.OnProfessionSkillComplete += profession => count(isMatch: task => task.professionType == profession),
            FindTarget = null,
            Prepare = static task => ST.QuestManager.StartQuestOfTeacher(task.professionType),
        },
        [QuestObjectiveType.ReachRiftLevel] = new()
        {
            Text = static task => ST.Text("prestige_task_reachriftlevel", task.targetAmount),
            CountEvents = static (hub, count) => hub.eternalRiftController.OnEternalRiftComplete += _ => count(RiftLevel),
            FindTarget = static (_, _, hero) => NearestRift(hero, isHeroic: false),
            GetCurrentAmount = static (_, _) => RiftLevel,
            CountsInRift = true,
        },
        [QuestObjectiveType.EquipWeaponOfRank] = new()
        {
            Text = static task =>
                ST.Text("prestige_task_equipweaponofrarity", $"<color=green>{ST.ContentManager.GetItemRankName(task.targetItemRank)}</color>"),
            CountEvents = static (hub, count) =>
            {
                hub.OnItemForge += _ => count(isMatch: HasWeaponOfRank);
                hub.player.inventory.OnItemEquipped += (slot, _) =>
                {
                    if (slot == EquipmentSlot.Weapon)
                        count(isMatch: HasWeaponOfRank);
                };
            },
            FindTarget = null,
            GetCurrentAmount = static (task, _) => HasWeaponOfRank(task) ? task.targetAmount : 0,
            CountsInRift = true,
        },
        [QuestObjectiveType.ReachTowerLevel] = new()
        {
            Text = static task => CultureInfo.CurrentCulture.TextInfo.ToTitleCase(ST.Text("prestige_task_reachtowerlevel", task.targetAmount)),
            CountEvents = static (hub, count) => hub.bossTowerController.OnBossTowerComplete += () => count(TowerLevel),
            FindTarget = FindAuthoredPlace,
            IsSkippedWithoutPlace = true,
            GetCurrentAmount = static (_, _) => TowerLevel,
            CountsInRift = true,
        },
        [QuestObjectiveType.ReachProvingGroundsWave] = new()
        {
            Text = static task => ST.Text("reach_wave_proving_grounds", task.targetAmount),
            CountEvents = static (hub, count) => hub.provingGroundsController.OnProvingGroundsComplete += () => count(Wave),
            FindTarget = FindAuthoredPlace,
            IsSkippedWithoutPlace = true,
            GetCurrentAmount = static (_, _) => Wave,
            CountsInRift = true,
        },
        [QuestObjectiveType.UpgradePathOfAscension] = new()
        {
            Text = static _ => ST.Text("upgrade_path_of_ascension"),
            CountEvents = static (hub, count) => hub.OnPathOfAscensionUpgrade += () => count(),
            FindTarget = null,
        },
        [QuestObjectiveType.ActivateAltar] = new()
        {
            Text = static task => ST.Text("activate_altar", task.targetAmount),
            CountEvents = static (hub, count) => hub.OnAltarActivatedEvent += () => count(),
            FindTarget = static (_, _, hero) => Nearest(ST.GameplayManager.activeAltarsOnMap, hero) is { } altar ? new(altar, 8, 12) : null,
        },
    };

    private static int RiftLevel => Save.playerProgressData.eternalRiftData.highestCompletedLevel;

    private static int TowerLevel => Save.playerProgressData.bossTowerData.highestCompletedLevel + 1;

    private static int Wave => Save.playerProgressData.provingGroundsData.lastCheckPoint;

    private static bool HasWeaponOfRank(QuestObjective task) =>
        ST.GameplayManager.player.inventory.GetActiveEquipment().GetValueOrDefault(EquipmentSlot.Weapon)?.itemGrade.Value >= task.targetItemRank;

    private static ArrowTarget? FindAuthoredPlace(Quest quest, QuestObjective task, Vector3 hero) =>
        task.targetPosition == Vector3.Zero ? null : new(task.targetPosition, 8, 6);

    /// <summary>Returns the nearest portal to a normal or heroic run, or to the other kind of run if there is none.</summary>
    private static ArrowTarget? NearestRift(Vector3 hero, bool isHeroic)
    {
        var portals = ST.GameplayManager.eternalRiftController.activePortalsOnMap;
        return (Nearest(portals, hero, portal => portal.openUiWithHeroicMode == isHeroic) ?? Nearest(portals, hero)) is { } position
            ? new(position, 8, 12) : null;
    }

    /// <summary>
    /// Returns where to look for a hidden puzzle object: at the last place that an earlier objective of the quest has named. Returns null if there is none, or
    /// once the hero is near it.
    /// </summary>
    private static ArrowTarget? FindPuzzle(Quest quest, QuestObjective task, Vector3 hero)
    {
        const float arrivalDistance = 40;
        var lastPlace = quest.objectives.TakeWhile(other => other != task).LastOrDefault(static other => other.type == QuestObjectiveType.Locate);
        return lastPlace is not null && Vector3.Distance(hero, lastPlace.targetPosition) > arrivalDistance
            ? new(lastPlace.targetPosition, 7, 5, isPlace: true)
            : null;
    }

    /// <summary>Starts the first quest of the NPC who teaches a profession, unless the hero has learned it. The NPC may live in another world.</summary>
    private void StartQuestOfTeacher(ProfessionType profession)
    {
        int id = ProfessionController.GetTeachQuestIdFor(profession);
        if (!ProfessionController.PlayerKnowHowTo(profession)
            && (availableQuestsForTaking.FirstOrDefault(offer => offer.id == id) ?? GetQuestById(id)) is { } quest)
            StartQuest(quest);
    }
}
