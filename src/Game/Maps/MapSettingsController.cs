using static Game.OptionsController;

namespace Game;

/// <summary>The window with the settings of both maps.</summary>
public class MapSettingsController : Component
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

    /// <summary>Points at the minimap switch while the minimap is off.</summary>
    public SceneObject? finger;

    private OrderedDictionary<MapPoiType, bool> disabledMapPois = [];
    private bool settingsChanged;

    private static PlayerMapPreferences MapPreferences => SaveManager.options.mapPreferences;

    protected override void FirstFrame()
    {
        popupBehaviour.OnClose += Save;
        disabledMapPois = new(MapPreferences.disabledMapPois);
        SetUpSwitch(
            showMinimap, new(static () => MapPreferences.showMinimap, static on => MapPreferences.showMinimap = on),
            () => finger.OrNull()?.Active = !MapPreferences.showMinimap);
        SetUpSwitch(showTexts, new(static () => MapPreferences.showTexts, static on => MapPreferences.showTexts = on), AllowTimersOnly);
        SetUpSwitch(showTimersOnly, new(static () => MapPreferences.showTimersOnly, static on => MapPreferences.showTimersOnly = on), afterwards: null);
        AllowTimersOnly();
        finger.OrNull()?.Active = !MapPreferences.showMinimap;
        SetUpSlider(minimapSize, MapPreferences.minimapSize);
        SetUpSlider(iconSize, MapPreferences.iconSize);
        SetUpSlider(fontSize, MapPreferences.fontSize);
        foreach (var type in Enum.GetValues<MapPoiType>())
            AddRow(type);
    }

    private void AllowTimersOnly()
    {
        timersOnlyGroup.Interactable = timersOnlyGroup.BlocksTouches = MapPreferences.showTexts;
        timersOnlyGroup.Alpha = MapPreferences.showTexts ? 1 : Dimmed;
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
        slider.Min = 0.5f;
        slider.Max = 2;
        slider.WholeNumbers = false;
        slider.SetSilently(value);
        slider.Changed.Add(_ => settingsChanged = true);
    }

    private void AddRow(MapPoiType type)
    {
        var look = ST.MapManager.GetMapPoiPresentation(type)!;
        var row = showOnMapTogglePrefab.Instantiate(showOnMapToggleContainer).Get<MapPoiToggle>()!;
        row.icon.Sprite = look.iconSprite;
        row.icon.Color = look.iconColor;
        row.text.Text = ST.Text(look.localizationKey);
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
        MapPreferences.minimapSize = minimapSize.Value;
        MapPreferences.iconSize = iconSize.Value;
        MapPreferences.fontSize = fontSize.Value;
        MapPreferences.disabledMapPois = new(disabledMapPois);
        ST.MapManager.MapSettingsChanged();
        ST.SaveManager.SaveOptions();
    }
}
