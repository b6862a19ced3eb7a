using System.Numerics;

namespace Game;

/// <summary>Looks at the interface's sheet from the front: a thing that stands on a rectangle is drawn right there, one unit as large as a pixel.</summary>
public sealed partial class InterfaceEye : Component
{
    /// <summary>Deep enough for the largest figure.</summary>
    private const float Distance = 3000;

    protected override void Created() => Fit();

    protected override void LateFrame() => Fit();

    private void Fit()
    {
        var eye = Get<GameCamera>()!;
        (eye.IsOrthographic, eye.OrthographicSize) = (true, Screen.Height / 2);
        (eye.Near, eye.Far, eye.Focus) = (1, Distance * 2, Distance);
        Transform.SetPose(new(Screen.Size / 2, -Distance), Quaternion.Identity);
    }
}
