namespace Game;

/// <summary>Canvases, pop-ups, notices and the opening of screens.</summary>
public partial class UIManager : Component
{
    protected override void Created() => RootManager.uiManager = this;

    /// <summary>The picture of what a new player level brings.</summary>
    public Sprite? levelUpSprite;

    [NotBuilt]
    public void ShowLevelUp(bool isMastery, string mainLine1Text, string mainLine2Text, List<LevelUpResult> results) => NotBuilt.Report();

    /// <summary>Adds a line to the notification feed.</summary>
    [NotBuilt]
    public void AddNotification(string message, NotificationType notificationType) => NotBuilt.Report();
}
