using static Game.OptionsController;

namespace Game;

/// <summary>What the maps show.</summary>
public partial class MapSettingsController : Component
{
    private const float Dimmed = 0.25f;
    private static readonly Color iconOff = new(0.05f, 0.15f, 0.25f);
    public Window popupBehaviour = null!;
    public CustomSettingsOptionReferences showMinimap = null!;
    public CustomSettingsOptionReferences showTexts = null!;
    public CustomSettingsOptionReferences showTimersOnly = null!;
    public CanvasGroup timersOnlyGroup = null!;
    public Slider minimapSize = null!;
    public Slider iconSize = null!;
    public Slider fontSize = null!;
    public SceneObject showOnMapTogglePrefab = null!;
    public RectTransform showOnMapToggleContainer = null!;

    /// <summary>Points at the switch of the small map while that is off.</summary>
    public SceneObject? finger;

    private OrderedDictionary<MapPoiType, bool> disabledMapPois = [];
    private bool settingsChanged;

    private static PlayerMapPreferences Wishes => SaveManager.options.mapPreferences;

    protected override void Started()
    {
        popupBehaviour.OnClose += Save;
        disabledMapPois = new(Wishes.disabledMapPois);
        SetUpSwitch(
            showMinimap, new(static () => Wishes.showMinimap, static on => Wishes.showMinimap = on), () => finger.OrNull()?.Active = !Wishes.showMinimap);
        SetUpSwitch(showTexts, new(static () => Wishes.showTexts, static on => Wishes.showTexts = on), AllowTimersOnly);
        SetUpSwitch(showTimersOnly, new(static () => Wishes.showTimersOnly, static on => Wishes.showTimersOnly = on), null);
        AllowTimersOnly();
        finger.OrNull()?.Active = !Wishes.showMinimap;
        SetUpSlider(minimapSize, Wishes.minimapSize);
        SetUpSlider(iconSize, Wishes.iconSize);
        SetUpSlider(fontSize, Wishes.fontSize);
        foreach (var type in Enum.GetValues<MapPoiType>())
            AddRow(type);
    }

    private void AllowTimersOnly()
    {
        timersOnlyGroup.Interactable = Wishes.showTexts;
        timersOnlyGroup.Alpha = Wishes.showTexts ? 1 : Dimmed;
    }

    private void SetUpSwitch(CustomSettingsOptionReferences row, OptionStateWrapper state, Action? afterwards)
    {
        row.toggle.Value = state.Value ? 1 : 0;
        row.icon.Color = state.Value ? Color.White : iconOff;
        row.toggle.Changed.Add(value =>
        {
            state.Value = value >= 0.99f;
            row.icon.TweenColor(state.Value ? Color.White : iconOff, 0.25).RealTime();
            afterwards?.Invoke();
        });
        row.eventTrigger!.Press.Clear();
        row.eventTrigger.Press.Add(_ =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            row.toggle.Value = row.toggle.Value >= 0.99f ? 0 : 1;
            settingsChanged = true;
        });
    }

    private void SetUpSlider(Slider slider, float value)
    {
        (slider.Min, slider.Max, slider.WholeNumbers) = (0.5f, 2, false);
        slider.SetSilently(value);
        slider.Changed.Add(_ => settingsChanged = true);
    }

    private void AddRow(MapPoiType type)
    {
        var look = ST.MapManager.GetMapPoiPresentation(type)!;
        var row = showOnMapTogglePrefab.Instantiate(showOnMapToggleContainer).Get<MapPoiToggle>()!;
        (row.icon.Sprite, row.icon.Color, row.text.Text) = (look.iconSprite, look.iconColor, ST.Text(look.localizationKey));
        row.toggle.IsOn = !disabledMapPois.GetValueOrDefault(type);
        row.toggle.Changed.Add(isShown =>
        {
            if (isShown)
                disabledMapPois.Remove(type);
            else
                disabledMapPois[type] = true;
            settingsChanged = true;
            ST.AudioManager.PlaySound("ClickSound");
        });
    }

    private void Save()
    {
        if (!settingsChanged)
            return;
        settingsChanged = false;
        (Wishes.minimapSize, Wishes.iconSize, Wishes.fontSize) = (minimapSize.Value, iconSize.Value, fontSize.Value);
        Wishes.disabledMapPois = new(disabledMapPois);
        ST.MapManager.MapSettingsChanged();
        ST.SaveManager.SaveOptions();
    }
}
