namespace Game;

/// <summary>The main menu.</summary>
[NotBuilt]
public partial class MainMenuView : Component
{
    /// <summary>Leaves the start screen.</summary>
    /// <param name="isSkip">At once, without a loading screen.</param>
    [NotBuilt]
    public void StartButtonOnClick(bool isSkip = false) => NotBuilt.Report();

    /// <summary>Looks again whether the button for the quick change of loadouts is shown.</summary>
    [NotBuilt]
    public void ShouldShowQuickSwapButton() => NotBuilt.Report();
}
