using System.Numerics;

namespace Game;

/// <summary>The standard button: plain, with a price, with a video, with a store price.</summary>
public partial class GenericButton : Component
{
    private const string RewardedIcon = "<sprite index=4> ";

    /// <summary>Plays the pop-in whenever the button is shown.</summary>
    public bool scaleOnEnable;

    [NotAuthored] public bool isShowingRewardedAd;
    [NotAuthored] public string? rewardedPlacementId;
    [NotAuthored] public Vector3 _initialScale = Vector3.One;

    /// <summary>The button behind it, on the same object.</summary>
    public Button button => field ??= Get<Button>()!;

    /// <summary>The caption: the first label below, unless one is set.</summary>
    public Label? title
    {
        get => field.OrNull() ?? (field = Object is null ? null : GetInChildren<Label>());
        set;
    }

    // Looks.

    public void SetButtonTitle(string text)
    {
        if (title is { } label)
            label.Text = text;
    }

    public void SetTitleColor(Color color)
    {
        if (title is { } label)
            label.Color = color;
    }

    public Label? GetTitle() => title;

    public void SetButtonGenericType(ButtonGenericTypes type)
    {
        var look = ST.UIManager.buttonPresentations.First(p => p.buttonType == type);
        (button.Normal, button.Pressed, button.Disabled) = (look.defaultSprite, look.pressedSprite, look.disabledSprite);
    }

    public void SetButtonInteractivity(bool interactable) => button.Interactable = interactable;

    public void SetButtonVisibility(bool visible) => button.Object.Active = visible;

    // Reactions.

    /// <summary>Installs the handler: it learns whether the click succeeded, which is after the video or the payment if there is one.</summary>
    public void SetButtonOnClick(Action<bool>? callback, bool isAdd = false)
    {
        if (!isAdd)
            ClearOnClick();
        button.Click.Add(() => Clicked(callback));
    }

    public void PlainAdd(Action action) => button.Click.Add(action);

    public void ClearOnClick() => button.Click.Clear();

    /// <summary>Back to a plain button without reactions.</summary>
    public void ResetToDefault()
    {
        SetButtonInteractivity(true);
        RemoveRewarded();
        RemoveCurrencySpender();
        ClearOnClick();
    }

    // Videos.

    public void SetRewarded(string? rewardedPlacementId)
    {
        if (!ZavikAdsManager.IS_REWARDED_ADS_ACTIVE)
        {
            RemoveRewarded();
            return;
        }
        this.rewardedPlacementId = rewardedPlacementId;
        isShowingRewardedAd = true;
        ShowRewardedIcon();
    }

    /// <summary>The sign of a video before the caption.</summary>
    public void ShowRewardedIcon()
    {
        if (ZavikAdsManager.IS_REWARDED_ADS_ACTIVE)
            SetButtonTitle(RewardedIcon + title?.Text);
        else
            RemoveRewarded();
    }

    public void RemoveRewarded()
    {
        isShowingRewardedAd = false;
        rewardedPlacementId = null;
        if (title is { } label)
            label.Text = label.Text.Replace(RewardedIcon, "");
    }

    // Store products.

    /// <summary>The caption becomes the store's price, the click the purchase.</summary>
    /// <param name="order">For products that are only prices.</param>
    public void SetButtonIAP(string iapId, bool ignoreTitle = false, Action? onPurchaseSuccess = null, PackOrder? order = null)
    {
        ClearOnClick();
        if (!ignoreTitle)
            SetButtonTitle(ZavikIAPManager.GetLocalizedPrice(iapId));
        button.Click.Add(() => ZavikIAPManager.PerformPurchase(iapId, success =>
        {
            Log.Info((success ? "Purchased: " : "Failed to purchase: ") + iapId);
            if (success)
                onPurchaseSuccess?.Invoke();
        }, order));
    }

    // The click.

    private void Clicked(Action<bool>? callback)
    {
        if (isShowingRewardedAd)
            PlayAd(callback);
        else if (currencySpender)
            Spend(callback);
        else
        {
            callback?.Invoke(true);
            ClickEffect();
        }
    }

    private void PlayAd(Action<bool>? callback)
    {
        Log.Info("Rewarded ad button clicked.");
        // A request that comes while another video shows, or before there is a service, is dropped without an answer.
        if (ZavikAdsManager.IS_REWARDED_ADS_ACTIVE && ST.AdsManager is not { isInitialized: true, isAdShowing: false })
        {
            ST.AdsManager?.ShowRewardedAd(null, null, rewardedPlacementId, null);
            return;
        }
        SetButtonInteractivity(false);
        ST.AdsManager.ShowRewardedAd(() => End(true), () => End(false), rewardedPlacementId, () => SetButtonInteractivity(true));

        void End(bool watched)
        {
            // Before the callback, which may switch the button off because that was the last use.
            if (this.Alive())
                SetButtonInteractivity(true);
            callback?.Invoke(watched);
        }
    }

    private void ClickEffect()
    {
        if (!this.Alive())
            return;
        Tweens.Stop(Transform);
        Transform.LocalScale = _initialScale;
        Transform.TweenScale(_initialScale * 0.9f, 0.075).RealTime()
            .OnEnd(() => Transform.TweenScale(_initialScale, 0.15).RealTime());
    }

    // Life.

    protected override void Created() => _initialScale = Transform.LocalScale;

    protected override void Activated()
    {
        if (scaleOnEnable)
            Transform.TweenScale(_initialScale, 0.5).From(_initialScale * 0.75f).Ease(Ease.OutBack);
        ZavikIAPManager.OnHeroPassActivated += HeroPassActivated;
        if (!currencySpender)
            return;
        SubscribeCurrencyChange();
        if (upgradeCostDetails is { Count: > 0 })
            UpdateCanAffordState();
    }

    protected override void Deactivated()
    {
        ZavikIAPManager.OnHeroPassActivated -= HeroPassActivated;
        UnsubscribeCurrencyChange();
    }

    private void HeroPassActivated(HeroPassType type)
    {
        if (type == HeroPassType.HeroPassPlus)
            RemoveRewarded();
    }
}
