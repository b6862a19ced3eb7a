using System.Numerics;

namespace Game;

/// <summary>A small picture of an affix or an anomaly. A tap tells what it does, the next tap anywhere closes that again.</summary>
public partial class AffixContainerController : Component
{
    private const float Opening = 0.25f;

    /// <summary>Size of the details while they lie above everything else.</summary>
    private const float LargeScale = 1.3f;

    /// <summary>Between the details, less what may stand over it, and the screen's edge.</summary>
    private const float EdgeGap = 50;

    public Button button = null!;
    public Image icon = null!;
    public RectTransform details = null!;
    public Label nameText = null!;
    public Label descriptionText = null!;

    [NotAuthored] public bool isExpanded;
    [NotAuthored] public bool isSet;

    /// <summary>The tap that has opened the details does not close them.</summary>
    [NotAuthored] public bool cantClose;

    [NotAuthored] public Canvas? parentCanvas;

    private Vector2 home;

    private static AffixController Affixes => ST.GameplayManager.affixController;

    public void SetData(AffixController.AffixType affixType) =>
        Show(Affixes.GetAffixData(affixType), ST.ContentManager.GetAffixName(affixType), ST.ContentManager.GetAffixDescription(affixType));

    public void SetData(BossTowerController.AnomalyType anomalyType) =>
        Show(Affixes.GetAnomalyData(anomalyType), ST.ContentManager.GetAnomalyName(anomalyType), ST.ContentManager.GetAnomalyDescription(anomalyType));

    public void Expand()
    {
        if (!isSet || isExpanded)
            return;
        isExpanded = cantClose = true;
        this.CallAfter(() => cantClose = false, Opening, isTimeScaleDependent: false);
        details.Object.Active = true;
        if (parentCanvas is not null)
            details.SetParent(parentCanvas.Transform);
        details.TweenScale(parentCanvas is null ? 1 : LargeScale, Opening).From(0).Ease(Ease.OutBack).RealTime();
        KeepWithinScreen();
    }

    public void Collapse()
    {
        if (!isSet || !isExpanded)
            return;
        details.SetParent(Transform);
        details.AnchoredPosition = home;
        details.Object.Active = isExpanded = false;
    }

    protected override void Created()
    {
        parentCanvas = Object.GetInParents<Canvas>();
        home = details.AnchoredPosition;
        button.Click.Add(Expand);
        details.Object.Active = false;
    }

    protected override void Frame()
    {
        if (!isExpanded)
            return;
        KeepWithinScreen();
        if (!cantClose && Pointer.WasPressed)
            Collapse();
    }

    protected override void Destroyed()
    {
        // Open, they hang elsewhere.
        if (details.Alive())
            details.Object.Destroy();
    }

    private void Show(AffixControllerData.AffixPresentation presentation, string name, string description)
    {
        (icon.Sprite, nameText.Text, descriptionText.Text) = (presentation.affixIcon, name, description);
        isSet = true;
    }

    private void KeepWithinScreen()
    {
        if (parentCanvas is not null)
            ST.UIManager.KeepWithinScreen(details, EdgeGap);
    }
}
