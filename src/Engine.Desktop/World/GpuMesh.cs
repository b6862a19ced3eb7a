using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

internal enum MeshPart
{
    All,
    Solid,
    Foliage,
}

/// <summary>A mesh in the graphics memory. <see cref="Sweep"/> frees it when no renderer uses the mesh anymore.</summary>
internal sealed unsafe class GpuMesh : IDisposable
{
    private const int SignedByte = 0x1400;

    /// <summary>Index of the first vertex attribute that differs between instances.</summary>
    private const uint FirstInstanceValue = 5;

    private static readonly Dictionary<Mesh, GpuMesh> cache = new(ReferenceEqualityComparer.Instance);
    private static Vertex[] emptyVertices = [], vertices = [];
    private readonly uint array, foliageArray, buffer;
    private readonly int count, foliageStart;

    /// <summary>Instances in the current frame, see <see cref="Instances.In"/>.</summary>
    internal readonly Batch?[] Batches = new Batch?[Instances.Kinds];

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    internal struct Vertex
    {
        public Vector3 Position;
        public uint Normal, Outline, Color;

        /// <summary>
        /// Four bytes: the bone, the brightness above white in steps of 1/64, the kind of brushstrokes, and how much the wind moves the
        /// vertex.
        /// </summary>
        public uint Bone;
    }

    public static GpuMesh Of(Mesh mesh)
    {
        if (mesh.DrawData is GpuMesh found)
            return found;
        cache.Add(mesh, found = new(VerticesOf(mesh), mesh.FoliageStart) { IsSkinned = mesh.Bones is not null });
        mesh.DrawData = found;
        return found;
    }

    /// <param name="foliageStart">Index of the first vertex that belongs to foliage.</param>
    public GpuMesh(ReadOnlySpan<Vertex> vertices, int foliageStart)
    {
        count = vertices.Length;
        this.foliageStart = foliageStart;
        fixed (Vertex* data = vertices)
            buffer = Rlgl.LoadVertexBuffer(data, count * sizeof(Vertex), dynamic: false);
        array = ArrayFrom(0);
        // Instanced drawing always starts at the beginning of an array, so foliage needs a separate one.
        if (HasFoliage)
            foliageArray = ArrayFrom(foliageStart);
    }

    private uint ArrayFrom(int first)
    {
        uint created = Rlgl.LoadVertexArray();
        int start = first * sizeof(Vertex);
        Rlgl.EnableVertexArray(created);
        Rlgl.EnableVertexBuffer(buffer);
        Rlgl.SetVertexAttribute(0, 3, Rlgl.FLOAT, normalized: false, sizeof(Vertex), start);
        Rlgl.SetVertexAttribute(1, 4, SignedByte, normalized: true, sizeof(Vertex), start + 12);
        Rlgl.SetVertexAttribute(2, 4, SignedByte, normalized: true, sizeof(Vertex), start + 16);
        Rlgl.SetVertexAttribute(3, 4, Rlgl.UNSIGNED_BYTE, normalized: true, sizeof(Vertex), start + 20);
        // Not normalized, unlike the colors, because the bone is an index.
        Rlgl.SetVertexAttribute(4, 4, Rlgl.UNSIGNED_BYTE, normalized: false, sizeof(Vertex), start + 24);
        for (uint i = 0; i < FirstInstanceValue; i++)
            Rlgl.EnableVertexAttribute(i);
        Rlgl.DisableVertexArray();
        return created;
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(array);
        if (HasFoliage)
            Rlgl.UnloadVertexArray(foliageArray);
        Rlgl.UnloadVertexBuffer(buffer);
    }

    /// <summary>The engine's meshes that are in the graphics memory. Merged scenery isn't included.</summary>
    public static IReadOnlyDictionary<Mesh, GpuMesh> All => cache;

    public bool IsSkinned { get; private init; }

    public int Triangles => count / 3;

    public bool HasFoliage => foliageStart < count;

    /// <summary>Draws the mesh once for each instance in a range of the buffer. Returns the number of triangles per instance.</summary>
    public int Draw(uint instances, int first, int number, MeshPart part = MeshPart.All)
    {
        int vertices = part switch { MeshPart.Solid => foliageStart, MeshPart.Foliage => count - foliageStart, _ => count };
        if (vertices == 0)
            return 0;
        Rlgl.EnableVertexArray(part == MeshPart.Foliage ? foliageArray : array);
        Rlgl.EnableVertexBuffer(instances);
        for (uint i = 0; i < Instance.Values; i++)
        {
            Rlgl.SetVertexAttribute(
                FirstInstanceValue + i, 4, Rlgl.FLOAT, normalized: false, sizeof(Instance), first * sizeof(Instance) + (int)i * sizeof(Vector4));
            Rlgl.EnableVertexAttribute(FirstInstanceValue + i);
            Rlgl.SetVertexAttributeDivisor(FirstInstanceValue + i, 1);
        }
        Rlgl.DrawVertexArrayInstanced(0, vertices, number);
        return vertices / 3;
    }

