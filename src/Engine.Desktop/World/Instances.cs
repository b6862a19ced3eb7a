using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>What differs between things that share a mesh.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct Instance
{
    /// <summary>Number of four-part values below.</summary>
    public const int Values = 10;

    private const float SceneryLine = 1.2f;

    /// <summary>Three columns of the way into the world.</summary>
    public Vector4 X, Y, Z;

    public Vector4 Base;

    /// <summary>Tint of the shade; rim.</summary>
    public Vector4 Dim;

    /// <summary>Own light; embers.</summary>
    public Vector4 Emission;

    /// <summary>Outline: colour and width in pixels.</summary>
    public Vector4 Ink;

    /// <summary>First bone, lit, share of the painted colours, shine.</summary>
    public Vector4 Extra;

    /// <summary>Painted over the surface by its opacity.</summary>
    public Vector4 Cover;

    /// <summary>Light along the edges; how far the hero comes before those who stand close to him.</summary>
    public Vector4 Edge;

    public static Instance At(in Matrix4x4 m, Material material, Renderer? renderer, int firstBone, float pixelScale)
    {
        var look = material.Look;
        var (tint, cover, edge) = renderer is null ? (Color.White, default, default) : (renderer.Tint, renderer.Cover, renderer.EdgeLight);
        return new()
        {
            X = new(m.M11, m.M21, m.M31, m.M41),
            Y = new(m.M12, m.M22, m.M32, m.M42),
            Z = new(m.M13, m.M23, m.M33, m.M43),
            Base = look.Base * new Vector4(tint.R, tint.G, tint.B, tint.A),
            Dim = look.Dim with { W = look.Rim },
            Emission = new(look.Emission.X * look.Emission.W, look.Emission.Y * look.Emission.W, look.Emission.Z * look.Emission.W, look.Embers),
            // Plain things have a fine line in a darker shade of their own colours.
            Ink = material.Outline > 0 ? look.Ink with { W = material.Outline * pixelScale } : new(
                -1, 0, 0,
                SceneryLine * pixelScale * (renderer is null or { CastsShadow: true } && material.Surface == Surface.Thing && !material.IsUnlit ? 1 : 0)),
            Extra = new(firstBone, material.IsUnlit ? 0 : 1, look.TextureImpact, look.Specular),
            Cover = new(cover.R * cover.R, cover.G * cover.G, cover.B * cover.B, cover.A),
            Edge = new(edge.R * edge.A, edge.G * edge.A, edge.B * edge.A, 0),
        };
    }
}

/// <summary>All things of one mesh that are seen in a frame; those that can hide the hero have one of their own.</summary>
internal sealed class Batch(GpuMesh mesh, bool isOfGiants)
{
    public GpuMesh Mesh => mesh;
    public bool IsOfGiants => isOfGiants;
    public Instance[] Items = new Instance[4];
    public int Count, First;
    public bool HasOutline;

    /// <summary>Whose colours it has, if it is ground of one land.</summary>
    public Land? Land;

    public void Add(in Instance item)
    {
        if (Count == Items.Length)
            Array.Resize(ref Items, Count * 2);
        Items[Count++] = item;
        HasOutline |= item.Ink.W > 0;
    }
}

/// <summary>Gathers the instances and bones of a frame, and hands them to the graphics card in one piece each.</summary>
internal static unsafe class Instances
{
    /// <summary>Buffers in turn, so that none is written while it is still drawn from.</summary>
    private const int Turns = 3;

    /// <summary>A bone takes three texels; rows hold whole bones.</summary>
    private const int BonesInRow = 512, Rows = 64;

    private const int Views = 3;

    /// <summary>The number of batches that one mesh can have.</summary>
    public const int Kinds = 2 * Views;

    private static readonly List<Batch>[] used = [[], [], []];
    private static readonly uint[] buffers = new uint[Turns], boneTextures = new uint[Turns];
    private static readonly int[] sizes = new int[Turns];
    private static readonly Vector4[] bones = new Vector4[BonesInRow * 3 * Rows];
    private static readonly Dictionary<Skeleton, int> placed = [];
    private static Instance[] all = new Instance[256];
    private static int turn, count, boneCount;

