namespace Game;

/// <summary>Current region and its banner.</summary>
[NotBuilt]
public partial class RegionController : Component
{
    /// <summary>The open world stands: the hero is in its region again.</summary>
    [NotBuilt]
    public void OnOpenWorldSceneLoaded() => NotBuilt.Report();
}
