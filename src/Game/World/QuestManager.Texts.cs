using System.Globalization;

namespace Game;

public partial class QuestManager
{
    public static string GetQuestName(int questId) => ST.GetLocalizedString(LocalizationTable.Quest, $"Quest_{questId}_Name");

    public static string GetQuestDescription(int questId) => ST.GetLocalizedString(LocalizationTable.Quest, $"Quest_{questId}_Desc");

    /// <summary>What is to be done, and how much of it is: "Kill Wolves: 3/10".</summary>
    public static string GetObjectiveText(QuestObjective objective) =>
        $"{Task(objective)}: {objective.activeAmount}/{objective.targetAmount}";

    private static string Task(QuestObjective objective)
    {
        var content = RootManager.gameContent;
        int amount = objective.targetAmount;
        return objective.type switch
        {
            QuestObjectiveType.CollectItem => Text("collect", objective.targetItemName),
            QuestObjectiveType.Kill => Text("kill", EnemyManager.GetEnemyName(objective.targetEnemyType, amount)),
            QuestObjectiveType.Locate => Text("locate"),
            QuestObjectiveType.HaveCurrency => Text("collect_currency", amount, ContentDatabase.GetCurrencyTypeName(objective.targetCurrencyType, amount)),
            QuestObjectiveType.ReachLevel => Text("reach_level"),
            QuestObjectiveType.Special => "",
            QuestObjectiveType.CompleteEternalRift => Text("complete_rift"),
            QuestObjectiveType.CompleteHeroicRift => Text("complete_heroic_rift"),
            QuestObjectiveType.Interact => Text("interact"),
            QuestObjectiveType.Forge => Text("forge_items", content.GetItemRankName(objective.targetItemRank)),
            QuestObjectiveType.Upgrade => Text("upgrade_item"),
            QuestObjectiveType.Salvage => Text("salvage_item"),
            QuestObjectiveType.Refine => Text("refine_item"),
            QuestObjectiveType.CompleteLabyrinth => Text("complete_labyrinth"),
            QuestObjectiveType.BookMark => Text("mark_location"),
            QuestObjectiveType.BookTeleport => Text("teleport_to_marked_location"),
            QuestObjectiveType.PerformProfessionAction => Text("perform_profession_action", ProfessionController.GetProfessionName(objective.professionType)),
            QuestObjectiveType.ReachRiftLevel => Text("prestige_task_reachriftlevel", amount),
            QuestObjectiveType.EquipWeaponOfRank =>
                Text("prestige_task_equipweaponofrarity", $"<color=green>{content.GetItemRankName(objective.targetItemRank)}</color>"),
            QuestObjectiveType.ReachTowerLevel => CultureInfo.CurrentCulture.TextInfo.ToTitleCase(Text("prestige_task_reachtowerlevel", amount)),
            QuestObjectiveType.ReachProvingGroundsWave => Text("reach_wave_proving_grounds", amount),
            QuestObjectiveType.UpgradePathOfAscension => Text("upgrade_path_of_ascension"),
            QuestObjectiveType.ActivateAltar => Text("activate_altar", amount),
            _ => "",
        };
    }

    private static string Text(string key, params object?[] arguments) => ST.GetLocalizedString(LocalizationTable.Generic, key, arguments!);
}