    /// <summary>Makes the triangles in a range of vertices invisible.</summary>
    public void Erase(Range range)
    {
        var (first, number) = range.GetOffsetAndLength(count);
        if (number == 0)
            return;
        if (emptyVertices.Length < number)
            emptyVertices = new Vertex[number];
        fixed (Vertex* data = emptyVertices)
            Rlgl.UpdateVertexBuffer(buffer, data, number * sizeof(Vertex), first * sizeof(Vertex));
    }

    /// <summary>Frees all meshes that no renderer uses anymore.</summary>
    public static void Sweep()
    {
        var meshes = new HashSet<Mesh>(ReferenceEqualityComparer.Instance);
        foreach (var renderer in Renderer.Active)
            if (renderer is MeshRenderer { Mesh: { } rigid })
                meshes.Add(rigid);
            else if (renderer is SkinnedRenderer skinned)
                meshes.UnionWith(skinned.Surfaces.Select(s => s.Mesh));
        foreach (var (mesh, gpu) in cache)
            if (!meshes.Contains(mesh))
            {
                gpu.Dispose();
                cache.Remove(mesh);
                mesh.DrawData = null;
            }
    }

    /// <summary>Returns a temporary buffer for vertices. The next call reuses it.</summary>
    internal static Span<Vertex> TemporaryVertices(int count)
    {
        if (vertices.Length < count)
            vertices = new Vertex[BitOperations.RoundUpToPowerOf2((uint)count)];
        return vertices.AsSpan(0, count);
    }

    private static Span<Vertex> VerticesOf(Mesh mesh)
    {
        var created = TemporaryVertices(mesh.Count);
        var (positions, normals) = (mesh.Positions, mesh.Normals);
        for (int i = 0; i < created.Length; i++)
            created[i] = new()
            {
                Position = positions[i],
                Normal = normals[i].Bits,
                Outline = (mesh.SmoothNormals.Length > i ? mesh.SmoothNormals[i] : normals[i]).Bits,
                Color = mesh.Colors.Length > i ? Pack(mesh.Colors[i]) : uint.MaxValue,
                Bone = (mesh.Bones?[i] ?? 0u) | (mesh.Colors.Length > i ? Glow(mesh.Colors[i]) << 8 : 0) | PaintAndWindOf(mesh, i),
            };
        return created;
    }

    /// <summary>Writes some of a mesh's vertices, transformed to their position in the world.</summary>
    internal static void Place(Mesh mesh, int from, int to, Matrix4x4 matrix, Color tint, Span<Vertex> target)
    {
        bool isMirrored = matrix.GetDeterminant() < 0;
        Matrix4x4.Invert(matrix, out var inverse);
        var forNormals = Matrix4x4.Transpose(inverse);
        for (int i = from; i < to; i++)
        {
            // Mirroring turns the faces inside out, so two of their corners are swapped.
            int corner = isMirrored && i % 3 != 0 ? i + (i % 3 == 1 ? 1 : -1) : i;
            var color = mesh.Colors.Length > corner ? (mesh.Colors[corner] * tint).WithAlpha(mesh.Colors[corner].A) : tint;
            target[i - from] = new()
            {
                Position = Vector3.Transform(mesh.Positions[corner], matrix),
                Normal = Placed(mesh.Normals[corner]),
                Outline = mesh.SmoothNormals.Length > corner ? Placed(mesh.SmoothNormals[corner]) : 0,
                Color = Pack(color),
                Bone = Glow(color) << 8 | PaintAndWindOf(mesh, corner),
            };
        }

        uint Placed(MeshNormal normal) => ((MeshNormal)Vector3.TransformNormal(normal, forNormals).Unit()).Bits;
    }

    /// <summary>Returns the kind of brushstrokes on a vertex and how much the wind moves it, as stored in <see cref="Vertex.Bone"/>.</summary>
    internal static uint PaintAndWindOf(Mesh mesh, int vertex) => (uint)(mesh.Paints?[vertex] ?? 0) << 16 | (uint)(mesh.Sways?[vertex] ?? 0) << 24;

    internal static uint Glow(Color color) => (uint)Math.Clamp((MathF.Max(color.R, MathF.Max(color.G, color.B)) - 1) * 64, 0, 255);

    internal static uint Pack(Color color)
    {
        float brightest = MathF.Max(color.R, MathF.Max(color.G, color.B));
        if (brightest > 1)
            color = (color * (1 / brightest)).WithAlpha(color.A);
        return Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

        static uint Byte(float value) => (uint)Math.Clamp(value * 255 + 0.5f, 0, 255);
    }
}
