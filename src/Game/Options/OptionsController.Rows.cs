namespace Game;

// Options that are on or off, and the kinds of notifications.
public partial class OptionsController
{
    private static readonly Color iconOn = Color.White;
    private static readonly Color iconOff = new(0.05f, 0.15f, 0.25f);

    public CustomSettingsOptionReferences showStatCapWarnings = null!;
    public CustomSettingsOptionReferences attackRange = null!;
    public CustomSettingsOptionReferences cameraShake = null!;
    public CustomSettingsOptionReferences resourceNames = null!;
    public CustomSettingsOptionReferences floatingDamageText = null!;
    public CustomSettingsOptionReferences combatDetails = null!;
    public CustomSettingsOptionReferences gemSpentConfirmation = null!;
    public CustomSettingsOptionReferences fullScreen = null!;
    public CustomSettingsOptionReferences batterySaveMode = null!;
    public CustomSettingsOptionReferences monsterNames = null!;
    public CustomSettingsOptionReferences screenFlash = null!;
    public CustomSettingsOptionReferences showNotificationFeedMessages = null!;
    public CustomSettingsOptionReferences showItemDetailsOnIcons = null!;
    public CustomSettingsOptionReferences showHelmet = null!;
    public CustomSettingsOptionReferences showPlayerHpBar = null!;
    public CustomSettingsOptionReferences showPlayerHpBarBelow = null!;
    public CustomSettingsOptionReferences notificationFeedMessagesPosition = null!;
    public CustomSettingsOptionReferences askConfirmationBeforeAugmentation = null!;
    public CustomSettingsOptionReferences askConfirmationBeforeRefine = null!;
    public CustomSettingsOptionReferences quickSwapButtonPosition = null!;
    public CustomSettingsOptionReferences auraTrackers = null!;
    public CustomSettingsOptionReferences hideBuffTrackers = null!;
    public CustomSettingsOptionReferences hideCooldownTrackers = null!;
    public CustomSettingsOptionReferences relicVfx = null!;
    public CustomSettingsOptionReferences isFloatingJoystick = null!;

    public OrderedDictionary<NotificationType, Toggle> notificationToggles = [];

    /// <summary>Contains the toggles for the kinds of notifications.</summary>
    public RectTransform toggleGroup = null!;

    private void SetUpRows()
    {
        Row(showStatCapWarnings, static () => Options.showStatCapWarnings, static v => Options.showStatCapWarnings = v);
        Row(attackRange, static () => Options.attackRangeCircleOn, static v => Options.attackRangeCircleOn = v);
        Row(cameraShake, static () => Options.cameraShakeOn, static v => Options.cameraShakeOn = v);
        Row(resourceNames, static () => Options.resourceNamesOn, static v => Options.resourceNamesOn = v);
        Row(floatingDamageText, static () => Options.floatingDamageTextOn, static v => Options.floatingDamageTextOn = v);
        Row(
            combatDetails, static () => Options.combatDetailsOn, static v => Options.combatDetailsOn = v,
            // The delay must not end with this window, which the player may close immediately.
            static () => UI.CallAfter(ShowCombatDetails, 0.5f, isTimeScaleDependent: false));
        Row(askConfirmationBeforeAugmentation, static () => Options.confirmationOnAugmentation, static v => Options.confirmationOnAugmentation = v);
        Row(askConfirmationBeforeRefine, static () => Options.confirmationOnRefinement, static v => Options.confirmationOnRefinement = v);
        Row(gemSpentConfirmation, static () => Options.confirmationOnGemSpend, static v => Options.confirmationOnGemSpend = v);
        Row(fullScreen, static () => WindowSettings.FullScreen, static v => WindowSettings.FullScreen = v);
        Row(batterySaveMode, static () => Options.lowPowerModeOn, static v => Options.lowPowerModeOn = v);
        Row(monsterNames, static () => Options.showMonsterHealthBars, static v => Options.showMonsterHealthBars = v);
        Row(screenFlash, static () => Options.screenFlashesOn, static v => Options.screenFlashesOn = v);
        Row(
            showNotificationFeedMessages, static () => Options.showNotificationFeedMessages,
            static v => Options.showNotificationFeedMessages = v, () => RunSoon(ShowFeedOptions));
        Row(auraTrackers, static () => Options.auraTrackersOn, static v => Options.auraTrackersOn = v, () => RunSoon(() =>
        {
            ShowTrackerOptions();
            UpdateTrackers();
        }));
        Row(hideBuffTrackers, static () => Options.hideBuffTrackers, static v => Options.hideBuffTrackers = v, () => RunSoon(UpdateTrackers));
        Row(hideCooldownTrackers, static () => Options.hideCooldownTrackers, static v => Options.hideCooldownTrackers = v, () => RunSoon(UpdateTrackers));
        Row(notificationFeedMessagesPosition, static () =>
            Options.showNotificationFeedMessagesOnRight, static v => Options.showNotificationFeedMessagesOnRight = v, static () =>
        {
            Options.RaiseChanged();
            UI.ClearNotifications();
        });
        Row(showItemDetailsOnIcons, static () => Options.showItemDetailsOnIcons, static v => Options.showItemDetailsOnIcons = v, Options.RaiseChanged);
        Row(showPlayerHpBar, static () => Options.showPlayerHealthBar, static v => Options.showPlayerHealthBar = v, () =>
        {
            Options.RaiseChanged();
            RunSoon(ShowHealthBarOptions);
        });
        Row(quickSwapButtonPosition, static () => Options.quickSwapButtonOnLeft, static v => Options.quickSwapButtonOnLeft = v);
        Row(showPlayerHpBarBelow, static () => Options.showPlayerHealthBarBelow, static v => Options.showPlayerHealthBarBelow = v, Options.RaiseChanged);
        Row(showHelmet, static () => Options.helmetOn, static v => Options.helmetOn = v);
        Row(isFloatingJoystick, static () => Options.isFloatingJoystick, static v => Options.isFloatingJoystick = v);
        Row(relicVfx, static () => Options.relicVfxOn, static v => Options.relicVfxOn = v, () => RunSoon(Options.RaiseChanged));
        ShowTrackerOptions();
        ShowFeedOptions();
        ShowHealthBarOptions();
    }

