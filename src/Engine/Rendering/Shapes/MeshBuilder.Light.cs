using System.Numerics;

namespace Engine;

/// <summary>What the light on a body depends on: its height, and the shapes of all its meshes.</summary>
public sealed class BodyLight
{
    private static readonly Vector3 footTone = new(0.68f, 0.65f, 0.82f), topTone = new(1.08f, 1.06f, 1);

    /// <param name="below">The light of the body that wears the parts, or null.</param>
    internal BodyLight(IEnumerable<MeshBuilder> parts, BodyLight? below)
    {
        foreach (var part in parts)
            part.AddTo(this);
        if (below is null)
            return;
        Foot = below.Foot;
        Top = below.Top;
        Volumes.AddRange(below.Volumes);
    }

    internal float Foot { get; set; } = float.MaxValue;

    internal float Top { get; set; } = float.MinValue;

    internal float Height => MathF.Max(Top - Foot, 0.01f);

    internal List<ShapeVolume> Volumes { get; } = [];

    /// <summary>Returns the tint at a height: cool and dark at the feet, warm and bright at the head.</summary>
    internal Vector3 ToneAt(float height)
    {
        float progress = Math.Clamp((height - Foot) / Height / 0.62f, 0, 1);
        return Vector3.Lerp(footTone, topTone, progress * progress * (3 - 2 * progress));
    }
}

// Paints light and shade on shapes when they are built, so that they cost nothing during the game.
public sealed partial class MeshBuilder
{
    /// <summary>Distances in units at which neighboring shapes darken a surface, for a body with the height `ReachHeight`.</summary>
    private const float Near = 0.06f, Far = 0.17f, ReachHeight = 1.3f;

    private static readonly Vector3 foldTone = new(0.6f, 0.47f, 0.58f);

    private readonly List<(int First, float Softness, ShapeVolume Volume)> shapes = [];

    /// <summary>How rounded a shape looks: 0 shows its flat faces, 1 hides them.</summary>
    public float Softness { get; set; }

    /// <summary>Edges of soft shapes are only rounded if the dot product of the normals of their faces is greater than this.</summary>
    public float Edge { get; set; } = 0.25f;

    /// <summary>
    /// Makes feet cool and dark and heads warm and bright, and adds shade in folds such as necks, armpits and the roots of horns. Small details on a surface
    /// and glowing colors don't change.
    /// </summary>
    private void PaintLight(BodyLight light)
    {
        float size = Math.Clamp(light.Height, 0.3f, 1.7f) / ReachHeight;
        var cache = new Dictionary<(int, int, int), float>();
        for (int s = 0; s < shapes.Count; s++)
        {
            int first = shapes[s].First, last = s + 1 < shapes.Count ? shapes[s + 1].First : positions.Count;
            if (first == last || !outlined[first])
                continue;
            cache.Clear();
            var own = shapes[s].Volume;
            for (int i = first; i < last; i++)
            {
                var color = colors[i];
                if (Glows(color))
                    continue;
                if (!cache.TryGetValue(Key(positions[i]), out float fold))
                    cache[Key(positions[i])] = fold = FoldAt(positions[i], normals[i], own, light.Volumes, size);
                var tone = light.ToneAt(positions[i].Y) * Vector3.Lerp(Vector3.One, foldTone, fold);
                colors[i] = new(MathF.Min(color.R * tone.X, 1), MathF.Min(color.G * tone.Y, 1), MathF.Min(color.B * tone.Z, 1), color.A);
            }
        }
    }

    private static float FoldAt(Vector3 at, Vector3 normal, ShapeVolume own, List<ShapeVolume> volumes, float size)
    {
        float nearOffset = Near * size, farOffset = Far * size, nearDistance = nearOffset, farDistance = farOffset;
        foreach (var volume in volumes)
            if (volume != own && volume.MayTouch(at, farOffset * 2))
            {
                nearDistance = MathF.Min(nearDistance, volume.Distance(at + normal * nearOffset));
                farDistance = MathF.Min(farDistance, volume.Distance(at + normal * farOffset));
            }
        return 0.45f * (1 - MathF.Max(nearDistance, 0) / nearOffset) + 0.55f * (1 - MathF.Max(farDistance, 0) / farOffset);
    }

    internal void AddTo(BodyLight light)
    {
        foreach (var position in positions)
        {
            light.Foot = MathF.Min(light.Foot, position.Y);
            light.Top = MathF.Max(light.Top, position.Y);
        }
        light.Volumes.AddRange(shapes.Where(s => s.Volume.Kind != VolumeKind.None).Select(s => s.Volume));
    }

    private void Begin(ShapeVolume volume) => shapes.Add((positions.Count, Softness, Outlined && !Glows(Color) ? volume : new(VolumeKind.None)));

    /// <summary>Blends the normals of soft shapes with those of the adjacent faces.</summary>
    private void RoundFaces()
    {
        if (shapes.TrueForAll(s => s.Softness <= 0))
            return;
        var heads = new Dictionary<(int, int, int), int>();
        var flatNormals = normals.ToArray();
        var others = new int[flatNormals.Length];
        for (int s = 0; s < shapes.Count; s++)
        {
            int first = shapes[s].First, last = s + 1 < shapes.Count ? shapes[s + 1].First : flatNormals.Length;
            float softness = shapes[s].Softness;
            if (softness <= 0)
                continue;
            heads.Clear();
            for (int i = first; i < last; i++)
            {
                others[i] = heads.GetValueOrDefault(Key(positions[i]), -1);
                heads[Key(positions[i])] = i;
            }
            for (int i = first; i < last; i++)
            {
                var sum = Vector3.Zero;
                for (int other = heads[Key(positions[i])]; other >= 0; other = others[other])
                    if (Vector3.Dot(flatNormals[other], flatNormals[i]) > Edge)
                        sum += flatNormals[other];
                normals[i] = Vector3.Lerp(flatNormals[i], sum.Unit(), softness).Unit();
            }
        }
    }

    private static bool Glows(Color color) => MathF.Max(color.R, MathF.Max(color.G, color.B)) > 1;

    private static (int, int, int) Key(Vector3 p) => ((int)MathF.Round(p.X * 500), (int)MathF.Round(p.Y * 500), (int)MathF.Round(p.Z * 500));
}
