namespace Game;

/// <summary>The page before the first floor. Lets the player choose automatic upgrades, and shows the affixes of a heroic run.</summary>
public class EternalRiftStartingUiController : Component
{
    private const string AutoSelectKey = "AutoSelectRiftUpgrades";

    /// <summary>Level that the player must have completed to use automatic upgrades.</summary>
    private const int AutoSelectLevel = 10;

    public AffixContainerController affixContainerPrefab = null!;
    public Button readyButton = null!;
    public CanvasGroup canvasGroup = null!;
    public CanvasGroup heroicGroup = null!;
    public RectTransform affixContainerParent = null!;
    public Toggle autoSelectUpgradesToggle = null!;

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    protected override void Created()
    {
        bool isOpen = ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel >= AutoSelectLevel;
        autoSelectUpgradesToggle.IsOn = isOpen && Preferences.GetInt(AutoSelectKey) == 1;
        if (!isOpen)
            autoSelectUpgradesToggle.Changed.Add(OnValChange);
        heroicGroup.Object.Active = Rift.heroicModeOn;
        if (!Rift.heroicModeOn)
            return;
        affixContainerParent.DestroyAllChildren();
        foreach (var affix in GameProgressConfig.EternalRiftSettings.GetEternalRiftAffixesForLevel(Rift.activeLevel))
            affixContainerPrefab.Instantiate(affixContainerParent).SetData(affix);
        heroicGroup.TweenAlpha(1, 0.5).From(0);
    }

    private void OnValChange(bool isOn)
    {
        if (!isOn)
            return;
        ST.UIManager.BubbleNotification(autoSelectUpgradesToggle.Transform, ST.Text("auto_select_upgrade_locked", AutoSelectLevel), 2, offset: new(0, 50, 0));
        autoSelectUpgradesToggle.IsOn = false;
        Preferences.SetInt(AutoSelectKey, 0);
    }
}
