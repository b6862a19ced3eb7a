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

    public event Action<Quest>? OnQuestStart;

    /// <summary>Tracking of a quest was switched on.</summary>
    public event Action<Quest>? OnQuestTrackToggle;

    public event Action<Quest>? OnQuestComplete;

    /// <summary>Set by tutorials to hide the arrows.</summary>
    [NotAuthored] public bool arrowTrackTempDisabled;

    /// <summary>The player's own record of a quest that he has taken.</summary>
    public Quest? GetActiveQuestById(int id) => RootManager.saveManager.playerProgressData.questSaveData.activeQuests.Find(q => q.id == id);

    /// <summary>The person who holds the quest, if he stands in the world.</summary>
    [NotBuilt]
    public QVNpc? GetExistingQuestNpc(int questId)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>The quest's arrow, if one is shown.</summary>
    [NotBuilt]
    public Transform? GetPointerArrowForQuestId(int questId)
    {
        NotBuilt.Report();
        return null;
    }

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
