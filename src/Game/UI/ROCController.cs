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
            await Later.Milliseconds(100);
        }
        finally
        {
            loadingBlocker.Destroy();
        }
        ST.GameplayManager.ForceUpdateGraph();
        return true;
    }
}
