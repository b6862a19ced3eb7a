namespace Game;

/// <summary>The modal message box. Ask <see cref="UIManager.ShowGenericPopUp"/> for one.</summary>
public partial class GenericPopUp : PanelWindow
{
    /// <summary>Room at both ends of a button's caption.</summary>
    private const float CaptionMargins = 84;

    public RectTransform window = null!;
    public Label title = null!;
    public Label message = null!;
    public RectTransform buttonContainer = null!;
    public CanvasGroup buttonGroup = null!;

    [NotAuthored] public List<GenericButton> buttons = [];

    /// <summary>Only the buttons close it.</summary>
    [NotAuthored] public bool hideCloseButtons;

    /// <summary>Escape leaves it unanswered, although it has no cross, and does this.</summary>
    [NotAuthored] public Action? putOff;

    /// <summary>The game stands still while it is open.</summary>
    [NotAuthored] public bool pauseWhileOn;

    /// <summary>One of its buttons pays, uses up or deletes something.</summary>
    private bool isCostly;

    /// <summary>One button of a pop-up. Without a callback it only closes.</summary>
    public readonly struct PopUpButton(
        string title, ButtonGenericTypes type, Action? callback = null, bool shouldShowRewardedIcon = false, bool shouldTriggerRewarded = false,
        string rewardedPlacementId = "GenericPopUp", CurrencyType currencyType = CurrencyType.None, long currencyAmount = 0,
        bool isCurrencySpender = false, bool gemSpendConfirmationPopUpDisabled = false, Func<bool>? isStillWorthIt = null)
    {
        public readonly string title = title;
        public readonly ButtonGenericTypes type = type;
        public readonly Action? callback = callback;

        /// <summary>Shows the sign of a video without playing one.</summary>
        public readonly bool shouldShowRewardedIcon = shouldShowRewardedIcon;

        /// <summary>The callback runs only after a video.</summary>
        public readonly bool shouldTriggerRewarded = shouldTriggerRewarded;
        public readonly string rewardedPlacementId = rewardedPlacementId;
        public readonly CurrencyType currencyType = currencyType;
        public readonly long currencyAmount = currencyAmount;

        /// <summary>The amount is spent before the callback runs.</summary>
        public readonly bool isCurrencySpender = isCurrencySpender;
        public readonly bool gemSpendConfirmationPopUpDisabled = gemSpendConfirmationPopUpDisabled;

        /// <summary>Asked before anything is spent; if not, the button only closes.</summary>
        public readonly Func<bool>? isStillWorthIt = isStillWorthIt;

        /// <summary>Its callback pays, uses up or deletes something by itself: the Enter key is not enough.</summary>
        public bool NeedsClick { get; init; }

        /// <summary>Paid before the callback runs. The pop-up is question enough: nobody is asked once more.</summary>
        public static PopUpButton ForGems(string title, long price, Action onPaid, Func<bool>? isStillWorthIt = null) => new(
            title, ButtonGenericTypes.Positive, onPaid, currencyType: CurrencyType.Gem, currencyAmount: price,
            isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true, isStillWorthIt: isStillWorthIt);
    }

    /// <summary>Fills it, once, before it is shown.</summary>
    public void SetPopUp(string title, string message, List<PopUpButton> buttons, float height)
    {
        this.title.Text = title;
        this.message.Text = message;
        isCostly = buttons.Exists(static button => button.isCurrencySpender || button.NeedsClick);
        foreach (var button in buttons)
            AddButton(button);
        // The only button, or the one that does nothing but close it.
        int way = buttons.Count == 1 ? 0 : buttons.FindIndex(static button => button.callback is null);
        if (way >= 0)
            this.buttons[way].button.IsWayOut = true;
        int harmless = buttons.FindIndex(static button =>
            button is { type: ButtonGenericTypes.Positive, isCurrencySpender: false, shouldShowRewardedIcon: false, shouldTriggerRewarded: false, NeedsClick: false });
        if (harmless >= 0)
            this.buttons[harmless].button.IsYes = true;
        FitButtons();
        window.Height = height;
    }

    /// <summary>Near the lower edge, and beside the middle where there is no room below it: who has fallen there stays seen.</summary>
    public void StandBelow()
    {
        window.Object.GetOrAdd<WideLayout>().Changed.Add(Place);
        Place();

        void Place()
        {
            const float room = 120, aside = 720;
            window.Anchor = Anchor.Bottom;
            window.AnchoredPosition = new(Canvas.IsWide ? aside : 0, room);
        }
    }

    /// <summary>Long captions get wider buttons; many buttons share the row.</summary>
    private void FitButtons()
    {
        float gap = buttonContainer.Get<HorizontalGroup>()?.Spacing ?? 0;
        float share = (buttonContainer.Width + gap) / Math.Max(1, buttons.Count) - gap;
        foreach (var button in buttons)
            button.button.Rect.Width = MathF.Min(MathF.Max(button.button.Rect.Width, (button.title?.PreferredWidth ?? 0) + CaptionMargins), share);
    }

    private void AddButton(PopUpButton data)
    {
        var button = ST.UIManager.genericButtonPrefab.Instantiate(buttonContainer);
        button.SetButtonTitle(data.title);
        button.SetButtonGenericType(data.type);
        if (data.shouldShowRewardedIcon && !data.shouldTriggerRewarded)
            button.ShowRewardedIcon();
        if (data.shouldTriggerRewarded)
            button.SetRewarded(data.rewardedPlacementId);
        if (data.isCurrencySpender)
            button.SetCurrencySpender([new(data.currencyType, data.currencyAmount)], data.title, sideBySide: true);
        if (data.gemSpendConfirmationPopUpDisabled)
            button.DisableGemConfirmation();
        button.isStillWorthIt = data.isStillWorthIt;
        button.SetButtonOnClick(success =>
        {
            bool isPointless = !success && data.isStillWorthIt?.Invoke() == false;
            if (data.callback is not null && !success && !isPointless)
                return;
            if (!isPointless)
                data.callback?.Invoke();
            Close();
        });
        if (data.type is ButtonGenericTypes.Negative or ButtonGenericTypes.Positive)
            button.PlainAdd(() => ST.AudioManager?.PlaySound(data.type == ButtonGenericTypes.Negative ? "Cancel" : "Confirm"));
        buttons.Add(button);
    }

    /// <summary>The hub shows it when its turn has come.</summary>
    protected override void Started() { }

    protected override void Opening()
    {
        if (pauseWhileOn)
            Time.Stopped.While(this);
        ST.AudioManager?.PlaySound("GenericPopUp");
        if (!hideCloseButtons && buttons.Count != 1)
            return;
        // The buttons alone close it.
        closeButton?.Object.Active = false;
        bgButton?.Interactable = false;
    }

    protected override void Grow()
    {
        base.Grow();
        // Its buttons react as soon as they are seen, the ways past them when it has opened. Where one costs something, all wait:
        // the second of two quick clicks on a price would buy before the question is read.
        group.Interactable = !isCostly;
        buttonGroup.Object.Active = true;
        buttonGroup.TweenAlpha(1, 0.35).From(0).RealTime(IgnoreTimeScale);
    }

    protected override void Created()
    {
        base.Created();
        Object.Active = false;
        buttonGroup.Object.Active = false;
    }
}
