namespace Game;

/// <summary>The cameras and what they follow.</summary>
public partial class CameraManager : Component
{
    protected override void Created() => RootManager.cameraManager = this;
}
