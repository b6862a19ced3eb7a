using System.Numerics;

namespace Game;

/// <summary>A dark sheet with a soft-edged opening, through which one sees and touches what is behind.</summary>
public sealed class CutOutShade : MeshGraphic, ITouchFilter
{
    private const int CornerParts = 8;

    /// <summary>Far enough to lie beyond every screen.</summary>
    private const float FarAway = 6000;

    public float cornerRadius = 36;

    /// <summary>Width of the edge over which the dark sets in.</summary>
    public float softness = 26;

    private RectTransform? opening;
    private Rect hole;

    /// <summary>Opens the sheet over a rectangle, and for the eye a margin further; to be called again when that has moved.</summary>
    /// <param name="margin">Left, top, right, bottom.</param>
    public void SetHole(RectTransform over, Vector4 margin)
    {
        opening = over;
        var seen = over.ScreenArea;
        Vector2 low = Rect.FromScreen(new(seen.X, seen.Y)), high = Rect.FromScreen(new(seen.X + seen.Width, seen.Y + seen.Height));
        var now = new Rect(low.X - margin.X, low.Y - margin.W, high.X - low.X + margin.X + margin.Z, high.Y - low.Y + margin.Y + margin.W);
        if (now == hole)
            return;
        hole = now;
        Rebuild();
    }

    public bool TakesTouch(Vector2 screenPoint) => !opening.Alive() || !opening.ContainsScreenPoint(screenPoint);

    protected override void Build(UiMesh mesh)
    {
        var middle = hole.Center;
        float radius = Math.Min(cornerRadius, Math.Min(hole.Width, hole.Height) / 2);
        var straight = new Vector2(hole.Width, hole.Height) / 2 - new Vector2(radius);
        int last = -1;
        for (int corner = 0; corner <= 4; corner++)
            for (int part = 0; part <= (corner == 4 ? 0 : CornerParts); part++)
            {
                var (sin, cos) = MathF.SinCos((corner + part / (float)CornerParts) * MathF.PI / 2);
                var side = new Vector2(corner is 0 or 3 or 4 ? 1 : -1, corner is 0 or 1 or 4 ? 1 : -1);
                var outward = new Vector2(cos, sin);
                var edge = straight * side + outward * radius;
                var full = edge + outward * softness;
                int inner = mesh.Vertex(middle + edge, new(0, 0, 0, 0));
                mesh.Vertex(middle + full, Color.Black);
                mesh.Vertex(middle + side * FarAway, Color.Black);
                if (last >= 0)
                {
                    Band(last, inner);
                    Band(last + 1, inner + 1);
                }
                last = inner;
            }

        void Band(int from, int to)
        {
            mesh.Triangle(from, from + 1, to + 1);
            mesh.Triangle(from, to + 1, to);
        }
    }
}
