using System.Numerics;

namespace Game;

/// <summary>Resizes a rectangle in front of a camera so that it fills the camera's view.</summary>
public sealed class FillView : Component
{
    protected override void LateFrame()
    {
        if (Transform.Parent?.Object.Get<GameCamera>() is not { } camera || Transform is not RectTransform rect)
            return;
        float height = 2 * MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * rect.LocalPosition.Z / rect.LocalScale.Y;
        rect.Size = new Vector2(height * camera.Aspect, height);
    }
}
