using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Builds a flat-shaded mesh from simple shapes. The front of a triangle is the side that cross(b − a, c − a) points to. The color of a shape can blend into a
/// second one (<see cref="EndColor"/>), and the brightness of each face varies slightly.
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

    /// <summary>
    /// The color at the end of a limb, the bottom of a ball or box, or the last ring of a lathe. The shape blends from <see cref="Color"/> to it. Null for a
    /// single color.
    /// </summary>
    public Color? EndColor { get; set; }

    /// <summary>Maximum random change in the brightness of a face, as a fraction.</summary>
    public float Variety { get; set; } = 0.045f;

    /// <summary>
    /// Whether the following shapes have an outline. Turn it off for small details on a surface, such as eyes and buttons, because an outline would hide them.
    /// </summary>
    public bool Outlined { get; set; } = true;

    /// <summary>Index of the bone that the following shapes belong to.</summary>
    public int Bone { get; set; }

    /// <summary>Brushstrokes on the following shapes.</summary>
    public Paint Paint { get; set; }

    /// <summary>How strongly the wind moves the following shapes at a height of one unit.</summary>
    public float Sway { get; set; }

    /// <summary>Transformation of the following shapes.</summary>
    public Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    /// <summary>Adds a triangle whose front faces away from a point inside the shape.</summary>
    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 innerPoint, float shadeA = 0, float shadeB = 0, float shadeC = 0)
    {
        var normal = Vector3.Cross(b - a, c - a);
        if (Vector3.Dot(normal, (a + b + c) / 3 - innerPoint) < 0)
        {
            (b, c) = (c, b);
            (shadeB, shadeC) = (shadeC, shadeB);
        }
        Face(a, b, c, shadeA, shadeB, shadeC, Vary());
    }

    /// <summary>Adds a flat face with four corners, in order around the face.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 innerPoint, float shadeAB = 0, float shadeCD = 0)
    {
        uint before = noise;
        Triangle(a, b, c, innerPoint, shadeAB, shadeAB, shadeCD);
        uint after = noise;
        noise = before;
        Triangle(a, c, d, innerPoint, shadeAB, shadeCD, shadeCD);
        noise = after;
    }

    /// <param name="roundness">Returns the normal at a point of the shape, for shapes that must not look faceted. Null uses the normal of the face.</param>
    private void Face(Vector3 a, Vector3 b, Vector3 c, float shadeA, float shadeB, float shadeC, float brightness, Func<Vector3, Vector3>? roundness = null)
    {
        var (roundA, roundB, roundC) = roundness is null ? default : (Round(a), Round(b), Round(c));
        a = Vector3.Transform(a, Matrix);
        b = Vector3.Transform(b, Matrix);
        c = Vector3.Transform(c, Matrix);
        if (Matrix.GetDeterminant() < 0)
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

        Vector3 Round(Vector3 at) => Vector3.TransformNormal(roundness(at), Matrix).Unit();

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

    /// <summary>Returns a random factor for the brightness. The sequence is the same every time, so that images can be compared.</summary>
    private float Vary()
    {
        noise = noise * 1664525 + 1013904223;
        return 1 + ((noise >> 8) / (float)(1 << 24) * 2 - 1) * Variety;
    }

    /// <param name="light">The light to paint on the mesh of a body, or null.</param>
    public Mesh Build(string name, bool withBones = false, BodyLight? light = null)
    {
        bool hasOutline = outlined.Contains(true);
        var normalSums = new Dictionary<(int, int, int), Vector3>(hasOutline ? positions.Count / 3 : 0);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (int i = 0; i < positions.Count; i++)
        {
            if (hasOutline)
                CollectionsMarshal.GetValueRefOrAddDefault(normalSums, Key(positions[i]), out _) += normals[i];
            (min, max) = (Vector3.Min(min, positions[i]), Vector3.Max(max, positions[i]));
        }
        RoundFaces();
        if (light is not null)
            PaintLight(light);
        var smoothNormals = new MeshNormal[positions.Count];
        for (int i = 0; i < smoothNormals.Length; i++)
            smoothNormals[i] = !outlined[i] ? Vector3.Zero : normalSums[Key(positions[i])].Unit() is var unit && unit != Vector3.Zero ? unit : normals[i];
        bool isPainted = paints.Exists(static paint => paint != Paint.None) || sways.Exists(static sway => sway > 0);
        // Foliage comes last, because it is drawn separately.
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
