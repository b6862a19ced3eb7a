using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Gathers the shapes that everything is made of into one flat-shaded mesh. The front of a triangle is where cross(b − a, c − a) points.
/// The colour of a shape can run into a second one (<see cref="EndColor"/>), and every face differs a little.
/// </summary>
public sealed partial class MeshBuilder
{
    private readonly List<Vector3> positions = [];
    private readonly List<Vector3> normals = [];
    private readonly List<Color> colors = [];
    private readonly List<byte> bones = [];
    private readonly List<bool> outlined = [];
    private readonly List<Paint> paints = [];
    private readonly List<byte> sways = [];
    private uint noise = 12345;

    public Color Color { get; set; } = Color.White;

    /// <summary>What the colour runs into towards a limb's end, a ball's or box's foot, a lathe's last ring; none leaves it plain.</summary>
    public Color? EndColor { get; set; }

    /// <summary>How much the brightness of faces differs.</summary>
    public float Variety { get; set; } = 0.045f;

    /// <summary>Off for small things on a surface (eyes, buttons): an outline would drown them.</summary>
    public bool Outlined { get; set; } = true;

    /// <summary>The bone that following shapes hang on.</summary>
    public int Bone { get; set; }

    /// <summary>The strokes on following shapes.</summary>
    public Paint Paint { get; set; }

    /// <summary>How much the wind moves what stands one unit high.</summary>
    public float Sway { get; set; }

    /// <summary>Applied to following shapes.</summary>
    public Matrix4x4 Place { get; set; } = Matrix4x4.Identity;

    /// <summary>One face; it is turned so that its front looks away from a point inside.</summary>
    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 inside, float shadeA = 0, float shadeB = 0, float shadeC = 0)
    {
        var normal = Vector3.Cross(b - a, c - a);
        if (Vector3.Dot(normal, (a + b + c) / 3 - inside) < 0)
        {
            (b, c) = (c, b);
            (shadeB, shadeC) = (shadeC, shadeB);
        }
        Face(a, b, c, shadeA, shadeB, shadeC, Vary());
    }

    /// <summary>Four corners in turn around a flat face.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 inside, float shadeAB = 0, float shadeCD = 0)
    {
        uint before = noise;
        Triangle(a, b, c, inside, shadeAB, shadeAB, shadeCD);
        uint after = noise;
        noise = before;
        Triangle(a, c, d, inside, shadeAB, shadeCD, shadeCD);
        noise = after;
    }

    /// <param name="roundness">The normal at a place of the shape, for what light must not show as faces.</param>
    private void Face(Vector3 a, Vector3 b, Vector3 c, float shadeA, float shadeB, float shadeC, float brightness, Func<Vector3, Vector3>? roundness = null)
    {
        var (roundA, roundB, roundC) = roundness is null ? default : (Round(a), Round(b), Round(c));
        (a, b, c) = (Vector3.Transform(a, Place), Vector3.Transform(b, Place), Vector3.Transform(c, Place));
        if (Place.GetDeterminant() < 0)
        {
            (b, c) = (c, b);
            (roundB, roundC) = (roundC, roundB);
            (shadeB, shadeC) = (shadeC, shadeB);
        }
        var normal = Vector3.Cross(b - a, c - a);
        if (normal.LengthSquared() < 1e-14f)
            return;
        normal = Vector3.Normalize(normal);
        Add(a, roundness is null ? normal : roundA, shadeA);
        Add(b, roundness is null ? normal : roundB, shadeB);
        Add(c, roundness is null ? normal : roundC, shadeC);

        Vector3 Round(Vector3 at) => Vector3.TransformNormal(roundness(at), Place).Unit();

        void Add(Vector3 position, Vector3 normal, float shade)
        {
            positions.Add(position);
            normals.Add(normal);
            paints.Add(Paint);
            sways.Add((byte)Math.Clamp(position.Y * Sway * 255, 0, 255));
            var color = EndColor is { } end ? Color.Lerp(Color, end, shade) : Color;
            colors.Add((color * brightness).WithAlpha(color.A));
            bones.Add((byte)Bone);
            outlined.Add(Outlined && Paint is not (Paint.Leaf or Paint.Grass));
        }
    }

    /// <summary>The same at every start, so that pictures can be compared.</summary>
    private float Vary()
    {
        noise = noise * 1664525 + 1013904223;
        return 1 + ((noise >> 8) / (float)(1 << 24) * 2 - 1) * Variety;
    }

    /// <param name="light">What paints a body's light on it.</param>
    public Mesh Build(string name, bool withBones = false, BodyLight? light = null)
    {
        bool hasOutline = outlined.Contains(true);
        var smooth = new Dictionary<(int, int, int), Vector3>(hasOutline ? positions.Count / 3 : 0);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (int i = 0; i < positions.Count; i++)
        {
            if (hasOutline)
                CollectionsMarshal.GetValueRefOrAddDefault(smooth, Key(positions[i]), out _) += normals[i];
            (min, max) = (Vector3.Min(min, positions[i]), Vector3.Max(max, positions[i]));
        }
        RoundFaces();
        if (light is not null)
            PaintLight(light);
        var smoothNormals = new MeshNormal[positions.Count];
        for (int i = 0; i < smoothNormals.Length; i++)
            smoothNormals[i] = !outlined[i] ? Vector3.Zero : smooth[Key(positions[i])].Unit() is var unit && unit != Vector3.Zero ? unit : normals[i];
        bool isPainted = paints.Exists(static paint => paint != Paint.None) || sways.Exists(static sway => sway > 0);
        // Leaves come last: they are drawn apart from the rest.
        int[]? order = paints.Contains(Paint.Leaf) ? [.. Enumerable.Range(0, positions.Count).OrderBy(i => paints[i] == Paint.Leaf)] : null;
        return new(name)
        {
            Positions = Ordered(positions),
            Normals = Ordered(normals.ConvertAll(static normal => (MeshNormal)normal)),
            SmoothNormals = Ordered(smoothNormals),
            Colors = Ordered(colors),
            Paints = isPainted ? Ordered(paints) : null,
            Sways = isPainted ? Ordered(sways) : null,
            Bones = withBones ? Ordered(bones) : null,
            Bounds = positions.Count == 0 ? default : Bounds.Between(min, max),
        };

        T[] Ordered<T>(IReadOnlyList<T> values) => order is null ? [.. values] : Array.ConvertAll(order, i => values[i]);
    }
}
