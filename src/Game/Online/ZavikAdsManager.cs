namespace Game;

/// <summary>Rewarded videos.</summary>
public partial class ZavikAdsManager : Component
{
    protected override void Created() => RootManager.adsManager = this;
}
