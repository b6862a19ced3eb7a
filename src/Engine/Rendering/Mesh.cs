using System.Numerics;

namespace Engine;

/// <summary>Kinds of brushstrokes on a surface.</summary>
public enum Paint : byte
{
    None,
    Stone,
    Wood,

    /// <summary>Plaster, tiles or cloth.</summary>
    Wall,

    /// <summary>Covered with leaves, which also make its outline ragged.</summary>
    Leaf,

    /// <summary>Colored like the ground below it. Medium gray becomes exactly the color of the ground.</summary>
    Grass,

    /// <summary>A large, worn floor: with blotches, and with the land's sand, snow or ash in its hollows.</summary>
    Worn,
}

/// <summary>
/// A mesh of triangles. Each triangle has its own three vertices with colors and normals, so that faces can be flat. A mesh with <see cref="Bones"/> follows a
/// skeleton, with exactly one bone for each vertex.
/// </summary>
public sealed class Mesh(string name)
{
    private readonly Func<Mesh>? make;
    private readonly WeakReference<Mesh>? cache;

    /// <summary>
    /// Creates a mesh whose vertices are generated when they are needed and can be removed from memory at any time. For large terrains, most of which are far
    /// away.
    /// </summary>
    internal Mesh(string name, int count, Bounds bounds, Func<Mesh> make)
        : this(name)
    {
        Count = count;
        Bounds = bounds;
        this.make = make;
        cache = new(null!);
    }

    public string Name { get; } = name;

    internal bool IsMadeAnew => make is not null;

    /// <summary>Number of vertices.</summary>
    public int Count { get; private init; }

    /// <summary>Positions of the vertices. Read this once instead of for each vertex, because the array may have to be generated.</summary>
    public Vector3[] Positions
    {
        get => make is null ? field : Made.Positions;
        init
        {
            field = value;
            Count = value.Length;
        }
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
            if (!cache!.TryGetTarget(out var mesh))
                cache.SetTarget(mesh = make!());
            return mesh;
        }
    }

    /// <summary>Normals averaged over all vertices at the same position, along which the outline is drawn. Zero for vertices without an outline.</summary>
    public MeshNormal[] SmoothNormals { get; init; } = [];

    public Color[] Colors { get; init; } = [];

    /// <summary>Kind of brushstrokes at each vertex, or null if there are none. Foliage comes last.</summary>
    public Paint[]? Paints { get; init; }

    /// <summary>Index of the first vertex of the foliage, or the number of vertices if there is none.</summary>
    public int FoliageStart => foliageStart >= 0 ? foliageStart : foliageStart = Paints?.IndexOf(Paint.Leaf) is >= 0 and var found ? found : Count;

    private int foliageStart = -1;

    /// <summary>How strongly the wind moves each vertex, from 0 to 255. Null if it moves none.</summary>
    public byte[]? Sways { get; init; }

    /// <summary>Index of the bone for each vertex, or null for a rigid mesh.</summary>
    public byte[]? Bones { get; init; }

    public Bounds Bounds { get; init; }

    /// <summary>Data that Engine.Desktop keeps to draw this mesh.</summary>
    internal object? DrawData;
}

/// <summary>A normal in the four-byte format of the graphics card. Saves memory, because meshes have hundreds of thousands.</summary>
public readonly struct MeshNormal
{
    private MeshNormal(uint bits) => Bits = bits;

    /// <summary>x, y and z, each from −127 to 127, starting with the lowest byte.</summary>
    public uint Bits { get; }

    public static implicit operator MeshNormal(Vector3 direction)
    {
        return new(Byte(direction.X) | Byte(direction.Y) << 8 | Byte(direction.Z) << 16);

        static uint Byte(float value) => (byte)(sbyte)Math.Clamp(MathF.Round(value * 127), -127, 127);
    }

    public static implicit operator Vector3(MeshNormal direction) =>
        new Vector3((sbyte)direction.Bits, (sbyte)(direction.Bits >> 8), (sbyte)(direction.Bits >> 16)) / 127;
}

/// <summary>An axis-aligned box.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Size)
{
    public Vector3 Extents => Size / 2;

    public Vector3 Min => Center - Size / 2;

    public Vector3 Max => Center + Size / 2;

    public static Bounds Between(Vector3 min, Vector3 max) => new((min + max) / 2, max - min);

    public Bounds Including(Bounds other) => Between(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
}
