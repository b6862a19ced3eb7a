using System.Collections;

namespace Game;

/// <summary>Rewarded videos. Players who bought their absence get every reward at once.</summary>
public partial class ZavikAdsManager : Component
{
    private const string PromoCountKey = "noAdsPromo1";
    private const string PromoShownKey = "noAdsPromoShown1";
    private const float UntilRewardShows = 0.75f;

    /// <summary>Videos that do not lead to the promotion.</summary>
    private static readonly string[] uncountedPlacements = ["TreasureChestRare", "TreasureChestEpic", "TreasureChestLegendary", "EternalRiftRevive"];

    /// <summary>Names the game at the mediation service.</summary>
    public string appKey = "1w4nd3r3r";

    /// <summary>The mediation service has started.</summary>
    [NotAuthored] public bool isInitialized;

    /// <summary>From the request for a video until it has closed.</summary>
    [NotAuthored] public bool isAdShowing;

    private IRewardedVideos? service;
    private bool hasRewarded;
    private Action? cachedOnAdSuccess;
    private Action? cachedOnAdFail;

    public static bool IS_REWARDED_ADS_ACTIVE => !ZavikIAPManager.IsHeroPassPlusActive && !ZavikIAPManager.IsNoAdsActive;

    private static bool IsInRun => ST.GameplayManager.OrNull()?.ActiveMode is not null;

    /// <summary>The promotion lies over everything.</summary>
    public static bool isShowingNoAdsPromo { get; set; }

    public bool IsRewardedAdAvailable(string? placementId) =>
        isInitialized && service!.IsVideoAvailable && !service.IsPlacementCapped(placementId ?? "");

    /// <summary>Calls one of the three back; none while another video shows or the service has not started.</summary>
    public void ShowRewardedAd(Action? onAdSuccess, Action? onAdFail, string? placementId, Action? onNotAvailable)
    {
        if (!IS_REWARDED_ADS_ACTIVE)
            onAdSuccess?.Invoke();
        else if (isAdShowing)
            Log.Info("An ad is already showing.");
        else if (!isInitialized)
            Log.Info("Ads manager is not initialized.");
        else if (IsRewardedAdAvailable(placementId))
        {
            (cachedOnAdSuccess, cachedOnAdFail) = (onAdSuccess, onAdFail);
            (isAdShowing, hasRewarded) = (true, false);
            service!.Show(placementId ?? "").Forget();
        }
        else
        {
            Log.Info("Rewarded video is not available.");
            ST.UIManager.AddMessage(ST.Text("no_ads_now"));
            onNotAvailable?.Invoke();
        }
    }

    protected override void Created()
    {
        RootManager.adsManager = this;
        if (!OutsideServices.AreSet)
            return;
        service = OutsideServices.Current.Videos;
        service.Initialized += Initialized;
        service.InitializationFailed += InitializationFailed;
        service.Initialize(appKey, OutsideServices.Current.Accounts.PlayerId ?? "");
        service.InitializeQualityCompanion(appKey);
    }

    protected override void Destroyed()
    {
        if (service is null)
            return;
        StopWaiting();
        service.Rewarded -= Rewarded;
        service.Closed -= Closed;
        service.ShowFailed -= ShowFailed;
    }

    protected override void PauseChanged(bool paused) => service?.SetPaused(paused);

    private void StopWaiting()
    {
        service!.Initialized -= Initialized;
        service.InitializationFailed -= InitializationFailed;
    }

    private void Initialized()
    {
        StopWaiting();
        isInitialized = true;
        service!.Rewarded += Rewarded;
        service.Closed += Closed;
        service.ShowFailed += ShowFailed;
    }

    private void InitializationFailed(string message)
    {
        StopWaiting();
        Log.Error("The videos did not start: " + message);
    }

    private void Rewarded(string placement)
    {
        hasRewarded = true;
        HandleNoAdsPromo(placement);
    }

    private void Closed() => End(hasRewarded ? cachedOnAdSuccess : cachedOnAdFail);

    private void ShowFailed(string message) => End(cachedOnAdFail);

    private void End(Action? answer)
    {
        (isAdShowing, hasRewarded) = (false, false);
        (cachedOnAdSuccess, cachedOnAdFail) = (null, null);
        answer?.Invoke();
    }

    /// <summary>After the second video on this device the way out of them is shown, once. Not in a run: its clock and enemies would go on behind it.</summary>
    private void HandleNoAdsPromo(string placementId)
    {
        if (ZavikIAPManager.IsHeroPassPlusActive || Preferences.GetInt(PromoShownKey) == 1 || uncountedPlacements.Contains(placementId))
            return;
        int count = Preferences.GetInt(PromoCountKey) + 1;
        Preferences.SetInt(PromoCountKey, count);
        if (count >= 2 && !IsInRun)
            Run(Promote());
    }

    /// <summary>First the player sees what he has got.</summary>
    private static IEnumerator Promote()
    {
        yield return Wait.RealSeconds(UntilRewardShows);
        yield return Wait.While(static () => GainedRewardsDisplayer.IsOpen);
        if (IsInRun || Preferences.GetInt(PromoShownKey) == 1)
            yield break;
        Preferences.SetInt(PromoShownKey, 1);
        isShowingNoAdsPromo = true;
        Templates.Get(nameof(NoAdsPromoPopUp))!.Instantiate(ST.UIManager.OverlayCanvasRect).Active = true;
    }
}
