namespace Game;

/// <summary>Announces a seasonal event. Its button opens the event's window.</summary>
public class SeasonalEventPopUp : SeasonalEventWindow
{
    public SeasonalEventType eventType;
    public Label title = null!;
    public Label endsIn = null!;
    public Label description = null!;
    public Transform featuredRewardsGroup = null!;
    public Button goButton = null!;
    public Button closeButtonBG = null!;
    public Toggle dontRemindTodayToggle = null!;

    private SeasonalEventDefinition definition = null!;

    protected override double Settle => 0.75;

    protected override void Closing()
    {
        base.Closing();
        if (!dontRemindTodayToggle.IsOn)
            return;
        Preferences.SetString(SeasonalEventsController.GetPopupBlockedKey(eventType), SeasonalEventsController.Today);
        Preferences.Flush();
    }

    protected override void Created()
    {
        definition = Events.GetEventDefinition(eventType) ?? new();
        title.Text = definition.GetName();
        description.Text = definition.GetDescription();
        featuredRewardsGroup.DestroyAllChildren();
        foreach (var reward in definition.eventPopUpFeaturedRewards.Values)
        {
            var slot = ItemContainer.AddTo(featuredRewardsGroup);
            slot.SetData(reward, setOpenOverlay: true, hideQuantityText: true);
        }
        goButton.Click.Add(OpenEvent);
        closeButtonBG.Click.Add(Close);
        dontRemindTodayToggle.IsOn = false;
        this.CallAfter(() => Events.PlayEventSfx(EventSfxType.PopUp, eventType), 0.25f);
        Frame();
    }

    protected override void Frame() => endsIn.Text = definition.GetEndsIn();

    private void OpenEvent()
    {
        ST.UIManager.OpenSeasonalEventPanel(eventType);
        Close();
    }
}
