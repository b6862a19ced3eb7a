using System.Collections;

namespace Game;

/// <summary>Shows rewarded videos. Players who have paid to remove ads get the rewards immediately.</summary>
public class ZavikAdsManager : Component
{
    private const string PromoCountKey = "noAdsPromo1";
    private const string PromoShownKey = "noAdsPromoShown1";

    /// <summary>Seconds after a video until the window with its reward is open.</summary>
    private const float SecondsUntilReward = 0.75f;

    /// <summary>Placements whose videos <see cref="HandleNoAdsPromo"/> doesn't count.</summary>
    private static readonly string[] uncountedPlacements = ["TreasureChestRare", "TreasureChestEpic", "TreasureChestLegendary", "EternalRiftRevive"];

    /// <summary>Identifies the game to the ad service.</summary>
    public string appKey = "1w4nd3r3r";

    /// <summary>Whether the ad service has started.</summary>
    [NotAuthored] public bool isInitialized;

    /// <summary>Whether a video has been requested and hasn't been closed yet.</summary>
    [NotAuthored] public bool isAdShowing;

    private IRewardedVideos? service;
    private bool hasRewarded;
    private Action? cachedOnAdSuccess;
    private Action? cachedOnAdFail;

    public static bool IS_REWARDED_ADS_ACTIVE => !ZavikIAPManager.IsHeroPassPlusActive && !ZavikIAPManager.IsNoAdsActive;

    private static bool IsInRun => ST.GameplayManager.OrNull()?.ActiveMode is not null;

    /// <summary>Whether <see cref="NoAdsPromoPopUp"/> is open.</summary>
    public static bool isShowingNoAdsPromo { get; set; }

    public bool IsRewardedAdAvailable(string? placementId) =>
        isInitialized && service!.IsVideoAvailable && !service.IsPlacementCapped(placementId ?? "");

    /// <summary>
    /// Shows a video and calls <paramref name="onAdSuccess"/> if the player has earned the reward. If the player has removed ads, calls it immediately. Calls
    /// nothing if another video is open or the ad service hasn't started.
    /// </summary>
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
            cachedOnAdSuccess = onAdSuccess;
            cachedOnAdFail = onAdFail;
            isAdShowing = true;
            hasRewarded = false;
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
        Log.Error("Video ads couldn't be initialized: " + message);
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
        isAdShowing = false;
        hasRewarded = false;
        cachedOnAdSuccess = null;
        cachedOnAdFail = null;
        answer?.Invoke();
    }

    /// <summary>
    /// Opens the promotion after the second video, once per device. Waits for a later video if the hero is in a game mode, because its enemies and time limit
    /// would continue behind the window.
    /// </summary>
    private void HandleNoAdsPromo(string placementId)
    {
        if (ZavikIAPManager.IsHeroPassPlusActive || Preferences.GetInt(PromoShownKey) == 1 || uncountedPlacements.Contains(placementId))
            return;
        int count = Preferences.GetInt(PromoCountKey) + 1;
        Preferences.SetInt(PromoCountKey, count);
        if (count >= 2 && !IsInRun)
            Run(Promote());
    }

    private static IEnumerator Promote()
    {
        // Wait until the player has seen the reward of the video.
        yield return Wait.RealSeconds(SecondsUntilReward);
        yield return Wait.While(static () => GainedRewardsDisplayer.IsOpen);
        if (IsInRun || Preferences.GetInt(PromoShownKey) == 1)
            yield break;
        Preferences.SetInt(PromoShownKey, 1);
        isShowingNoAdsPromo = true;
        Templates.Get(nameof(NoAdsPromoPopUp))!.Instantiate(ST.UIManager.OverlayCanvasRect).Active = true;
    }
}
