namespace Game;

/// <summary>Not used by the game: keeps the field of view of one camera equal to that of another.</summary>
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
