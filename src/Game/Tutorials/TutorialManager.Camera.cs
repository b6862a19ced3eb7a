namespace Game;

// Shows what a step is about from closer up. The camera returns when the step has ended, however it ends.
public partial class TutorialManager
{
    private void MoveCamera(TutorialData step)
    {
        if (step.zoom != 1)
            ST.CameraManager.Zoom(step.zoom, 0.75f);
        if (step.pan is not var (delay, _))
            return;
        ST.CameraManager.SmoothCamera(true);
        // Otherwise the hero would run on while the player can't see him.
        ST.UIManager.joyStick.OrNull()?.OnPointerUp();
        FollowAfter(delay, step.FindTarget);
    }

    private void ReturnCamera(TutorialData step)
    {
        if (step.zoom != 1)
            ST.CameraManager.ResetZoom(0.5f);
        // The next step may already move the camera on.
        if (step.pan is not var (_, delay) || activeTutorialSequence is [_, { pan: not null }, ..])
            return;
        ST.CameraManager.SmoothCamera(false);
        FollowAfter(delay, static () => ST.Hero?.Transform);
    }

    /// <summary>Makes the camera follow a target after a delay, if it still exists by then. A new call replaces one that is still waiting.</summary>
    private void FollowAfter(float seconds, Func<Transform?> target) => this.OnceSoon(() =>
    {
        if (target().OrNull() is { } place)
            ST.CameraManager.BindCurrentCameraTo(place);
    }, seconds);
}
