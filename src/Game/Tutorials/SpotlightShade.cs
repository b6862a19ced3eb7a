using System.Numerics;

namespace Game;

/// <summary>Darkens the screen except for an opening, through which the player can see and click.</summary>
public sealed class SpotlightShade : MeshGraphic, ITouchFilter
{
    /// <summary>
    /// Colors by distance from the opening. The opening has a warm glow at its edge. Even far away from it, the screen isn't completely dark.
    /// </summary>
    private static readonly (float Distance, Color Color)[] shades =
    [
        (0, new(0.34f, 0.15f, 0.04f, 0)),
        (14, new(0.34f, 0.15f, 0.04f, 0.26f)),
        (60, new(0.08f, 0.1f, 0.27f, 0.36f)),
        (300, new(0.02f, 0.07f, 0.25f, 0.47f)),
        (1000, new(0.01f, 0.04f, 0.17f, 0.64f)),
        // Far enough to cover every screen.
        (6000, new(0.01f, 0.04f, 0.17f, 0.66f)),
    ];

    [NotAuthored] public float cornerRadius;

    private RectTransform? opening;
    private Rect hole;

    /// <summary>Moves the opening to a rectangle. Call this again when the rectangle has moved.</summary>
    /// <param name="margin">How far the visible part of the opening extends beyond the rectangle: left, top, right, bottom.</param>
    public void SetHole(RectTransform over, Vector4 margin, float corner)
    {
        opening = over;
        var area = over.ScreenArea;
        Vector2 low = Rect.FromScreen(new(area.X, area.Y)), high = Rect.FromScreen(new(area.X + area.Width, area.Y + area.Height));
        var newHole = new Rect(low.X - margin.X, low.Y - margin.W, high.X - low.X + margin.X + margin.Z, high.Y - low.Y + margin.Y + margin.W);
        if (newHole == hole && corner == cornerRadius)
            return;
        hole = newHole;
        cornerRadius = corner;
        Rebuild();
    }

    public bool TakesTouch(Vector2 screenPoint) => !opening.Alive() || !opening.ContainsScreenPoint(screenPoint);

    protected override void Build(UiMesh mesh)
    {
        var outline = new Opening(hole, cornerRadius);
        int last = -1;
        for (int point = 0; point < Opening.Points; point++)
        {
            int first = -1;
            foreach (var (distance, color) in shades)
            {
                int vertex = mesh.Vertex(outline.At(point, distance), color);
                first = first < 0 ? vertex : first;
            }
            for (int i = 0; last >= 0 && i + 1 < shades.Length; i++)
            {
                mesh.Triangle(last + i, last + i + 1, first + i + 1);
                mesh.Triangle(last + i, first + i + 1, first + i);
            }
            last = first;
        }
    }
}
