namespace Game;

/// <summary>The page before the first wave. Shows the wave at which the run starts, and the affixes of a heroic run.</summary>
public class ProvingGroundsStartUi : Component
{
    public RectTransform icon = null!;
    public Label title = null!;
    public Label title2 = null!;
    public UiSparks poofVfx = null!;
    public Button readyButton = null!;
    public CanvasGroup canvasGroup = null!;
    public RectTransform affixContainerParent = null!;
    public SceneObject heroicModeGroup = null!;
    public AffixContainerController affixContainerPrefab = null!;

    public void Open(int wave, List<AffixController.AffixType>? affixes, Action onReady)
    {
        title.Text = ST.Text("proving_grounds");
        title2.Text = ST.Text("wave_x", wave);
        heroicModeGroup.Active = affixes is not null;
        SetUpAffixes(affixes ?? []);
        ModeStart.Appear(canvasGroup, icon, poofVfx, readyButton, onReady);
    }

    public void SetUpAffixes(List<AffixController.AffixType> affixes)
    {
        affixContainerParent.DestroyAllChildren();
        foreach (var affix in affixes)
            affixContainerPrefab.Instantiate(affixContainerParent).SetData(affix);
    }
}
