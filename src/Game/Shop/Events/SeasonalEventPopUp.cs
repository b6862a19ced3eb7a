namespace Game;

/// <summary>Announces an event, and leads to it.</summary>
public partial class SeasonalEventPopUp : Component
{
    public SeasonalEventType eventType;
    public Label title = null!;
    public Label endsIn = null!;
    public Label description = null!;
    public CanvasGroup canvasGroup = null!;
    public Transform featuredRewardsGroup = null!;
    public Button goButton = null!;
    public Button closeButton = null!;
    public Button closeButtonBG = null!;
    public Toggle dontRemindTodayToggle = null!;

    private SeasonalEventDefinition definition = null!;
    private bool isClosing;

    private static SeasonalEventsController Events => ST.GameplayManager.seasonalEventsController;

    protected override void Created()
    {
        ST.UIManager.coveredByWindow.While(this);
        definition = Events.GetEventDefinition(eventType) ?? new();
        title.Text = definition.GetName();
        description.Text = definition.GetDescription();
        featuredRewardsGroup.DestroyAllChildren();
        foreach (var reward in definition.eventPopUpFeaturedRewards.Values)
        {
            var slot = ShopTab.AddSlot(featuredRewardsGroup);
            slot.SetData(reward, true, true);
            slot.HideBadges();
        }
        goButton.Click.Add(Go);
        closeButton.Click.Add(Close);
        closeButtonBG.Click.Add(Close);
        canvasGroup.Interactable = false;
        dontRemindTodayToggle.IsOn = false;
        this.CallAfter(() => Events.PlayEventSfx(EventSfxType.PopUp, eventType), 0.25f);
        this.CallAfter(() => canvasGroup.Interactable = !isClosing, 0.75f);
        Frame();
    }

    protected override void Frame() => endsIn.Text = definition.GetEndsIn();

    private void Go()
    {
        ST.UIManager.OpenSeasonalEventPanel(eventType);
        ST.AudioManager.PlaySound("ButtonPositive");
        Close();
    }

    public void Close()
    {
        if (isClosing)
            return;
        isClosing = true;
        canvasGroup.Interactable = false;
        ST.AudioManager.PlaySound("ButtonNegative");
        Transform.TweenScale(1.05f, 0.2);
        canvasGroup.TweenAlpha(0, 0.2);
        Object.Destroy(0.21);
        ST.UIManager.OnSeasonalPopupClosed?.Invoke();
        if (!dontRemindTodayToggle.IsOn)
            return;
        Preferences.SetString(SeasonalEventsController.GetPopupBlockedKey(eventType), SeasonalEventsController.Today);
        Preferences.Flush();
    }
}
