namespace Game;

// Screens that cover a wait.
public partial class UIManager
{
    /// <summary>The loading screen. Without an action nothing shows until the owner runs its <see cref="LoadingController.Started"/>.</summary>
    /// <param name="invokeOnComplete">Runs once the screen has appeared.</param>
    /// <param name="overrideTip">Null keeps the template's own tip.</param>
    /// <param name="place">Where one travels to (see <see cref="JourneyData"/>); without it he stays in this world.</param>
    public LoadingController Loading(Action? invokeOnComplete, string? overrideTip = "", string? place = null)
    {
        var screen = loadingPrefab.Instantiate(OverlayCanvasRect);
        screen.ShowPlace(place ?? ST.GameplayManager.GetWorldSceneName());
        screen.overrideTip = overrideTip;
        if (invokeOnComplete is not null)
        {
            screen.invokeOnComplete = invokeOnComplete;
            Run(screen.Started());
        }
        return screen;
    }

    /// <summary>A window that blocks everything; the caller destroys it.</summary>
    public SceneObject ShowGenericLoading(string? title = "")
    {
        var window = genericBlockerWindowPrefab.Instantiate(OverlayCanvasRect);
        if (title is not null)
            window.text.Text = title;
        return window.Object;
    }
}
