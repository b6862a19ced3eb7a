namespace Game;

/// <summary>The modal message box. Create it with <see cref="UIManager.ShowGenericPopUp"/>.</summary>
public class GenericPopUp : PanelWindow
{
    /// <summary>Total space to the left and right of a button's caption.</summary>
    private const float CaptionMargins = 84;

    public RectTransform window = null!;
    public Label title = null!;
    public Label message = null!;
    public RectTransform buttonContainer = null!;
    public CanvasGroup buttonGroup = null!;

    [NotAuthored] public List<GenericButton> buttons = [];

    /// <summary>Whether the player can only close the pop-up with one of its buttons.</summary>
    [NotAuthored] public bool hideCloseButtons;

    /// <summary>Called when Escape closes the pop-up without an answer. If this is null, Escape can't do that.</summary>
    [NotAuthored] public Action? putOff;

    /// <summary>Whether the game is paused while the pop-up is open.</summary>
    [NotAuthored] public bool pauseWhileOn;

    /// <summary>Whether one of the buttons pays, uses up or deletes something, or plays a video.</summary>
    private bool isCostly;

    /// <summary>A button of a pop-up. Without a callback, it only closes the pop-up.</summary>
    public readonly struct PopUpButton(
        string title, ButtonGenericTypes type, Action? callback = null, bool shouldShowRewardedIcon = false, bool shouldTriggerRewarded = false,
        string rewardedPlacementId = "GenericPopUp", CurrencyType currencyType = CurrencyType.None, long currencyAmount = 0,
        bool isCurrencySpender = false, bool gemSpendConfirmationPopUpDisabled = false, Func<bool>? isStillWorthIt = null)
    {
        public readonly string title = title;
        public readonly ButtonGenericTypes type = type;
        public readonly Action? callback = callback;

        /// <summary>Whether the button shows the video icon, even if it doesn't play a video.</summary>
        public readonly bool shouldShowRewardedIcon = shouldShowRewardedIcon;

        /// <summary>Whether the player must watch a video before the callback runs.</summary>
        public readonly bool shouldTriggerRewarded = shouldTriggerRewarded;
        public readonly string rewardedPlacementId = rewardedPlacementId;
        public readonly CurrencyType currencyType = currencyType;
        public readonly long currencyAmount = currencyAmount;

        /// <summary>Whether <see cref="currencyAmount"/> is paid before the callback runs.</summary>
        public readonly bool isCurrencySpender = isCurrencySpender;
        public readonly bool gemSpendConfirmationPopUpDisabled = gemSpendConfirmationPopUpDisabled;

        /// <summary>Checked before the price is paid. If it returns false, the button only closes the pop-up.</summary>
        public readonly Func<bool>? isStillWorthIt = isStillWorthIt;

        /// <summary>Whether the callback pays, uses up or deletes something. Enter then doesn't press the button.</summary>
        public bool NeedsClick { get; init; }

        /// <summary>
        /// Creates a button with a price in gems, which is paid before the callback runs. The button doesn't ask for confirmation, because the pop-up
        /// already does.
        /// </summary>
        public static PopUpButton ForGems(string title, long price, Action onPaid, Func<bool>? isStillWorthIt = null) => new(
            title, ButtonGenericTypes.Positive, onPaid, currencyType: CurrencyType.Gem, currencyAmount: price,
            isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true, isStillWorthIt: isStillWorthIt);
    }

    /// <summary>Sets the contents. Call this once, before the pop-up is shown.</summary>
    public void SetPopUp(string title, string message, List<PopUpButton> buttons, float height)
    {
        this.title.Text = title;
        this.message.Text = message;
        isCostly = buttons.Exists(static button => button.isCurrencySpender || button.shouldTriggerRewarded || button.NeedsClick);
        foreach (var button in buttons)
            AddButton(button);
        // Escape presses the only button, or the first one without a callback.
        int escapeIndex = buttons.Count == 1 ? 0 : buttons.FindIndex(static button => button.callback is null);
        if (escapeIndex >= 0)
            this.buttons[escapeIndex].button.IsWayOut = true;
        int enterIndex = buttons.FindIndex(static button =>
            button is { type: ButtonGenericTypes.Positive, isCurrencySpender: false, shouldShowRewardedIcon: false, shouldTriggerRewarded: false, NeedsClick: false });
        if (enterIndex >= 0)
            this.buttons[enterIndex].button.IsYes = true;
        FitButtons();
        window.Height = height;
    }

    /// <summary>
    /// Moves the pop-up to the lower edge of the game window, and in a wide one also to the right, so that the hero in the center stays visible.
    /// </summary>
    public void MoveBelowHero()
    {
        window.Object.GetOrAdd<WideLayout>().Changed.Add(Place);
        Place();

        void Place()
        {
            const float margin = 120, offset = 720;
            window.Anchor = Anchor.Bottom;
            window.AnchoredPosition = new(Canvas.IsWide ? offset : 0, margin);
        }
    }

    /// <summary>Widens buttons to fit their captions, as far as there is space in the row.</summary>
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
        button.button.Sound = data.type switch
        {
            ButtonGenericTypes.Negative => "Cancel",
            ButtonGenericTypes.Positive => "Confirm",
            _ => "",
        };
        buttons.Add(button);
    }

    /// <summary>An offer to continue a run interrupts a fight. The player needs longer to notice it, and may be about to click on something else.</summary>
    protected override Pace Motion => isCostly && hideCloseButtons ? Pace.Usual with { Settle = 0.65 } : Pace.Usual;

    // UIManager shows the pop-up when its turn has come.
    protected override bool OpensItself => false;

    protected override void Opening()
    {
        if (pauseWhileOn)
            Time.Stopped.While(this);
        ST.AudioManager.OrNull()?.PlaySound("GenericPopUp");
        if (!hideCloseButtons && buttons.Count != 1)
            return;
        // Remove the other ways to close the pop-up, so that the player has to use one of its buttons.
        closeButton?.Object.Active = false;
        bgButton?.Interactable = false;
    }

    protected override void Grow()
    {
        base.Grow();
        // The buttons can be used immediately, but the player can't close the pop-up in another way until it has opened. If a button costs something, all of
        // them have to wait. Otherwise a double click on a price would buy before the player has read the question, and a click in a fight would refuse an
        // offer to continue the run before the player has noticed it.
        group.Interactable = !isCostly;
        buttonGroup.Object.Active = true;
        buttonGroup.TweenAlpha(1, 0.35).From(0);
    }

    protected override void Created()
    {
        base.Created();
        Object.Active = false;
        buttonGroup.Object.Active = false;
    }
}
