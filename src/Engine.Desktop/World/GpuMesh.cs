using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>A mesh in the graphics memory. It stays as long as the engine's mesh lives.</summary>
internal sealed unsafe class GpuMesh
{
    private static readonly ConditionalWeakTable<Mesh, GpuMesh> known = [];
    private static readonly List<(uint Array, uint Buffer)> orphans = [];
    private readonly uint array, buffer;
    private readonly int count;

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    internal struct Vertex
    {
        public Vector3 Position, Normal, Outline;
        public uint Color;

        /// <summary>The bone in the first byte, in the second how far the colour shines above white, in 64ths.</summary>
        public uint Bone;
    }

    public static GpuMesh Of(Mesh mesh)
    {
        if (!known.TryGetValue(mesh, out var found))
            known.Add(mesh, found = new(VerticesOf(mesh)));
        return found;
    }

    public GpuMesh(ReadOnlySpan<Vertex> vertices)
    {
        const int Float = 0x1406, UnsignedByte = 0x1401;
        count = vertices.Length;
        array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        fixed (Vertex* data = vertices)
            buffer = Rlgl.LoadVertexBuffer(data, count * sizeof(Vertex), false);
        int offset = 0;
        Attribute(0, 3, Float, 12);
        Attribute(1, 3, Float, 12);
        Attribute(2, 3, Float, 12);
        Attribute(3, 4, UnsignedByte, 4);
        Attribute(4, 4, UnsignedByte, 4);
        Rlgl.DisableVertexArray();

        void Attribute(uint index, int parts, int type, int bytes)
        {
            // Colours are shares of 255, the bone's number is counted.
            Rlgl.SetVertexAttribute(index, parts, type, index == 3, sizeof(Vertex), offset);
            Rlgl.EnableVertexAttribute(index);
            offset += bytes;
        }
    }

    ~GpuMesh()
    {
        lock (orphans)
            orphans.Add((array, buffer));
    }

    public int Triangles => count / 3;

    public void Draw()
    {
        Rlgl.EnableVertexArray(array);
        Rlgl.DrawVertexArray(0, count);
    }

    /// <summary>Frees what meshes that are gone have left behind.</summary>
    public static void Sweep()
    {
        lock (orphans)
        {
            foreach (var (oldArray, oldBuffer) in orphans)
            {
                Rlgl.UnloadVertexArray(oldArray);
                Rlgl.UnloadVertexBuffer(oldBuffer);
            }
            orphans.Clear();
        }
    }

    private static Vertex[] VerticesOf(Mesh mesh)
    {
        var vertices = new Vertex[mesh.Positions.Length];
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new()
            {
                Position = mesh.Positions[i],
                Normal = mesh.Normals[i],
                Outline = mesh.SmoothNormals.Length > i ? mesh.SmoothNormals[i] : mesh.Normals[i],
                Color = Pack(mesh.Colors[i]),
                Bone = (mesh.Bones?[i] ?? 0u) | Glow(mesh.Colors[i]) << 8,
            };
        return vertices;
    }

    internal static uint Glow(Color color) => (uint)Math.Clamp((MathF.Max(color.R, MathF.Max(color.G, color.B)) - 1) * 64, 0, 255);

    internal static uint Pack(Color color)
    {
        float brightest = MathF.Max(color.R, MathF.Max(color.G, color.B));
        if (brightest > 1)
            color = (color * (1 / brightest)).WithAlpha(color.A);
        return Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

        static uint Byte(float part) => (uint)Math.Clamp(part * 255 + 0.5f, 0, 255);
    }
}
