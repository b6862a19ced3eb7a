namespace Game;

/// <summary>Bars a way until a quest is done or a level reached.</summary>
[NotBuilt]
public partial class ConditionalPathBlocker : Component
{
    /// <summary>What is still to be done.</summary>
    [NotBuilt]
    public string GetNotificationText()
    {
        NotBuilt.Report();
        return "";
    }
}
