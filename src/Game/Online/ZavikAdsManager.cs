namespace Game;

/// <summary>Rewarded videos.</summary>
public partial class ZavikAdsManager : Component
{
    /// <summary>False for players who never see videos: their requests succeed at once.</summary>
    [NotBuilt] public static bool IS_REWARDED_ADS_ACTIVE => true;

    [NotAuthored] public bool isInitialized;

    /// <summary>From the request for a video until it has closed.</summary>
    [NotAuthored] public bool isAdShowing;

    protected override void Created() => RootManager.adsManager = this;

    [NotBuilt]
    public void ShowRewardedAd(Action? onAdSuccess, Action? onAdFail, string? placementId, Action? onNotAvailable) => NotBuilt.Report();
}
