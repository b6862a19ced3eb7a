using System.Numerics;

namespace Engine.Desktop;

/// <summary>A rectangle's space on the screen: where its origin lies, and how long its axes are in pixels, y up.</summary>
internal readonly struct RectSpace
{
    private readonly Vector2 origin, right, up;

    /// <summary>Neither turned nor slanted: edges can stand on whole pixels.</summary>
    public readonly bool IsUpright;

    /// <summary>Pixels of a unit as the eye sees it now.</summary>
    public readonly float Scale;

    public RectSpace(RectTransform rect, Canvas canvas)
    {
        if (canvas.Kind != CanvasKind.World)
        {
            var position = rect.Position;
            var scale = rect.Scale;
            var turn = rect.Rotation;
            origin = new(position.X, position.Y);
            if (turn is { X: 0, Y: 0, Z: 0 })
                (right, up) = (new(scale.X, 0), new(0, scale.Y));
            else
            {
                var x = Vector3.Transform(new(scale.X, 0, 0), turn);
                var y = Vector3.Transform(new(0, scale.Y, 0), turn);
                (right, up) = (new(x.X, x.Y), new(y.X, y.Y));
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
