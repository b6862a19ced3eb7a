namespace Game;

// One operation for every screen.
public partial class UIManager
{
    /// <summary>Loads a screen while touches are blocked, and hands it on.</summary>
    private void OpenScreen<T>(string key, RectTransform canvas, Action<T>? setUp = null) where T : Component
    {
        Open().Forget();

        async Task Open()
        {
            if (await OpenTemplate<T>(key, canvas) is { } screen)
                setUp?.Invoke(screen);
        }
    }

    /// <summary>The shop of gems.</summary>
    public void GemsPopUp() => gemsPopUpPrefab?.Instantiate(OverlayCanvasRect);

    /// <summary>The link to the community's chat.</summary>
    [NotBuilt]
    public void OpenDiscordMenu() => NotBuilt.Report();

    [NotBuilt]
    public void OpenHeroPassPanel() => NotBuilt.Report();

    [NotBuilt]
    public void OpenHeroPassPopUp(HeroPassType passType, Action? onClose) => NotBuilt.Report();

    [NotBuilt]
    public void OpenCharStatsWindow() => NotBuilt.Report();

    /// <summary>Where tomes for talent points are bought.</summary>
    [NotBuilt]
    public void OpenTomeOfKnowledgePopUp() => NotBuilt.Report();

    /// <summary>The talents of any mastery, to look at.</summary>
    public async void ViewTalents(WeaponMasteryType mastery) =>
        (await OpenTemplate<TalentsPopUp>("TalentsPopUp", OverlayCanvasRect))?.SetUp(mastery);

    /// <summary>The action runs only after the player has typed the required text.</summary>
    public void ShowGenericImportantConfirmation(string description, string requiredText, Action onConfirm) =>
        OpenScreen<GenericImportantConfirmationPopUpController>("GenericImportantConfirmation", OverlayCanvasRect, p => p.SetUp(description, requiredText, onConfirm));
}
