namespace Game;

/// <summary>Turns its object toward the main camera when it appears. Call <see cref="UpdateBillboard"/> to repeat this later.</summary>
public sealed class FaceCamera : Component
{
    protected override void Created() => UpdateBillboard();

    protected override void FirstFrame() => UpdateBillboard();

    protected override void BecameVisible() => UpdateBillboard();

    /// <summary>Gives the object the same rotation as the main camera.</summary>
    public void UpdateBillboard()
    {
        if (GameCamera.World.Alive())
            Transform.Rotation = GameCamera.World.Transform.Rotation;
    }
}
