namespace Game;

public partial class UIManager
{
    /// <summary>
    /// Creates a loading screen. If <paramref name="invokeOnComplete"/> is null, the caller must run <see cref="LoadingController.Started"/> to show it.
    /// </summary>
    /// <param name="invokeOnComplete">Called when the screen has appeared.</param>
    /// <param name="overrideTip">The tip to show. Null for one of the standard tips, empty for none.</param>
    /// <param name="place">Destination (see <see cref="JourneyData"/>), or null if the hero stays in this world.</param>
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

    /// <summary>Opens a window that blocks all clicks. The caller must destroy it.</summary>
    public SceneObject ShowGenericLoading(string? title = "")
    {
        var window = genericBlockerWindowPrefab.Instantiate(OverlayCanvasRect);
        if (title is not null)
            window.text.Text = title;
        return window.Object;
    }
}
