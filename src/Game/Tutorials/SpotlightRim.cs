namespace Game;

/// <summary>The outline of a tutorial's cut-out: brass on wood, with a halo. Rings expand from it to attract attention.</summary>
public sealed class SpotlightRim : MeshGraphic
{
    private const float RingSeconds = 1.1f, RingDistance = 52;
    private static readonly Color brass = new(1, 0.82f, 0.48f), wood = new(0.42f, 0.24f, 0.09f), halo = new(1, 0.71f, 0.35f, 0.34f);

    [NotAuthored] public float cornerRadius;

    protected override void LateFrame() => Rebuild();

    protected override void Build(UiMesh mesh)
    {
        var outline = new Opening(Rect.Area, cornerRadius);
        Band(-22, 0, halo.WithAlpha(0), halo);
        Band(0, 22, halo, halo.WithAlpha(0));
        Band(-3.5f, 3.5f, wood, wood);
        Band(-2.2f, 2.2f, brass, brass);
        float progress = (float)(Time.RealNow % RingSeconds / RingSeconds), at = RingDistance * Ease.OutQuad.At(progress);
        var ring = brass.WithAlpha(0.8f * (1 - progress));
        Band(at, at + 3, ring, ring);

        void Band(float from, float to, Color inner, Color outer)
        {
            int last = -1;
            for (int point = 0; point < Opening.Points; point++)
            {
                int innerVertex = mesh.Vertex(outline.At(point, from), inner);
                mesh.Vertex(outline.At(point, to), outer);
                if (last >= 0)
                {
                    mesh.Triangle(last, last + 1, innerVertex + 1);
                    mesh.Triangle(last, innerVertex + 1, innerVertex);
                }
                last = innerVertex;
            }
        }
    }
}
