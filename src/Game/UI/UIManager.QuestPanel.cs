namespace Game;

// The quest tracker.
public partial class UIManager
{
    /// <summary>Template of an entry.</summary>
    public QuestPanelDisplay? questDisplay;
    public RectTransform questPanel = null!;
    public CanvasGroup? questPanelCg;
    public VerticalGroup questPanelLayout = null!;
    public Button questPanelToggle = null!;
    public Label questPanelTitle = null!;
    public Image questPanelToggleArrow = null!;

    [NotBuilt]
    public void HandleQuestPanel() => NotBuilt.Report();

    /// <summary>Opens or folds the tracker and remembers it.</summary>
    [NotBuilt]
    public void ShowQuestPanel(bool show, bool instant = false) => NotBuilt.Report();

    /// <summary>0 while it is not shown.</summary>
    public float GetQuestPanelHeight() => questPanel.Object.ActiveInHierarchy ? questPanel.Height : 0;
}
