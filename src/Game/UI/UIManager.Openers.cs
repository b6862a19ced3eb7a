namespace Game;

// One operation for every screen.
public partial class UIManager
{
    /// <summary>The shop of gems.</summary>
    public void GemsPopUp() => gemsPopUpPrefab?.Instantiate(OverlayCanvasRect);

    /// <summary>The link to the community's chat.</summary>
    [NotBuilt]
    public void OpenDiscordMenu() => NotBuilt.Report();

    [NotBuilt]
    public void OpenHeroPassPanel() => NotBuilt.Report();

    [NotBuilt]
    public void OpenHeroPassPopUp(HeroPassType passType, Action? onClose) => NotBuilt.Report();

    /// <summary>The action runs only after the player has typed the required text.</summary>
    [NotBuilt]
    public void ShowGenericImportantConfirmation(string description, string requiredText, Action onConfirm) => NotBuilt.Report();

    /// <summary>Shows what was received; it grants nothing.</summary>
    /// <param name="justCurrencyAnimation">Only lets the currencies fly in.</param>
    [NotBuilt]
    public GainedRewardsDisplayer? RewardsClaimed(RewardCollection rewardCollection, bool justCurrencyAnimation)
    {
        NotBuilt.Report();
        return null;
    }
}
