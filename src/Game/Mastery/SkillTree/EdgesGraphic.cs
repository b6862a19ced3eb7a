using System.Numerics;

namespace Game;

/// <summary>Draws all lines between the nodes of the skill tree. Their width doesn't depend on the zoom.</summary>
public class EdgesGraphic : MeshGraphic
{
    public float baseThicknessPixels = 4;

    // SkillTreeView sets these and changes their elements. It then calls Rebuild.
    [NotAuthored] public Vector2[] nodePositions = [];
    [NotAuthored] public List<Edge> edges = [];
    [NotAuthored] public float[] nodeInsets = [];
    [NotAuthored] public List<Color> edgeColors = [];

    private Vector2 _boundsCenter;

    /// <summary>A line from a parent node to its child. Nodes are identified by index.</summary>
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
            Vector2 from = nodePositions[a] - _boundsCenter, to = nodePositions[b] - _boundsCenter, direction = to - from;
            if (direction.LengthSquared() < 1e-10f)
                continue;
            var forward = Vector2.Normalize(direction);
            from += forward * nodeInsets.ElementAtOrDefault(a);
            to -= forward * nodeInsets.ElementAtOrDefault(b);
            if (Vector2.Dot(forward, to - from) > 0.0001f)
                mesh.Line(from, to, width, edgeColors[i]);
        }
    }
}
