namespace Game;

/// <summary>Gives a second camera the view of the first.</summary>
public sealed class SyncCameraFoV : Component
{
    public GameCamera targetCamera = null!;
    public GameCamera _camera = null!;

    protected override void Frame()
    {
        if (_camera.FieldOfView != targetCamera.FieldOfView)
            _camera.FieldOfView = targetCamera.FieldOfView;
    }
}
