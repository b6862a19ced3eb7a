namespace Game;

public partial class EternalRiftLevelBarController : Component
{
    /// <summary>Makes room for a boss's bar, and comes back.</summary>
    [NotBuilt]
    public void OnBossFight(bool inBossFight) => NotBuilt.Report();
}
