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

    /// <summary>With the quest's id.</summary>
    public event Action<int>? OnQuestStart;

    public event Action<int>? OnQuestComplete;

    /// <summary>The hero stands in the world.</summary>
    [NotBuilt]
    public new void Started() => NotBuilt.Report();

    [NotBuilt]
    public void OnOpenWorldSceneLoaded() => NotBuilt.Report();

    /// <summary>People of the world stay out of the game modes.</summary>
    [NotBuilt]
    public void HideQuestNpcs() => NotBuilt.Report();

    [NotBuilt]
    public void UnHideQuestNpcs() => NotBuilt.Report();
}
