using System.Numerics;

namespace Engine;

/// <summary>The strokes on a surface.</summary>
public enum Paint : byte
{
    None,
    Stone,
    Wood,

    /// <summary>Plaster, tiles, cloth.</summary>
    Wall,

    /// <summary>Leaves cover it, and its outline is ragged by them.</summary>
    Leaf,

    /// <summary>It takes the colour of the ground at its foot: middle grey is that colour.</summary>
    Grass,

    /// <summary>A broad floor that many feet have worn: blotches, and in its hollows what lies on the land.</summary>
    Worn,
}

/// <summary>
/// Triangles to draw. Every triangle has its own three vertices with their colours and normals, so that faces can be flat.
/// A mesh with <see cref="Bones"/> follows a skeleton, each vertex exactly one bone.
/// </summary>
public sealed class Mesh(string name)
{
    private readonly Func<Mesh>? make;
    private readonly WeakReference<Mesh>? made;

    /// <summary>For wide lands, most of which lie far from everybody: whoever asks for its vertices gets them made anew.</summary>
    internal Mesh(string name, int count, Bounds bounds, Func<Mesh> make)
        : this(name) => (Count, Bounds, this.make, made) = (count, bounds, make, new(null!));

    public string Name { get; } = name;

    internal bool IsMadeAnew => make is not null;

    /// <summary>The number of vertices.</summary>
    public int Count { get; private init; }

    /// <summary>Read it once, not for each vertex.</summary>
    public Vector3[] Positions
    {
        get => make is null ? field : Made.Positions;
        init => (field, Count) = (value, value.Length);
    } = [];

    public MeshNormal[] Normals
    {
        get => make is null ? field : Made.Normals;
        init;
    } = [];

    private Mesh Made
    {
        get
        {
            if (!made!.TryGetTarget(out var known))
                made.SetTarget(known = make!());
            return known;
        }
    }

    /// <summary>Normals smoothed over equal positions: the outline grows along them. Zero where there is none.</summary>
    public MeshNormal[] SmoothNormals { get; init; } = [];

    public Color[] Colors { get; init; } = [];

    /// <summary>The strokes on each vertex; null for none. Leaves are the last triangles.</summary>
    public Paint[]? Paints { get; init; }

    /// <summary>Where the leaves begin; the number of vertices where there are none.</summary>
    public int FirstLeaf => firstLeaf >= 0 ? firstLeaf : firstLeaf = Paints?.IndexOf(Paint.Leaf) is >= 0 and var found ? found : Count;

    private int firstLeaf = -1;

    /// <summary>How much the wind moves each vertex.</summary>
    public byte[]? Sways { get; init; }

    /// <summary>The bone of each vertex; null for a rigid mesh.</summary>
    public byte[]? Bones { get; init; }

    public Bounds Bounds { get; init; }

    /// <summary>What the drawing side keeps for it.</summary>
    internal object? Drawn;
}

/// <summary>A direction in the four bytes that the graphics card takes: meshes hold hundreds of thousands.</summary>
public readonly struct MeshNormal
{
    private MeshNormal(uint bits) => Bits = bits;

    /// <summary>x, y and z from the lowest byte on, each from −127 to 127.</summary>
    public uint Bits { get; }

    public static implicit operator MeshNormal(Vector3 direction)
    {
        return new(Byte(direction.X) | Byte(direction.Y) << 8 | Byte(direction.Z) << 16);

        static uint Byte(float part) => (byte)(sbyte)Math.Clamp(MathF.Round(part * 127), -127, 127);
    }

    public static implicit operator Vector3(MeshNormal direction) =>
        new Vector3((sbyte)direction.Bits, (sbyte)(direction.Bits >> 8), (sbyte)(direction.Bits >> 16)) / 127;
}

/// <summary>A box along the axes.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Size)
{
    public Vector3 Extents => Size / 2;

    public Vector3 Min => Center - Size / 2;

    public Vector3 Max => Center + Size / 2;

    public static Bounds Between(Vector3 min, Vector3 max) => new((min + max) / 2, max - min);

    public Bounds Including(Bounds other) => Between(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
}
