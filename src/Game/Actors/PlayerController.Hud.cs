namespace Game;

public partial class PlayerController
{
    [NotBuilt]
    public void HideHpBar(bool hide) => NotBuilt.Report();

    /// <summary>A notice above the hero; further ones wait for a while.</summary>
    [NotBuilt]
    public void NotificationWithDelay(string text) => NotBuilt.Report();

    [NotBuilt]
    public void InventoryFullError() => NotBuilt.Report();
}
