namespace Game;

/// <summary>A short blocking pause.</summary>
public partial class ROCController : Component
{
    /// <summary>The blocking window while the pause runs.</summary>
    [NotAuthored] public SceneObject? loadingBlocker;

    public async Task<bool> StartRoc()
    {
        loadingBlocker = ST.UIManager.ShowGenericLoading(null);
        try
        {
            ST.UIManager.joyStick?.OnPointerUp();
            ST.AudioManager.StopMusic();
            var pause = new TaskCompletionSource();
            this.CallAfter(pause.SetResult, 0.1f);
            await pause.Task;
        }
        finally
        {
            loadingBlocker.Destroy();
        }
        ST.GameplayManager.ForceUpdateGraph();
        return true;
    }
}
