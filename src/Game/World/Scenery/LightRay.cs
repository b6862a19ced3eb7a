using System.Numerics;

namespace Game;

/// <summary>A sunbeam from its object to another place. It grows as the object is scaled up, and has its full length at scale 1.</summary>
public sealed class LightRay : Component
{
    private const float StartWidth = 0.35f, MaxWidth = 0.9f;

    /// <summary>End of the beam: world position in x and z, and height above the ground.</summary>
    public Vector3 to;

    public Color color = Color.Parse("#ffd98a");

    private LineRenderer ray = null!;
    private float shownShare = -1;

    protected override void FirstFrame()
    {
        ray = Object.Add<LineRenderer>();
        ray.Width = StartWidth;
        ray.EndWidth = MaxWidth;
        ray.Additive = true;
        ray.Color = color;
        ray.EndColor = color.WithAlpha(0.7f);
    }

    protected override void Frame()
    {
        float share = Math.Clamp(Transform.Scale.X, 0, 1);
        if (share == shownShare)
            return;
        shownShare = share;
        var end = to + new Vector3(0, Terrain.HeightAt(to), 0);
        ray.SetPoints(Transform.Position, Vector3.Lerp(Transform.Position, end, share < 0.05f ? 0 : share));
    }
}
