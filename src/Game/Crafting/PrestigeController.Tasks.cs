using static Game.PrestigeController.PrestigeTaskType;

namespace Game;

// The tasks: their progress, texts and destinations.
public partial class PrestigeController
{
    public enum PrestigeTaskType
    {
        ReachLevel, KillMonsters, OpenWorldChests, KillWorldBoss, ReachHeroPower, UpgradeItems, ForgeAndEquipItems, EquipWeaponOfRarity, ReachRiftLevel,
        ReachHeroicRiftLevel, ReachLabyrinthLevel, ReachTowerLevel, CompleteRiftLevels, CompleteHeroicRiftLevels, CompleteLabyrinthLevels, RefineAndEquipItems,
        AugmentAndEquipItems, ReachAnyProfessionRank, ReachAllProfessionRank, ReachBuildingLevel,
    }

    /// <summary>Returns the progress of a task. Includes what the player did before reaching the tier.</summary>
    public int GetTaskProgress(PrestigeSettings.PrestigeTask task)
    {
        var progress = ST.SaveManager.playerProgressData;
        var settings = PrestigeImmutableSettings;
        int target = task.target;
        return task.type switch
        {
            ReachLevel => ST.GameplayManager.playerLevelController.playerLevel,
            KillMonsters => progress.GetStatistics(Statistics.EnemiesKilled),
            OpenWorldChests => progress.GetStatistics(Statistics.WorldTreasuresOpened),
            KillWorldBoss => progress.GetWorldBossKillCount((EnemyType)target) >= 1 ? target : 0,
            ReachHeroPower => ST.SaveManager.playerAccountData.maxHeroPower,
            UpgradeItems => progress.GetStatistics(Statistics.UpgradeItem),
            ForgeAndEquipItems => CountEquipped(settings.requiredForgeAndEquipItemCount, item => (int)item.itemGrade.Value >= target),
            EquipWeaponOfRarity => Equipment.GetValueOrDefault(EquipmentSlot.Weapon) is { } weapon && (int)weapon.itemGrade.Value >= target ? target : 0,
            ReachRiftLevel => progress.eternalRiftData.highestCompletedLevel,
            ReachHeroicRiftLevel => progress.eternalRiftData.highestCompletedLevel_Heroic,
            ReachLabyrinthLevel => progress.labyrinthData.completedLevels.Keys.DefaultIfEmpty().Max(),
            ReachTowerLevel => progress.bossTowerData.highestCompletedLevel + 1,
            CompleteRiftLevels => progress.GetStatistics(Statistics.RiftsCompleted) + progress.GetStatistics(Statistics.RiftsSweep)
                + progress.GetStatistics(Statistics.HeroicRiftsCompleted),
            CompleteHeroicRiftLevels => progress.GetStatistics(Statistics.HeroicRiftsCompleted),
            CompleteLabyrinthLevels => progress.GetStatistics(Statistics.LabyrinthCompleted),
            RefineAndEquipItems => CountEquipped(settings.requiredRefineAndEquipItemCount, item => (int)item.itemRefinementQuality.Value >= target),
            AugmentAndEquipItems => CountEquipped(settings.requiredAugmentAndEquipItemCount, item => AugmentQuality(item) >= target),
            ReachAnyProfessionRank => Professions.IsAnyProfessionReachedRank((ProfessionRank)target) ? target : 0,
            ReachAllProfessionRank => Professions.IsAllProfessionsReachedRank((ProfessionRank)target)
                ? target
                : Professions.GetHowManyProfessionsReachedRank((ProfessionRank)target),
            ReachBuildingLevel => ST.GameplayManager.buildingsController.GetHighestBuildingLevel(),
            var type => throw Unknown(type),
        };

        int CountEquipped(int required, Func<QVInventory.QVItemData, bool> counts)
        {
            int count = Equipment.Values.Count(item => item is not null && counts(item));
            return count < required ? count : target;
        }
    }

