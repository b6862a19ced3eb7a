namespace Game;

/// <summary>Extra shops.</summary>
[NotBuilt]
public partial class ExtraShopController : Component
{
    /// <summary>A pack that costs only a video is left.</summary>
    [NotBuilt]
    public bool AnyFreePacksAvailableForClaim(ExtraShopType shopType)
    {
        NotBuilt.Report();
        return false;
    }
}
