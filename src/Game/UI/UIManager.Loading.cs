namespace Game;

// Screens that cover a wait.
public partial class UIManager
{
    /// <summary>The loading screen. Without an action nothing shows until the owner runs its <see cref="LoadingController.Started"/>.</summary>
    /// <param name="overrideTip">Null keeps the template's own tip.</param>
    [NotBuilt]
    public LoadingController Loading(Action? invokeOnComplete, string? overrideTip = "")
    {
        NotBuilt.Report();
        return loadingPrefab.Instantiate(OverlayCanvasRect);
    }

    /// <summary>A window that blocks everything; the caller destroys it.</summary>
    [NotBuilt]
    public SceneObject ShowGenericLoading(string? title = "")
    {
        NotBuilt.Report();
        return genericBlockerWindowPrefab.Object.Instantiate(OverlayCanvasRect);
    }
}
