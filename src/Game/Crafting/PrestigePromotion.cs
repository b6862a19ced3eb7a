namespace Game;

/// <summary>A new prestige tier.</summary>
[NotBuilt]
public partial class PrestigePromotion : Component
{
    [NotBuilt]
    public void Open(string newIconKey, string newPrestigeTitle, Action? callback) => NotBuilt.Report();
}
