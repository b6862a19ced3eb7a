using System.Collections;

namespace Game;

/// <summary>A counter of one currency that follows the wallet.</summary>
public partial class CurrencyContainerController : Component
{
    public bool showPlusIcon;
    public Label currencyText = null!;
    public Image? bg;
    public Image currencyIcon = null!;
    public Image? plusIcon;

    /// <summary>The tap that explains the currency.</summary>
    public Button? button;
    public CurrencyType currencyType;
    public bool setShowBubbleOnClick;

    /// <summary>The counter stands on a canvas with 3D models.</summary>
    public bool setShowBubbleOnClickWorldCanvas;

    [NotAuthored] public bool isInitialized;

    /// <summary>The tap works in play mode only.</summary>
    [NotAuthored] public bool doUpdateCheckForRayCastAndHide;

    /// <summary>Where flying icons of the currency go.</summary>
    public RectTransform iconRect => currencyIcon.Rect;

    private bool IsBound => isInitialized && currencyType != CurrencyType.None;

    public void SetUp(CurrencyType type)
    {
        currencyType = type;
        currencyIcon.Sprite = ST.CurrencyManager.GetCurrencyIcon(type);
        currencyText.Text = ST.FormatNumber(ST.CurrencyManager.GetAmount(type));
        if (plusIcon is not null)
            plusIcon.Object.Active = showPlusIcon;
        isInitialized = true;
        SetIsCappedColor();
        if (setShowBubbleOnClick)
            ShowBubbleOnClick(true, setShowBubbleOnClickWorldCanvas);
    }

    /// <summary>Red when the wallet takes no more.</summary>
    public void SetIsCappedColor()
    {
        if (IsBound)
            currencyText.Color = ST.CurrencyManager.IsCurrencyCapped(currencyType) ? Color.Red : Color.White;
    }

    public void ShowBubbleOnClick(bool active, bool worldCanvas, bool doUpdateCheckForRayCastAndHide = false)
    {
        if (!IsBound || button is null)
            return;
        button.Click.Clear();
        button.Object.Active = active;
        if (!active)
            return;
        this.doUpdateCheckForRayCastAndHide = doUpdateCheckForRayCastAndHide;
        button.Click.Add(() => ST.UIManager.BubbleNotification(
            currencyIcon.Transform,
            $"{ST.CurrencyManager.GetCurrencyName(currencyType, 1)}, {ST.CurrencyManager.GetCurrencyDesc(currencyType)}",
            targetType: worldCanvas ? TutorialTargetType.RectTransformSSCamera : TutorialTargetType.RectTransformSSOverlay));
    }

    public void OnCurrencyChange(CurrencyType type, long before, long after)
    {
        if (!isInitialized || type != currencyType)
            return;
        currencyText.Text = ST.FormatNumber(after);
        SetIsCappedColor();
    }

    /// <summary>The amount stands still, while a screen shows its own counting.</summary>
    public void PauseUpdating()
    {
        if (isInitialized)
            ST.CurrencyManager.OnCurrencyChange -= OnCurrencyChange;
    }

    public void ResumeUpdatingAndUpdate()
    {
        if (isInitialized)
            Follow();
    }

    protected override void Activated() => Run(Connect());

    protected override void Deactivated()
    {
        if (ST.CurrencyManager is { } wallet)
            wallet.OnCurrencyChange -= OnCurrencyChange;
    }

    protected override void Started()
    {
        if (currencyType != CurrencyType.None)
            SetUp(currencyType);
    }

    protected override void Frame()
    {
        if (doUpdateCheckForRayCastAndHide && button is not null)
            button.Object.Active = ST.UIManager.currentUiMode == UiMode.Game;
    }

    private IEnumerator Connect()
    {
        if (!ST.CurrencyManager.Alive())
            yield return Wait.Until(() => ST.CurrencyManager.Alive());
        Follow();
    }

    private void Follow()
    {
        ST.CurrencyManager.OnCurrencyChange -= OnCurrencyChange;
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        if (IsBound)
            OnCurrencyChange(currencyType, 0, ST.CurrencyManager.GetAmount(currencyType));
    }
}
