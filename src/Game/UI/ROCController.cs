namespace Game;

/// <summary>Blocks all clicks for a tenth of a second, and stops the hero and the music.</summary>
public class ROCController : Component
{
    /// <summary>The window that blocks the game.</summary>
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
