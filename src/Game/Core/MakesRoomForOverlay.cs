using System.Numerics;

namespace Game;

/// <summary>Moves an object away from the center of a wide window, where UI elements would cover it.</summary>
public sealed class MakesRoomForOverlay : Component
{
    /// <summary>Position of the object in a wide window.</summary>
    public Vector3 wide;

    private Vector3 narrow;

    protected override void Created() => narrow = Transform.LocalPosition;

    protected override void Frame()
    {
        const float narrowAspect = 0.6f, wideAspect = 1.6f;
        if (GameCamera.World is not { } camera)
            return;
        var position = Vector3.Lerp(narrow, wide, Maths.Clamp01((camera.Aspect - narrowAspect) / (wideAspect - narrowAspect)));
        if (Transform.LocalPosition != position)
            Transform.LocalPosition = position;
    }
}