    /// <summary>Updates the option for full screen, because the player can also change it with a keyboard shortcut.</summary>
    protected override void Frame() => fullScreen.toggle.Value = WindowSettings.FullScreen ? 1 : 0;

    /// <param name="afterwards">Called after each change.</param>
    private void Row(CustomSettingsOptionReferences row, Func<bool> getValue, Action<bool> setValue, Action? afterwards = null)
    {
        var state = new OptionStateWrapper(getValue, setValue);
        row.toggle.Changed.Add(value => CustomOptionToggle(row, state, value, afterwards));
        bool isOn = state.Value;
        row.icon.Color = isOn ? iconOn : iconOff;
        row.toggle.Value = isOn ? 1 : 0;
        var trigger = row.eventTrigger!;
        trigger.Press.Clear();
        trigger.Press.Add(_ =>
        {
            Play("ButtonPositive");
            Flip(row.toggle);
            settingsChanged = true;
            ST.SaveManager.SaveOptions();
        });
    }

    private static void CustomOptionToggle(CustomSettingsOptionReferences row, OptionStateWrapper state, float value, Action? afterwards)
    {
        state.Value = IsOn(value);
        row.icon.TweenColor(state.Value ? iconOn : iconOff, 0.25);
        afterwards?.Invoke();
    }

    private static bool IsOn(float value) => value >= 0.99f;

    private static void Flip(Slider toggle) => toggle.Value = IsOn(toggle.Value) ? 0 : 1;

    /// <summary>Runs an action later in this frame or in the next one, even while the game is paused.</summary>
    private void RunSoon(Action action) => this.CallAfter(action, 0);

    private static void ShowCombatDetails()
    {
        if (Options.combatDetailsOn)
            UI.headerController.OrNull()?.ShowCombatDetails();
        else
            UI.headerController.OrNull()?.HideCombatDetails();
    }

    // The following methods show options that depend on another one.

    private void ShowTrackerOptions() => hideBuffTrackers.Object.Active = hideCooldownTrackers.Object.Active = Options.auraTrackersOn;

    private void ShowFeedOptions() => notificationFeedMessagesPosition.Object.Active = toggleGroup.Object.Active = Options.showNotificationFeedMessages;

    private void ShowHealthBarOptions() => showPlayerHpBarBelow.Object.Active = Options.showPlayerHealthBar;

    private static void UpdateTrackers() => Hub.auraTrackerController.OrNull()?.OptionsChanged();

    private void SetUpNotifications()
    {
        foreach (var (type, toggle) in notificationToggles)
        {
            toggle.IsOn = Options.enabledNotificationTypes.GetValueOrDefault(type, true);
            toggle.Changed.Add(value => ChangeNotificationToggleState(type, value));
        }
    }

    private void ChangeNotificationToggleState(NotificationType type, bool value)
    {
        Options.enabledNotificationTypes[type] = value;
        settingsChanged = true;
        ST.SaveManager.SaveOptions();
    }

    /// <summary>Reads and writes the value of an option.</summary>
    public sealed class OptionStateWrapper(Func<bool> getValue, Action<bool> setValue)
    {
        public bool Value
        {
            get => getValue();
            set => setValue(value);
        }
    }
}
