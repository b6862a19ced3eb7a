using System.Collections;

namespace Game;

/// <summary>Bars a way until a quest is done or a level reached. Its trigger carries the tag "ConditionalBlocker", so that the hero says why.</summary>
public partial class ConditionalPathBlocker : Component
{
    public ConditionalPathBlockerType type;

    /// <summary>The level, or the quest's id.</summary>
    public int targetValue;

    /// <summary>Says the condition.</summary>
    public WorldLabel? conditionText;

    protected override void Started()
    {
        ShowText();
        StringTables.LanguageChanged += ShowText;
        Run(Begin());
    }

    private IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        CheckCondition();
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp += OnLevelUp;
    }

    protected override void Destroyed()
    {
        StringTables.LanguageChanged -= ShowText;
        if (ST.QuestManager.Alive())
            ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        if (ST.GameplayManager.OrNull()?.playerLevelController.OrNull() is { } levels)
            levels.OnPlayerLevelUp -= OnLevelUp;
    }

    private void OnQuestComplete(Quest quest) => CheckCondition();

    private void OnLevelUp(int level) => CheckCondition();

    private void ShowText()
    {
        if (conditionText.Alive())
            conditionText.Text = GetNotificationText();
    }

    /// <summary>What is still to be done.</summary>
    public string GetNotificationText() => type == ConditionalPathBlockerType.Quest
        ? ST.Text("complete_quest_x_to_continue", QuestManager.GetQuestName(targetValue))
        : ST.Text("reach_level_x_to_continue", targetValue);

    /// <summary>Clears the way once the condition holds.</summary>
    public void CheckCondition()
    {
        bool isMet = type == ConditionalPathBlockerType.Quest
            ? ST.QuestManager.IsQuestCompleted(targetValue)
            : ST.GameplayManager.playerLevelController.playerLevel >= targetValue;
        if (isMet)
            Object.Destroy();
    }
}
