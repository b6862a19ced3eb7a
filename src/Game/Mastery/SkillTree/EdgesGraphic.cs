using System.Numerics;

namespace Game;

/// <summary>All lines of the tree as one picture. They keep their width on the screen.</summary>
public partial class EdgesGraphic : MeshGraphic
{
    public float baseThicknessPixels = 4;

    // Shared with the screen, which changes them in place.
    [NotAuthored] public Vector2[] nodePositions = [];
    [NotAuthored] public List<Edge> edges = [];
    [NotAuthored] public float[] nodeInsets = [];
    [NotAuthored] public List<Color> edgeColors = [];

    private Vector2 _boundsCenter;

    /// <summary>From parent to child, by their places in the tree.</summary>
    public readonly record struct Edge(int a, int b);

    public void SetContentBounds(Rect bounds)
    {
        Rect.Anchor = Anchor.Center;
        Rect.AnchoredPosition = _boundsCenter = bounds.Center;
        Rect.Size = new(bounds.Width + 200, bounds.Height + 200);
        Rebuild();
    }

    protected override void Build(UiMesh mesh)
    {
        float width = baseThicknessPixels * mesh.UnitsPerPixel;
        for (int i = 0; i < edges.Count; i++)
        {
            var (a, b) = edges[i];
            if (a < 0 || b < 0 || a >= nodePositions.Length || b >= nodePositions.Length)
                continue;
            Vector2 from = nodePositions[a] - _boundsCenter, to = nodePositions[b] - _boundsCenter, way = to - from;
            if (way.LengthSquared() < 1e-10f)
                continue;
            var ahead = Vector2.Normalize(way);
            from += ahead * nodeInsets.ElementAtOrDefault(a);
            to -= ahead * nodeInsets.ElementAtOrDefault(b);
            if (Vector2.Dot(ahead, to - from) > 0.0001f)
                mesh.Line(from, to, width, edgeColors[i]);
        }
    }
}
