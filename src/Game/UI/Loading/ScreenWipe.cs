using System.Numerics;

namespace Game;

/// <summary>A cover with a round hole, which is as wide as another rectangle. The content of the cover fades out while the hole grows.</summary>
public sealed class ScreenWipe : MeshGraphic
{
    private const int Parts = 64;
    public RectTransform hole = null!;

    /// <summary>Lets clicks pass through the hole.</summary>
    public TouchHole? filter;
    public CanvasGroup? content;

    public Color middle = Color.White;
    public Color edge = Color.Black;
    private float drawn = -1;

    public ScreenWipe() => TakesTouches = true;

    private float Radius => hole.Size.X / 2;

    protected override void LateFrame()
    {
        if (Radius == drawn)
            return;
        drawn = Radius;
        Rebuild();
        if (filter is not null)
            (filter.Center, filter.Radius) = (Rect.ToScreen(Rect.Area.Center), Radius * (Rect.Canvas?.PixelFactor ?? 1));
        if (content is not null)
            content.Alpha = 1 - Radius / 240;
    }

    protected override void Build(UiMesh mesh)
    {
        var area = Rect.Area;
        float inner = Radius, outer = area.Size.Length() / 2 + 10;
        if (inner >= outer)
            return;
        var rim = Color.Lerp(middle, edge, inner / outer);
        for (int i = 0; i <= Parts; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Parts);
            int innerVertex = mesh.Vertex(area.Center + new Vector2(cos, sin) * inner, rim);
            int outerVertex = mesh.Vertex(area.Center + new Vector2(cos, sin) * outer, edge);
            if (i == 0)
                continue;
            mesh.Triangle(innerVertex - 2, outerVertex - 2, outerVertex);
            mesh.Triangle(innerVertex - 2, outerVertex, innerVertex);
        }
    }
}
