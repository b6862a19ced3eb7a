using System.Numerics;

namespace Game;

/// <summary>A sheet before a camera that covers all it sees, however wide the window is.</summary>
public sealed class FillView : Component
{
    protected override void LateFrame()
    {
        if (Transform.Parent?.Object.Get<GameCamera>() is not { } camera || Transform is not RectTransform sheet)
            return;
        float height = 2 * MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * sheet.LocalPosition.Z / sheet.LocalScale.Y;
        sheet.Size = new Vector2(height * camera.Aspect, height);
    }
}
