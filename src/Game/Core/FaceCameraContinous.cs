namespace Game;

/// <summary>Looks along the view of the main camera, always.</summary>
public sealed class FaceCameraContinous : Component
{
    protected override void Started() => FaceCamera();

    protected override void Frame() => FaceCamera();

    public void FaceCamera()
    {
        if (GameCamera.World.Alive())
            Transform.Rotation = GameCamera.World.Transform.Rotation;
    }
}
