using System.Numerics;

namespace Engine;

/// <summary>Something that is drawn in its object's rectangle.</summary>
public abstract class Graphic : Component
{
    [Authored] private protected Color color = Color.White;

    /// <summary>Multiplies the picture.</summary>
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

    /// <summary>Touches end here instead of going on to what lies behind.</summary>
    public bool TakesTouches { get; set; }

    /// <summary>0 = in colour, 1 = grey.</summary>
    public float Grayscale { get; set; }

    public RectTransform Rect => (RectTransform)Transform;
}

/// <summary>Takes touches without showing anything: a blocker, or a large target for a small picture.</summary>
public sealed class TouchArea : Graphic
{
    public TouchArea() => TakesTouches = true;
}

/// <summary>
/// Here the interface's 3D models are drawn: over what stands before it on its canvas, under what follows.
/// Without one they stand behind the whole canvas of <see cref="CanvasOrder.Main3D"/>.
/// </summary>
public sealed class ModelStage : Graphic
{
    internal static readonly List<ModelStage> Shown = [];

    protected override void Activated() => Shown.Add(this);

    protected override void Deactivated() => Shown.Remove(this);
}

/// <summary>Lets single touches through a graphic that else takes them: the graphic itself, or a component beside it.</summary>
public interface ITouchFilter
{
    bool TakesTouch(Vector2 screenPoint);
}

/// <summary>Touches reach what is behind through a round hole that can grow.</summary>
public sealed class TouchHole : Component, ITouchFilter
{
    /// <summary>Centre on the screen, in pixels.</summary>
    [NotAuthored]
    public Vector2 Center { get; set; }

    /// <summary>In pixels; 0 = closed.</summary>
    [NotAuthored]
    public float Radius { get; set; }

    public bool TakesTouch(Vector2 screenPoint) => Vector2.Distance(screenPoint, Center) > Radius;
}

public enum Fill : byte
{
    All,
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,

    /// <summary>From the top, clockwise.</summary>
    Radial,
}

/// <summary>A picture, panel or plain rectangle.</summary>
public sealed class Image : Graphic
{
    [Authored] private Sprite? sprite;
    [Authored] private float fillAmount = 1;

    public Image() => TakesTouches = true;

    /// <summary>What is shown; nothing = a plain rectangle in the colour.</summary>
    public Sprite? Sprite
    {
        get => sprite;
        set => sprite = value;
    }

    /// <summary>A panel recipe of the theme.</summary>
    public string Panel
    {
        get => sprite?.Kind == SpriteKind.Panel ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Panel(value);
    }

    /// <summary>An icon of the theme or of the icon set, with a shade if wanted: "Sword", "Sword:gold".</summary>
    public string Icon
    {
        get => sprite?.Kind == SpriteKind.Icon ? sprite.Name : "";
        set => sprite = value.Length == 0 ? null : Sprite.Icon(value);
    }

    /// <summary>The part of the picture that is shown: x, y, width, height in 0..1 from the bottom left. Outside the edge pixels repeat.</summary>
    public Vector4 Part { get; set; } = new(0, 0, 1, 1);

    public Fill Fill { get; set; }

    /// <summary>How much of the picture is shown, 0..1.</summary>
    public float FillAmount
    {
        get => fillAmount;
        set => fillAmount = Math.Clamp(value, 0, 1);
    }

    /// <summary>Properties by name, of this image alone. "_ShineLocation" lets a light run over the picture from above (0) to below (1).</summary>
    public Material Material => OwnMaterial ??= new();

    internal Material? OwnMaterial { get; private set; }

    /// <summary>Adds its light to what is behind.</summary>
    public bool Additive { get; set; }

    public bool KeepAspect { get; set; } = true;

    /// <summary>Width in units; 0 = none.</summary>
    public float Outline { get; set; }

    public Color OutlineColor { get; set; } = Color.Black;
}

/// <summary>Draws what its owner builds from triangles with colours; clipped by masks like everything else.</summary>
public abstract class MeshGraphic : Graphic
{
    private readonly UiMesh mesh = new();
    private bool changed = true;
    private float builtFor;

    /// <summary>Builds the picture anew before it is drawn again.</summary>
    public void Rebuild() => changed = true;

    protected abstract void Build(UiMesh mesh);

    /// <param name="unitsPerPixel">The present zoom; lines keep their pixels by it.</param>
    internal UiMesh Built(float unitsPerPixel)
    {
        if (!changed && MathF.Abs(builtFor - unitsPerPixel) < unitsPerPixel * 0.001f)
            return mesh;
        (changed, builtFor) = (false, unitsPerPixel);
        mesh.Clear(unitsPerPixel);
        Lifecycle.Call(this, static c => ((MeshGraphic)c).Build(((MeshGraphic)c).mesh));
        return mesh;
    }
}

/// <summary>Triangles in a rectangle's own space.</summary>
public sealed class UiMesh
{
    internal readonly List<(Vector2 Position, Color Color)> Vertices = [];
    internal readonly List<int> Indices = [];

    /// <summary>Size of a screen pixel in units: multiply by it what shall not grow with the zoom.</summary>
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