    public static uint Buffer => buffers[turn];

    public static uint BoneTexture => boneTextures[turn];

    /// <summary>What the camera sees (0), what the sun sees (1), and the ground before the camera (2).</summary>
    public static List<Batch> Seen(int view) => used[view];

    public static void Begin()
    {
        foreach (var list in used)
        {
            foreach (var batch in list)
                (batch.Count, batch.HasOutline) = (0, false);
            list.Clear();
        }
        placed.Clear();
        (count, boneCount) = (0, 0);
    }

    public static void Add(int view, GpuMesh mesh, in Instance item, bool isOfGiant = false, Land? land = null)
    {
        var batch = mesh.Batches[isOfGiant ? Views + view : view] ??= new(mesh, isOfGiant);
        if (batch.Count == 0)
            used[view].Add(batch);
        batch.Land = land;
        batch.Add(item);
    }

    /// <summary>A single one, for what must be drawn in an order of its own. Returns its place.</summary>
    public static int Add(in Instance item)
    {
        Reserve(1);
        all[count] = item;
        return count++;
    }

    /// <summary>One of the present frame.</summary>
    public static ref readonly Instance At(int place) => ref all[place];

    /// <summary>A bone of the present frame, as three columns of the way from rest.</summary>
    public static (Vector4 X, Vector4 Y, Vector4 Z) BoneAt(int bone) => (bones[bone * 3], bones[bone * 3 + 1], bones[bone * 3 + 2]);

    /// <summary>Takes in the bones of a creature; several renderers on one skeleton share them.</summary>
    public static int AddBones(SkinnedRenderer renderer, Skeleton skeleton)
    {
        var map = renderer.BoneMap;
        if (map is null && placed.TryGetValue(skeleton, out int known))
            return known;
        var matrices = skeleton.SkinMatrices;
        int number = map?.Length ?? matrices.Length, first = boneCount;
        if (boneCount + number > BonesInRow * Rows)
            return 0;
        for (int i = 0; i < number; i++)
        {
            int bone = map is null ? i : map[i], at = (boneCount + i) * 3;
            var m = (uint)bone < (uint)matrices.Length ? matrices[bone] : Matrix4x4.Identity;
            bones[at] = new(m.M11, m.M21, m.M31, m.M41);
            bones[at + 1] = new(m.M12, m.M22, m.M32, m.M42);
            bones[at + 2] = new(m.M13, m.M23, m.M33, m.M43);
        }
        boneCount += number;
        if (map is null)
            placed[skeleton] = first;
        return first;
    }

    public static void Upload()
    {
        foreach (var list in used)
            foreach (var batch in list)
            {
                Reserve(batch.Count);
                batch.First = count;
                Array.Copy(batch.Items, 0, all, count, batch.Count);
                count += batch.Count;
            }
        turn = (turn + 1) % Turns;
        if (sizes[turn] < count)
        {
            if (buffers[turn] != 0)
                Rlgl.UnloadVertexBuffer(buffers[turn]);
            sizes[turn] = all.Length;
            buffers[turn] = Rlgl.LoadVertexBuffer(null, sizes[turn] * sizeof(Instance), true);
        }
        if (count > 0)
            fixed (Instance* data = all)
                Rlgl.UpdateVertexBuffer(buffers[turn], data, count * sizeof(Instance), 0);
        if (boneTextures[turn] == 0)
            boneTextures[turn] = Rlgl.LoadTexture(null, BonesInRow * 3, Rows, PixelFormat.UncompressedR32G32B32A32, 1);
        if (boneCount > 0)
            fixed (Vector4* data = bones)
                Rlgl.UpdateTexture(
                    boneTextures[turn], 0, 0, BonesInRow * 3, (boneCount + BonesInRow - 1) / BonesInRow, PixelFormat.UncompressedR32G32B32A32, data);
    }

    private static void Reserve(int more)
    {
        if (count + more > all.Length)
            Array.Resize(ref all, Math.Max(all.Length * 2, count + more));
    }
}
