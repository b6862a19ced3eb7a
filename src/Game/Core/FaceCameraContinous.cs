namespace Game;

/// <summary>Gives its object the same rotation as the main camera every frame.</summary>
public sealed class FaceCameraContinous : Component
{
    protected override void FirstFrame() => FaceCamera();

    protected override void Frame() => FaceCamera();

    public void FaceCamera()
    {
        if (GameCamera.World.Alive())
            Transform.Rotation = GameCamera.World.Transform.Rotation;
    }
}
