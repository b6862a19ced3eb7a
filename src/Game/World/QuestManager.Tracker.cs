namespace Game;

// The tracker on the screen and the arrows in the world.
public partial class QuestManager
{
    [NotBuilt]
    public void AddQuestToPanel(Quest quest) => NotBuilt.Report();

    [NotBuilt]
    public QuestPanelDisplay? GetPanelQuestDisplay(Quest quest)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public void UpdatePanelQuestDisplayFor(Quest quest) => NotBuilt.Report();

    [NotBuilt]
    public void TrackQuestToggle(QuestPanelDisplay display, bool enable) => NotBuilt.Report();

    /// <summary>Shows the tracker where it belongs; every frame.</summary>
    [NotBuilt]
    public void HandlePanel() => NotBuilt.Report();

    /// <summary>The quest's arrow, if one is shown.</summary>
    [NotBuilt]
    public Transform? GetPointerArrowForQuestId(int questId)
    {
        NotBuilt.Report();
        return null;
    }
}
