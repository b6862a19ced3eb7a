namespace Game;

/// <summary>Turns its object to the viewer when it appears; whoever moves it asks anew.</summary>
public sealed class FaceCamera : Component
{
    protected override void Created() => UpdateBillboard();

    protected override void Started() => UpdateBillboard();

    protected override void BecameVisible() => UpdateBillboard();

    /// <summary>Looks along the view of the main camera.</summary>
    public void UpdateBillboard()
    {
        if (GameCamera.World.Alive())
            Transform.Rotation = GameCamera.World.Transform.Rotation;
    }
}
