namespace Game;

/// <summary>Main menu button that opens the window of an active event.</summary>
public class SeasonalEventButton : Component
{
    public Label title = null!;
    public Button button = null!;
    public Image image = null!;
    public SceneObject redBadge = null!;

    [NotAuthored] public SeasonalEventType eventType;
    [NotAuthored] public bool isSetup;

    private static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    public void SetUp(SeasonalEventType type)
    {
        if (isSetup || Events.GetEventDefinition(type) is not { } definition)
            return;
        isSetup = true;
        eventType = type;
        title.Text = definition.GetName();
        ST.UIManager.SetSpriteAsync(image, definition.mainMenuButtonIconSpriteKey);
        button.Click.Clear();
        button.Click.Add(() => ST.UIManager.OpenSeasonalEventPanel(type));
        UpdateRedBadge();
    }

    public void UpdateRedBadge()
    {
        if (!isSetup)
            return;
        redBadge.Active = Events.IsEventActive(eventType)
            && (Events.AnyAttemptAvailable(eventType) || Events.AnyBigPrizeToSpend(eventType) || Events.AnyTaskRewardAvailable(eventType)
                || Events.AnyThresholdRewardAvailable(eventType) || Events.AnyFreeAdPackAvailable(eventType));
    }

    protected override void Activated()
    {
        UpdateTitle();
        StringTables.LanguageChanged.While(this, UpdateTitle);
    }

    private void UpdateTitle()
    {
        if (isSetup && Events.IsEventActive(eventType))
            title.Text = Events.GetEventDefinition(eventType)!.GetName();
    }
}
