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
        return StringTables.Has("Quest", ownText)
            ? ST.GetLocalizedString(LocalizationTable.Quest, ownText)
            : objectiveDefinitions[objective.type].Text(objective);
    }
}
