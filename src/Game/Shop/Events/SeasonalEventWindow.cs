namespace Game;

/// <summary>Base class of the windows of seasonal events.</summary>
public abstract class SeasonalEventWindow : PlainWindow
{
    public CanvasGroup canvasGroup = null!;

    protected static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    protected override CanvasGroup Content => canvasGroup;

    protected override (float Seconds, float Size) Exit => (0.2f, 1.05f);

    protected override string CloseSound => "ButtonNegative";

    protected override void Closing() => ST.UIManager.OnSeasonalPopupClosed.Raise();
}
