using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>A mesh in the graphics memory. It stays as long as the engine's mesh lives.</summary>
internal sealed unsafe class GpuMesh
{
    private const int Float = 0x1406, UnsignedByte = 0x1401, SignedByte = 0x1400;

    /// <summary>The first place of what differs from instance to instance.</summary>
    private const uint FirstInstanceValue = 5;

    private static readonly ConditionalWeakTable<Mesh, GpuMesh> known = [];
    private static readonly List<(uint Array, uint Buffer)> orphans = [];
    private static Vertex[] nothing = [];
    private readonly uint array, buffer;
    private readonly int count;

    /// <summary>Gathered for the present frame: what the camera sees, and what the sun sees.</summary>
    internal readonly Batch?[] Batches = new Batch?[2];

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    internal struct Vertex
    {
        public Vector3 Position;
        public uint Normal, Outline, Color;

        /// <summary>The bone in the first byte, in the second how far the colour shines above white, in 64ths.</summary>
        public uint Bone;
    }

    public static GpuMesh Of(Mesh mesh)
    {
        if (!known.TryGetValue(mesh, out var found))
            known.Add(mesh, found = new(VerticesOf(mesh)) { HasBones = mesh.Bones is not null });
        return found;
    }

    public GpuMesh(ReadOnlySpan<Vertex> vertices)
    {
        count = vertices.Length;
        array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        fixed (Vertex* data = vertices)
            buffer = Rlgl.LoadVertexBuffer(data, count * sizeof(Vertex), false);
        Rlgl.SetVertexAttribute(0, 3, Float, false, sizeof(Vertex), 0);
        Rlgl.SetVertexAttribute(1, 4, SignedByte, true, sizeof(Vertex), 12);
        Rlgl.SetVertexAttribute(2, 4, SignedByte, true, sizeof(Vertex), 16);
        Rlgl.SetVertexAttribute(3, 4, UnsignedByte, true, sizeof(Vertex), 20);
        // The bone's number is counted, colours are shares.
        Rlgl.SetVertexAttribute(4, 4, UnsignedByte, false, sizeof(Vertex), 24);
        for (uint i = 0; i < FirstInstanceValue; i++)
            Rlgl.EnableVertexAttribute(i);
        Rlgl.DisableVertexArray();
    }

    ~GpuMesh()
    {
        lock (orphans)
            orphans.Add((array, buffer));
    }

    public bool HasBones { get; private init; }

    public int Triangles => count / 3;

    /// <summary>Draws the mesh once for each record of a range in the buffer of instances.</summary>
    public void Draw(uint instances, int first, int number)
    {
        Rlgl.EnableVertexArray(array);
        Rlgl.EnableVertexBuffer(instances);
        for (uint i = 0; i < Instance.Values; i++)
        {
            Rlgl.SetVertexAttribute(FirstInstanceValue + i, 4, Float, false, sizeof(Instance), first * sizeof(Instance) + (int)i * sizeof(Vector4));
            Rlgl.EnableVertexAttribute(FirstInstanceValue + i);
            Rlgl.SetVertexAttributeDivisor(FirstInstanceValue + i, 1);
        }
        Rlgl.DrawVertexArrayInstanced(0, count, number);
    }

    /// <summary>Makes a range of the vertices vanish.</summary>
    public void Erase(int first, int number)
    {
        if (nothing.Length < number)
            nothing = new Vertex[number];
        fixed (Vertex* data = nothing)
            Rlgl.UpdateVertexBuffer(buffer, data, number * sizeof(Vertex), first * sizeof(Vertex));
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
                Normal = Pack(mesh.Normals[i]),
                Outline = Pack(mesh.SmoothNormals.Length > i ? mesh.SmoothNormals[i] : mesh.Normals[i]),
                Color = Pack(mesh.Colors[i]),
                Bone = (mesh.Bones?[i] ?? 0u) | Glow(mesh.Colors[i]) << 8,
            };
        return vertices;
    }

    internal static uint Glow(Color color) => (uint)Math.Clamp((MathF.Max(color.R, MathF.Max(color.G, color.B)) - 1) * 64, 0, 255);

    internal static uint Pack(Vector3 direction)
    {
        return Byte(direction.X) | Byte(direction.Y) << 8 | Byte(direction.Z) << 16;

        static uint Byte(float part) => (byte)(sbyte)Math.Clamp(MathF.Round(part * 127), -127, 127);
    }

    internal static uint Pack(Color color)
    {
        float brightest = MathF.Max(color.R, MathF.Max(color.G, color.B));
        if (brightest > 1)
            color = (color * (1 / brightest)).WithAlpha(color.A);
        return Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

        static uint Byte(float part) => (uint)Math.Clamp(part * 255 + 0.5f, 0, 255);
    }
}