    /// <summary>Returns the goal of a task as shown next to its progress.</summary>
    public int GetTargetVisualValue(PrestigeSettings.PrestigeTask task) => task.type switch
    {
        KillWorldBoss or EquipWeaponOfRarity or ReachAnyProfessionRank => 1,
        ForgeAndEquipItems => PrestigeImmutableSettings.requiredForgeAndEquipItemCount,
        RefineAndEquipItems => PrestigeImmutableSettings.requiredRefineAndEquipItemCount,
        AugmentAndEquipItems => PrestigeImmutableSettings.requiredAugmentAndEquipItemCount,
        ReachAllProfessionRank => Professions.GetProfessionCount(),
        _ when Enum.IsDefined(task.type) => task.target,
        _ => throw Unknown(task.type),
    };

    public string GetTaskText(PrestigeTaskType type, int target)
    {
        var content = ST.ContentManager;
        var settings = PrestigeImmutableSettings;
        string key = type switch
        {
            KillMonsters => "mission_DefeatEnemies_desc",
            UpgradeItems => "mission_UpgradeItem_desc",
            CompleteRiftLevels => "mission_CompleteRift_desc",
            CompleteHeroicRiftLevels => "mission_CompleteHeroicRift_desc",
            CompleteLabyrinthLevels => "mission_CompleteLabyrinth_desc",
            _ when Enum.IsDefined(type) => "prestige_task_" + type.ToString().ToLowerInvariant(),
            _ => throw Unknown(type),
        };
        return type switch
        {
            KillWorldBoss => ST.Text(key, Green(EnemyManager.GetEnemyName((EnemyType)target, 1))),
            ForgeAndEquipItems => ST.Text(key, settings.requiredForgeAndEquipItemCount, Green(content.GetItemRankName((ItemRank)target))),
            EquipWeaponOfRarity => ST.Text(key, Green(content.GetItemRankName((ItemRank)target))),
            RefineAndEquipItems => ST.Text(key, settings.requiredRefineAndEquipItemCount, Green(content.GetRefinementName((ItemRefinementQuality)target))),
            AugmentAndEquipItems => ST.Text(key, settings.requiredAugmentAndEquipItemCount, Green(ST.Text("rp_abbr", target))),
            ReachAnyProfessionRank or ReachAllProfessionRank => ST.Text(key, Green(ProfessionController.GetProfessionRankName((ProfessionRank)target))),
            _ => ST.Text(key, target),
        };
    }

    /// <summary>Opens the page or window in which the player can do a task. Some windows open only in the open world.</summary>
    public void GoToTask(PrestigeTaskType type)
    {
        if (!ST.GameplayManager.IsInGame())
            return;
        var ui = ST.UIManager;
        switch (type)
        {
            case UpgradeItems or EquipWeaponOfRarity: ui.RedirectToHeroTab(); break;
            case ForgeAndEquipItems: ui.RedirectToHeroTabForging(); break;
            case RefineAndEquipItems: ui.RedirectToHeroTabRefining(); break;
            case ReachRiftLevel or CompleteRiftLevels: Open(() => ui.OpenEternalRiftPanel(heroic: false)); break;
            case ReachHeroicRiftLevel or CompleteHeroicRiftLevels: Open(() => ui.OpenEternalRiftPanel(heroic: true)); break;
            case ReachLabyrinthLevel or CompleteLabyrinthLevels: Open(ui.OpenLabyrinthPanel); break;
            case ReachTowerLevel or AugmentAndEquipItems: Open(ui.OpenTheTowerPanel); break;
            case ReachAnyProfessionRank or ReachAllProfessionRank: Open(ui.OpenProfessionsPanel); break;
            case OpenWorldChests or KillWorldBoss: Open(() => ST.MapManager.ShowWorldMap(true)); break;
            case var _ when Enum.IsDefined(type): ui.RedirectToWorldTab(skipAnimation: false); break;
            default: throw Unknown(type);
        }

        void Open(Action panel)
        {
            if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
                return;
            ui.RedirectToWorldTab(skipAnimation: true);
            this.CallAfter(panel, 0.1f);
        }
    }

    private static OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> Equipment => ST.GameplayManager.player.inventory.activeEquipment;

    private static ProfessionController Professions => ST.GameplayManager.professionController;

    /// <summary>Returns the rank power of an item as a percentage.</summary>
    private static double AugmentQuality(QVInventory.QVItemData item) => Math.Round((item.rankRoll - 0.5) / 1.5 * 100, 2);

    private static string Green(string text) => $"<color=green>{text}</color>";

    private static ArgumentOutOfRangeException Unknown(PrestigeTaskType type) => new(nameof(type), type, null);
}
