using System.Collections;

namespace Game;

/// <summary>Shows how much of a currency the player has.</summary>
public class CurrencyContainerController : Component
{
    public bool showPlusIcon;
    public Label currencyText = null!;

    /// <summary>Not used by the code.</summary>
    public Image? bg;
    public Image currencyIcon = null!;
    public Image? plusIcon;

    /// <summary>Explains the currency when clicked.</summary>
    public Button? button;
    public CurrencyType currencyType;
    public bool setShowBubbleOnClick;

    /// <summary>Whether the counter is on the canvas for 3D models.</summary>
    public bool setShowBubbleOnClickWorldCanvas;

    [NotAuthored] public bool isInitialized;

    /// <summary>Whether <see cref="button"/> is only active in play mode.</summary>
    [NotAuthored] public bool doUpdateCheckForRayCastAndHide;

    /// <summary>Target of flying icons of the currency.</summary>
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

    /// <summary>Colors the amount red if it has reached the currency's cap.</summary>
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
            currencyIcon.Transform, ST.CurrencyManager.GetExplanation(currencyType),
            targetType: worldCanvas ? TutorialTargetType.RectTransformSSCamera : TutorialTargetType.RectTransformSSOverlay));
    }

    public void OnCurrencyChange(CurrencyType type, long before, long after)
    {
        if (!isInitialized || type != currencyType)
            return;
        currencyText.Text = ST.FormatNumber(after);
        SetIsCappedColor();
    }

    /// <summary>Stops updating the amount, for example while a window animates it.</summary>
    public void PauseUpdating()
    {
        if (isInitialized)
            ST.CurrencyManager.OnCurrencyChange -= OnCurrencyChange;
    }

    public void ResumeUpdatingAndUpdate()
    {
        if (isInitialized)
            Subscribe();
    }

    protected override void Activated() => Run(Connect());

    protected override void FirstFrame()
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
        Subscribe();
    }

    private void Subscribe()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, OnCurrencyChange);
        if (IsBound)
            OnCurrencyChange(currencyType, 0, ST.CurrencyManager.GetAmount(currencyType));
    }
}
