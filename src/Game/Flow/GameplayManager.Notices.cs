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

    /// <summary>The onboarding after the first mastery level.</summary>
    [NotBuilt]
    private void RunMasteryLevelUpSequence() => NotBuilt.Report();

    /// <summary>Reminds of the chests that are full again.</summary>
    [NotBuilt]
    private void DailyChestNotification() => NotBuilt.Report();

    [NotBuilt]
    private void OnQuestStart(int questId) => NotBuilt.Report();

    [NotBuilt]
    private void OnQuestComplete(int questId) => NotBuilt.Report();
}
