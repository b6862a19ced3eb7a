using System.Globalization;

namespace Game;

public partial class QuestManager
{
    public static string GetQuestName(int questId) => ST.GetLocalizedString(LocalizationTable.Quest, $"Quest_{questId}_Name");

    public static string GetQuestDescription(int questId) => ST.GetLocalizedString(LocalizationTable.Quest, $"Quest_{questId}_Desc");

    /// <summary>Returns the text for an object that the story hasn't unlocked yet.</summary>
    public static string GetOpensWithText(int questId) => ST.Text("continue_the_story_to_unlock", GetQuestName(questId));

    /// <summary>Returns an objective with its progress, such as "Kill Wolves: 3/10". The numbers always stay on the same line as the last word.</summary>
    public static string GetObjectiveText(QuestObjective objective) =>
        $"{Task(objective)}:\u00A0{objective.activeAmount}/{objective.targetAmount}";

    private static string Task(QuestObjective objective)
    {
        // Some objectives have their own text, such as "Turn the lamp".
        string ownText = $"Task_{objective.targetItemName}";
        if (StringTables.Has("Quest", ownText))
            return ST.GetLocalizedString(LocalizationTable.Quest, ownText);
        var content = ST.ContentManager;
        int amount = objective.targetAmount;
        return objective.type switch
        {
            QuestObjectiveType.CollectItem => ST.Text("collect", objective.targetItemName),
            QuestObjectiveType.Kill => ST.Text("kill", EnemyManager.GetEnemyName(objective.targetEnemyType, amount)),
            QuestObjectiveType.Locate => ST.Text("locate"),
            QuestObjectiveType.HaveCurrency => ST.Text("collect_currency", amount, ContentDatabase.GetCurrencyTypeName(objective.targetCurrencyType, amount)),
            QuestObjectiveType.ReachLevel => ST.Text("reach_level"),
            QuestObjectiveType.Special => "",
            QuestObjectiveType.CompleteEternalRift => ST.Text("complete_rift"),
            QuestObjectiveType.CompleteHeroicRift => ST.Text("complete_heroic_rift"),
            QuestObjectiveType.Interact => ST.Text("interact"),
            QuestObjectiveType.Forge => ST.Text("forge_items", content.GetItemRankName(objective.targetItemRank)),
            QuestObjectiveType.Upgrade => ST.Text("upgrade_item"),
            QuestObjectiveType.Salvage => ST.Text("salvage_item"),
            QuestObjectiveType.Refine => ST.Text("refine_item"),
            QuestObjectiveType.CompleteLabyrinth => ST.Text("complete_labyrinth"),
            QuestObjectiveType.BookMark => ST.Text("mark_location"),
            QuestObjectiveType.BookTeleport => ST.Text("teleport_to_marked_location"),
            QuestObjectiveType.PerformProfessionAction => ST.Text(
                "perform_profession_action", ProfessionController.GetProfessionName(objective.professionType)),
            QuestObjectiveType.ReachRiftLevel => ST.Text("prestige_task_reachriftlevel", amount),
            QuestObjectiveType.EquipWeaponOfRank =>
                ST.Text("prestige_task_equipweaponofrarity", $"<color=green>{content.GetItemRankName(objective.targetItemRank)}</color>"),
            QuestObjectiveType.ReachTowerLevel => CultureInfo.CurrentCulture.TextInfo.ToTitleCase(ST.Text("prestige_task_reachtowerlevel", amount)),
            QuestObjectiveType.ReachProvingGroundsWave => ST.Text("reach_wave_proving_grounds", amount),
            QuestObjectiveType.UpgradePathOfAscension => ST.Text("upgrade_path_of_ascension"),
            QuestObjectiveType.ActivateAltar => ST.Text("activate_altar", amount),
            _ => "",
        };
    }
}
