using System.Numerics;

namespace Game;

/// <summary>Icon of an affix or anomaly. A click shows its description, and the next click anywhere hides it again.</summary>
public class AffixContainerController : Component
{
    private const float OpenSeconds = 0.25f;

    /// <summary>Scale of the description while it is open and shown above everything else.</summary>
    private const float LargeScale = 1.3f;

    /// <summary>Minimum distance between the description and the edge of the game window.</summary>
    private const float EdgeGap = 50;

    public Button button = null!;
    public Image icon = null!;
    public RectTransform details = null!;
    public Label nameText = null!;
    public Label descriptionText = null!;

    [NotAuthored] public bool isExpanded;
    [NotAuthored] public bool isSet;

    /// <summary>Whether the description has only just opened. It then can't be closed yet. Otherwise the click that opened it would also close it.</summary>
    [NotAuthored] public bool cantClose;

    [NotAuthored] public Canvas? parentCanvas;

    private Vector2 closedPosition;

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
        this.CallAfter(() => cantClose = false, OpenSeconds, isTimeScaleDependent: false);
        details.Object.Active = true;
        if (parentCanvas is not null)
            details.SetParent(parentCanvas.Transform);
        details.TweenScale(parentCanvas is null ? 1 : LargeScale, OpenSeconds).From(0).Ease(Ease.OutBack).RealTime();
        KeepWithinScreen();
    }

    public void Collapse()
    {
        if (!isSet || !isExpanded)
            return;
        details.SetParent(Transform);
        details.AnchoredPosition = closedPosition;
        details.Object.Active = isExpanded = false;
    }

    protected override void Created()
    {
        parentCanvas = Object.GetInParents<Canvas>();
        closedPosition = details.AnchoredPosition;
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

    protected override void Deactivated()
    {
        // While the description is open, it isn't a child of this object, so it would stay on the screen.
        if (details.Alive())
            Collapse();
    }

    private void Show(AffixControllerData.AffixPresentation presentation, string name, string description)
    {
        icon.Sprite = presentation.affixIcon;
        nameText.Text = name;
        descriptionText.Text = description;
        isSet = true;
    }

    private void KeepWithinScreen()
    {
        if (parentCanvas is not null)
            ST.UIManager.KeepWithinScreen(details, EdgeGap);
    }
}
