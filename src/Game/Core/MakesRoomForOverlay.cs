using System.Numerics;

namespace Game;

/// <summary>Leaves the middle to what lies over the picture, as far as the window has room beside it.</summary>
public sealed class MakesRoomForOverlay : Component
{
    /// <summary>Where it stands in a wide window.</summary>
    public Vector3 wide;

    private Vector3 narrow;

    protected override void Created() => narrow = Transform.LocalPosition;

    protected override void Frame()
    {
        const float high = 0.6f, low = 1.6f;
        if (GameCamera.World is not { } camera)
            return;
        var place = Vector3.Lerp(narrow, wide, Maths.Clamp01((camera.Aspect - high) / (low - high)));
        if (Transform.LocalPosition != place)
            Transform.LocalPosition = place;
    }
}
