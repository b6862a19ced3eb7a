namespace Game;

public partial class GameplayManager
{
    // Notices at the start.

    [NotBuilt]
    private void ComeBackNotification() => NotBuilt.Report();

    [NotBuilt]
    private void DoGuestAccountCheck() => NotBuilt.Report();

    [NotBuilt]
    private void HandleAnnouncement() => NotBuilt.Report();

    [NotBuilt]
    private void UpdateShopBundleEligibility() => NotBuilt.Report();

    /// <summary>Reminds of the chests that are full again.</summary>
    [NotBuilt]
    private void DailyChestNotification() => NotBuilt.Report();
}
