using System.Numerics;

namespace Game;

/// <summary>The standard button. A click can require a payment or a video, or buy a product from the store.</summary>
public partial class GenericButton : Component
{
    private const string RewardedIcon = "<sprite index=4> ";

    /// <summary>Whether the button pops in whenever it is shown.</summary>
    public bool scaleOnEnable;

    [NotAuthored] public bool isShowingRewardedAd;
    [NotAuthored] public string? rewardedPlacementId;
    [NotAuthored] public Vector3 _initialScale = Vector3.One;

    /// <summary>The button on the same object.</summary>
    public Button button => field ??= Get<Button>()!;

    /// <summary>The caption. By default the first label among the button's descendants.</summary>
    public Label? title
    {
        get => field.OrNull() ?? (field = Object is null ? null : GetInChildren<Label>());
        set;
    }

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

    /// <summary>Not used by the game.</summary>
    public Label? GetTitle() => title;

    public void SetButtonGenericType(ButtonGenericTypes type)
    {
        var look = ST.UIManager.buttonPresentations.First(p => p.buttonType == type);
        button.Normal = look.defaultSprite;
        button.Pressed = look.pressedSprite;
        button.Disabled = look.disabledSprite;
    }

    public void SetButtonInteractivity(bool interactable) => button.Interactable = interactable;

    public void SetButtonVisibility(bool visible) => button.Object.Active = visible;

    /// <summary>
    /// Sets the click handler. Its argument is whether the click has succeeded. If the button requires a video or a payment, the handler is called
    /// afterward.
    /// </summary>
    public void SetButtonOnClick(Action<bool>? callback, bool isAdd = false)
    {
        if (!isAdd)
            ClearOnClick();
        button.Click.Add(() => Clicked(callback));
    }

    /// <summary>
    /// Sets the click handler. It only runs when the player has paid the price or watched the video. If the button requires neither, it runs at every click.
    /// </summary>
    public void WhenPaid(Action onPaid) => SetButtonOnClick(isPaid =>
    {
        if (isPaid)
            onPaid();
    });

    public void PlainAdd(Action action) => button.Click.Add(action);

    public void ClearOnClick() => button.Click.Clear();

    /// <summary>Enables the button and removes its video, price and click handlers.</summary>
    public void ResetToDefault()
    {
        SetButtonInteractivity(true);
        RemoveRewarded();
        RemoveCurrencySpender();
        ClearOnClick();
    }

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

    /// <summary>Adds the video icon before the caption, unless the player has bought something that removes videos.</summary>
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

    /// <summary>Makes the button buy a product from the store. The caption shows its price.</summary>
    /// <param name="order">What the player gets, if the product only defines a price.</param>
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
        // The ads manager drops requests while another video is shown or before it is ready, and never calls back. Leave the button enabled then.
        if (ZavikAdsManager.IS_REWARDED_ADS_ACTIVE && ST.AdsManager.OrNull() is not { isInitialized: true, isAdShowing: false })
        {
            ST.AdsManager.OrNull()?.ShowRewardedAd(onAdSuccess: null, onAdFail: null, rewardedPlacementId, onNotAvailable: null);
            return;
        }
        SetButtonInteractivity(false);
        ST.AdsManager.ShowRewardedAd(() => End(true), () => End(false), rewardedPlacementId, () => SetButtonInteractivity(true));

        void End(bool watched)
        {
            // Enable the button before the callback, which may disable it again after the last use.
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

    protected override void Created() => _initialScale = Transform.LocalScale;

    protected override void Activated()
    {
        if (scaleOnEnable)
            Transform.TweenScale(_initialScale, 0.5).From(_initialScale * 0.75f).Ease(Ease.OutBack);
        ZavikIAPManager.OnHeroPassActivated.While(this, HeroPassActivated);
        if (!currencySpender)
            return;
        SubscribeCurrencyChange();
        if (upgradeCostDetails is { Count: > 0 })
            UpdateCanAffordState();
    }

    private void HeroPassActivated(HeroPassType type)
    {
        if (type == HeroPassType.HeroPassPlus)
            RemoveRewarded();
    }
}
