using System.Numerics;

namespace Engine;

/// <summary>Base class of everything that is drawn in its object's rectangle.</summary>
public abstract class Graphic : Component
{
    [Authored] private protected Color color = Color.White;

    /// <summary>Tint. All colors of the graphic are multiplied by it.</summary>
    public virtual Color Color
    {
        get => color;
        set => color = value;
    }

    [NotAuthored]
    public virtual float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Whether the graphic receives clicks. If not, they reach what is behind it.</summary>
    public bool TakesTouches { get; set; }

    /// <summary>Amount of gray, from 0 (full color) to 1 (no color).</summary>
    public float Grayscale { get; set; }

    public RectTransform Rect => (RectTransform)Transform;
}

/// <summary>Lets clicks at some positions pass through a graphic. Implemented by the graphic or by another component of its object.</summary>
public interface ITouchFilter
{
    bool TakesTouch(Vector2 screenPoint);
}

public enum Fill : byte
{
    All,
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,

    /// <summary>Clockwise, starting at the top.</summary>
    Radial,
}

/// <summary>Triangles in the local coordinates of a rectangle.</summary>
public sealed class UiMesh
{
    internal readonly List<(Vector2 Position, Color Color)> Vertices = [];
    internal readonly List<int> Indices = [];

    /// <summary>Size of a screen pixel in units. Multiply by it to get a size that doesn't change when zooming.</summary>
    public float UnitsPerPixel { get; private set; } = 1;

    internal void Clear(float unitsPerPixel)
    {
        Vertices.Clear();
        Indices.Clear();
        UnitsPerPixel = unitsPerPixel;
    }

    public int Vertex(Vector2 position, Color color)
    {
        Vertices.Add((position, color));
        return Vertices.Count - 1;
    }

    public void Triangle(int a, int b, int c)
    {
        Indices.Add(a);
        Indices.Add(b);
        Indices.Add(c);
    }

    public void Line(Vector2 from, Vector2 to, float width, Color color) => Line(from, to, width, color, color);

    public void Line(Vector2 from, Vector2 to, float width, Color fromColor, Color toColor)
    {
        var along = to - from;
        if (along.LengthSquared() < 1e-12f)
            return;
        var side = Vector2.Normalize(new Vector2(-along.Y, along.X)) * (width / 2);
        int first = Vertex(from - side, fromColor);
        Vertex(from + side, fromColor);
        Vertex(to + side, toColor);
        Vertex(to - side, toColor);
        Triangle(first, first + 1, first + 2);
        Triangle(first, first + 2, first + 3);
    }
}
