namespace Game;

/// <summary>Bars a way until a quest is done or a level reached. Its trigger carries the tag "ConditionalBlocker", so that the hero says why.</summary>
public partial class ConditionalPathBlocker : OpensWithProgress
{
    /// <summary>Those of the present world, and its shut gates that levers open.</summary>
    internal static readonly List<Transform> shut = [];

    /// <summary>Says the condition.</summary>
    public WorldLabel? conditionText;

    protected override void Activated() => shut.Add(Transform);

    protected override void Deactivated() => shut.Remove(Transform);

    protected override void Started()
    {
        ShowText();
        StringTables.LanguageChanged += ShowText;
        base.Started();
    }

    protected override void Destroyed()
    {
        StringTables.LanguageChanged -= ShowText;
        base.Destroyed();
    }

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
    public override void CheckCondition()
    {
        if (IsReached)
            Object.Destroy();
    }
}
