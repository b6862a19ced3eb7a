using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using Engine.Desktop;
using Raylib_cs;

namespace Benchmarks;

/// <summary>
/// Draws the same picture as the engine, but with as little work as possible. All triangles that are drawn with the same shader program are combined into
/// one mesh beforehand, so that only a few raylib calls are left.
/// </summary>
internal sealed unsafe class BarePicture
{
    private const int BoneSlot = 9;

    /// <summary>The combined meshes in drawing order, each with its framebuffer and its shader program.</summary>
    private readonly List<(uint Target, ShaderProgram Program, GpuMesh Mesh)> baked = [];
    private readonly uint instance, identityBones;

    /// <param name="drawFrame">Draws the frame with the engine, so that it can be copied.</param>
    public BarePicture(Action drawFrame)
    {
        var order = new List<(uint, ShaderProgram)>();
        var corners = new Dictionary<(uint Target, ShaderProgram Program), List<GpuMesh.Vertex>>();
        WorldRenderer.Watcher = (mesh, first, count, part) =>
        {
            var key = (Rlgl.GetActiveFramebuffer(), ShaderProgram.Used!);
            if (!corners.TryGetValue(key, out var vertices))
            {
                corners[key] = vertices = [];
                order.Add(key);
            }
            Bake(vertices, mesh, first, count, part);
        };
        drawFrame();
        WorldRenderer.Watcher = null;
        foreach (var key in order)
            baked.Add((key.Item1, key.Item2, new(CollectionsMarshal.AsSpan(corners[key]), corners[key].Count)));
        var identityInstance = Instance.At(Matrix4x4.Identity, Engine.Material.Default, renderer: null, 0, 1);
        instance = Rlgl.LoadVertexBuffer(&identityInstance, sizeof(Instance), dynamic: false);
        fixed (Vector4* bone = (Vector4[])[Vector4.UnitX, Vector4.UnitY, Vector4.UnitZ])
            identityBones = Rlgl.LoadTexture(bone, 3, 1, PixelFormat.UncompressedR32G32B32A32, 1);
    }

    public int Triangles => baked.Sum(b => b.Mesh.Triangles);

    public int Calls => baked.Count;

    public void Draw()
    {
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        uint window = baked[^1].Target, target = window;
        foreach (var (into, program, mesh) in baked)
        {
            if (into != target)
            {
                if (into == 0)
                    Rlgl.DisableFramebuffer();
                else
                    Rlgl.EnableFramebuffer(into);
                bool isShadow = (target = into) != window;
                Rlgl.Viewport(
                    0, 0, isShadow ? ShadowMap.Pixels : Raylib.GetRenderWidth(), isShadow ? ShadowMap.Pixels : Raylib.GetRenderHeight());
                if (isShadow)
                    Rlgl.ClearScreenBuffers();
            }
            if (target == window)
                Rlgl.EnableBackfaceCulling();
            else
                Rlgl.DisableBackfaceCulling();
            Rlgl.SetCullFace(WorldRenderer.IsOutline(program) ? 1 : 0);
            program.Use();
            program.SetTexture("boneRows", BoneSlot, identityBones);
            mesh.Draw(instance, 0, 1);
        }
        Rlgl.DisableDepthTest();
        Rlgl.EnableColorBlend();
    }

    private static void Bake(List<GpuMesh.Vertex> vertices, GpuMesh drawn, int first, int count, MeshPart part)
    {
        foreach (var cell in WorldRenderer.Scenery.Cells)
            if (cell.Mesh == drawn)
            {
                foreach (var member in cell.Members)
                    Add(member.Mesh!, member.Transform.WorldMatrix, new(member.Tint.R, member.Tint.G, member.Tint.B));
                return;
            }
        var mesh = GpuMesh.All.First(pair => pair.Value == drawn).Key;
        for (int i = first; i < first + count; i++)
        {
            var item = Instances.At(i);
            int from = vertices.Count;
            Add(mesh, MatrixOf(item.X, item.Y, item.Z), new(item.Base.X, item.Base.Y, item.Base.Z));
            for (int v = from; mesh.Bones is not null && v < vertices.Count; v++)
            {
                var (x, y, z) = Instances.BoneAt((int)item.Extra.X + mesh.Bones[v - from]);
                CollectionsMarshal.AsSpan(vertices)[v].Position = Vector3.Transform(
                    mesh.Positions[v - from], MatrixOf(x, y, z) * MatrixOf(item.X, item.Y, item.Z));
                CollectionsMarshal.AsSpan(vertices)[v].Bone &= ~255u;
            }
        }

        void Add(Engine.Mesh source, Matrix4x4 matrix, Engine.Color tint)
        {
            int from = part == MeshPart.Foliage ? source.FoliageStart : 0, to = part == MeshPart.Solid ? source.FoliageStart : source.Positions.Length;
            var placed = new GpuMesh.Vertex[to - from];
            GpuMesh.Place(source, from, to, matrix, tint, placed);
            vertices.AddRange(placed);
        }

        static Matrix4x4 MatrixOf(Vector4 x, Vector4 y, Vector4 z) => new(x.X, y.X, z.X, 0, x.Y, y.Y, z.Y, 0, x.Z, y.Z, z.Z, 0, x.W, y.W, z.W, 1);
    }
}
