using System.Numerics;

namespace Game;

/// <summary>
/// Sets up the camera for 3D models in the interface. One unit is as large as a pixel, so that a model appears exactly at the position of its rectangle.
/// </summary>
public sealed class InterfaceEye : Component
{
    /// <summary>Distance of the camera. Must be greater than the depth of the largest model.</summary>
    private const float Distance = 3000;

    protected override void Created() => Fit();

    protected override void LateFrame() => Fit();

    private void Fit()
    {
        var camera = Get<GameCamera>()!;
        (camera.IsOrthographic, camera.OrthographicSize) = (true, Screen.Height / 2);
        camera.Near = 1;
        camera.Far = Distance * 2;
        camera.Focus = Distance;
        Transform.SetPose(new(Screen.Size / 2, -Distance), Quaternion.Identity);
    }
}
