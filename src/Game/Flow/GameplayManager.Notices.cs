namespace Game;

public partial class GameplayManager
{
    // Notices at the start, and what the onboarding hangs on.

    [NotBuilt]
    private void ComeBackNotification() => NotBuilt.Report();

    [NotBuilt]
    private void DoGuestAccountCheck() => NotBuilt.Report();

    [NotBuilt]
    private void HandleAnnouncement() => NotBuilt.Report();

    [NotBuilt]
    private void UpdateShopBundleEligibility() => NotBuilt.Report();

    [NotBuilt]
    private void CheckForOnBoardingTutorial() => NotBuilt.Report();

    [NotBuilt]
    private void OnEnemyDeath(Enemy enemy) => NotBuilt.Report();

    [NotBuilt]
    private void OnQuestStart(int questId) => NotBuilt.Report();

    [NotBuilt]
    private void OnQuestComplete(int questId) => NotBuilt.Report();
}
