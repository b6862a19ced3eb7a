using System.Numerics;

namespace Engine.Desktop;

/// <summary>Converts positions in a rectangle to positions on the screen, in pixels. Y points up.</summary>
internal readonly struct RectSpace
{
    private readonly Vector2 origin, right, up;

    /// <summary>Whether the rectangle is neither rotated nor skewed, so that its edges can be aligned to pixels.</summary>
    public readonly bool IsUpright;

    /// <summary>Number of pixels per unit, at the current size on the screen.</summary>
    public readonly float Scale;

    public RectSpace(RectTransform rect, Canvas canvas)
    {
        if (canvas.Kind != CanvasKind.World)
        {
            var position = rect.Position;
            var scale = rect.Scale;
            var rotation = rect.Rotation;
            origin = new(position.X, position.Y);
            if (rotation is { X: 0, Y: 0, Z: 0 })
            {
                right = new(scale.X, 0);
                up = new(0, scale.Y);
            }
            else
            {
                var x = Vector3.Transform(new(scale.X, 0, 0), rotation);
                var y = Vector3.Transform(new(0, scale.Y, 0), rotation);
                right = new(x.X, x.Y);
                up = new(y.X, y.Y);
            }
        }
        else
        {
            origin = canvas.ToScreen(rect.Position);
            right = canvas.ToScreen(rect.Point(Vector3.UnitX)) - origin;
            up = canvas.ToScreen(rect.Point(Vector3.UnitY)) - origin;
        }
        IsUpright = MathF.Abs(right.Y) < 1e-4f && MathF.Abs(up.X) < 1e-4f && right.X > 0 && up.Y > 0;
        Scale = up.Length();
    }

    public Vector2 this[float x, float y] => origin + right * x + up * y;

    public Vector2 this[Vector2 point] => origin + right * point.X + up * point.Y;
}
