namespace Game;

/// <summary>Quests: offered, active, completed.</summary>
public partial class QuestManager : Component
{
    protected override void Created() => RootManager.questManager = this;

    /// <summary>Whether the game still has a quest; saves can name former ones.</summary>
    [NotBuilt]
    public bool QuestExists(int qID)
    {
        NotBuilt.Report();
        return true;
    }

    public bool IsQuestCompleted(int id) => RootManager.saveManager.playerProgressData.questSaveData.completedQuestIds.Contains(id);

    /// <summary>Shows the tracker where it belongs; every frame.</summary>
    [NotBuilt]
    public void HandlePanel() => NotBuilt.Report();
}
