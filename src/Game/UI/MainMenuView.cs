namespace Game;

/// <summary>The main menu.</summary>
[NotBuilt]
public partial class MainMenuView : Component
{
    /// <summary>Leaves the start screen.</summary>
    /// <param name="isSkip">At once, without a loading screen.</param>
    [NotBuilt]
    public void StartButtonOnClick(bool isSkip = false) => NotBuilt.Report();
}
