using System.Numerics;

namespace Game;

/// <summary>A ray of the sun from here to another place. It grows with its object, so whatever enlarges that sends the ray on its way.</summary>
public sealed class LightRay : Component
{
    private const float Thin = 0.35f, Wide = 0.9f;

    /// <summary>x and z of the world, and between them the height above the land there.</summary>
    public Vector3 to;

    public Color color = Color.Parse("#ffd98a");

    private LineRenderer ray = null!;
    private float shown = -1;

    protected override void Started()
    {
        ray = Object.Add<LineRenderer>();
        (ray.Width, ray.EndWidth, ray.Additive, ray.Color, ray.EndColor) = (Thin, Wide, true, color, color.WithAlpha(0.7f));
    }

    protected override void Frame()
    {
        float share = Math.Clamp(Transform.Scale.X, 0, 1);
        if (share == shown)
            return;
        shown = share;
        var end = to + new Vector3(0, Terrain.HeightAt(to), 0);
        ray.SetPoints(Transform.Position, Vector3.Lerp(Transform.Position, end, share < 0.05f ? 0 : share));
    }
}
