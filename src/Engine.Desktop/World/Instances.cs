using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Values that differ between objects with the same mesh.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct Instance
{
    /// <summary>Number of <see cref="Vector4"/> values below.</summary>
    public const int Values = 10;

    private const float SceneryLine = 1.2f;

    /// <summary>Stands for an outline in a darker shade of the surface. The shader recognizes it by the negative red.</summary>
    private static readonly Vector3 darkerShade = new(-1, 0, 0);

    /// <summary>The first three columns of the matrix that places the object in the world.</summary>
    public Vector4 X, Y, Z;

    public Vector4 Base;

    /// <summary>Tint of the shaded side, and strength of the rim light.</summary>
    public Vector4 Dim;

    /// <summary>Light that the object emits, and strength of its embers.</summary>
    public Vector4 Emission;

    /// <summary>Color of the outline, or <see cref="darkerShade"/>, and its width in pixels.</summary>
    public Vector4 Ink;

    /// <summary>Index of the first bone, whether the object is lit (0 or 1), share of the mesh's own colors, and strength of highlights.</summary>
    public Vector4 Extra;

    /// <summary>Color that covers the surface, with its opacity.</summary>
    public Vector4 Cover;

    /// <summary>
    /// Light along the edges, and how far the hero is drawn in front of actors close to him. Negative in <see cref="DrawGroup.Marks"/>, because the lines around
    /// marked actors are drawn behind them.
    /// </summary>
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
            // Plain objects have a fine outline.
            Ink = material.Outline > 0 ? look.Ink with { W = material.Outline * pixelScale } : new(
                darkerShade,
                SceneryLine * pixelScale * (renderer is null or { CastsShadow: true } && material.Surface == Surface.Thing && !material.IsUnlit ? 1 : 0)),
            Extra = new(firstBone, material.IsUnlit ? 0 : 1, look.TextureImpact, look.Specular),
            Cover = new(cover.R * cover.R, cover.G * cover.G, cover.B * cover.B, cover.A),
            Edge = new(edge.R * edge.A, edge.G * edge.A, edge.B * edge.A, 0),
        };
    }
}

/// <summary>
/// Objects that are drawn together. Merged scenery, water, and objects that are transparent or faded don't belong to a group, because they are
/// drawn one by one.
/// </summary>
internal enum DrawGroup
{
    /// <summary>Solid objects that the camera sees.</summary>
    Camera,

    /// <summary>Objects and ground whose shadows may be visible.</summary>
    Sun,

    /// <summary>Ground that the camera sees.</summary>
    Ground,

    /// <summary>Marked actors and projectiles, for the colored lines around them.</summary>
    Marks,

    /// <summary>The hero in a fight, who is drawn again in front of effects.</summary>
    Hero,

    /// <summary>The hero for the rims around him.</summary>
    OuterRim,
    InnerRim,
}

/// <summary>All instances of a mesh in a <see cref="DrawGroup"/>. Those that can hide the hero are in a separate batch, because they get a hole.</summary>
internal sealed class Batch(GpuMesh mesh, bool hasHole)
{
    public GpuMesh Mesh => mesh;
    public bool HasHole => hasHole;
    public Instance[] Items = new Instance[4];
    public int Count, First;
    public bool HasOutline;

    /// <summary>The land whose colors apply if this is ground of a single land, otherwise null.</summary>
    public Land? Land;

    public void Add(in Instance item)
    {
        if (Count == Items.Length)
            Array.Resize(ref Items, Count * 2);
        Items[Count++] = item;
        HasOutline |= item.Ink.W > 0;
    }
}

/// <summary>Collects the instances and bones of a frame, and sends all instances and all bones to the graphics card at once.</summary>
internal static unsafe class Instances
{
    /// <summary>Number of buffers that are used in turn, so that none is written while the graphics card still reads it.</summary>
    private const int BufferCount = 3;

    /// <summary>Number of bones in a row of the texture. Each bone takes three texels.</summary>
    private const int BonesInRow = 512, Rows = 64;

    private static readonly int groups = Enum.GetValues<DrawGroup>().Length;

    /// <summary>Maximum number of batches for one mesh.</summary>
    public static readonly int Kinds = 2 * groups;

    private static readonly List<Batch>[] used = [.. Enum.GetValues<DrawGroup>().Select(static _ => new List<Batch>())];
    private static readonly uint[] buffers = new uint[BufferCount], boneTextures = new uint[BufferCount];
    private static readonly int[] sizes = new int[BufferCount];
    private static readonly Vector4[] bones = new Vector4[BonesInRow * 3 * Rows];
    private static readonly Dictionary<Skeleton, int> placed = [];
    private static Instance[] all = new Instance[256];
    private static int bufferIndex, count, boneCount;

    public static uint Buffer => buffers[bufferIndex];

    public static uint BoneTexture => boneTextures[bufferIndex];

    public static List<Batch> In(DrawGroup group) => used[(int)group];

    public static void Begin()
    {
        foreach (var list in used)
        {
            foreach (var batch in list)
            {
                batch.Count = 0;
                batch.HasOutline = false;
            }
            list.Clear();
        }
        placed.Clear();
        count = 0;
        boneCount = 0;
    }

    public static void Add(DrawGroup group, GpuMesh mesh, in Instance item, bool hasHole = false, Land? land = null)
    {
        var batch = mesh.Batches[hasHole ? groups + (int)group : (int)group] ??= new(mesh, hasHole);
        if (batch.Count == 0)
            used[(int)group].Add(batch);
        batch.Land = land;
        batch.Add(item);
    }

    /// <summary>Adds an instance that doesn't belong to a batch, because its drawing order matters. Returns its index.</summary>
    public static int Add(in Instance item)
    {
        Reserve(1);
        all[count] = item;
        return count++;
    }

    public static ref readonly Instance At(int index) => ref all[index];

    /// <summary>Returns a bone of the current frame: the first three columns of the matrix that moves it from its rest position.</summary>
    public static (Vector4 X, Vector4 Y, Vector4 Z) BoneAt(int bone) => (bones[bone * 3], bones[bone * 3 + 1], bones[bone * 3 + 2]);

    /// <summary>Adds the bones of an actor and returns the index of the first one. Renderers of one skeleton share them, unless they have a bone map.</summary>
    public static int AddBones(SkinnedRenderer renderer, Skeleton skeleton)
    {
        var map = renderer.BoneMap;
        if (map is null && placed.TryGetValue(skeleton, out int index))
            return index;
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
        bufferIndex = (bufferIndex + 1) % BufferCount;
        if (sizes[bufferIndex] < count)
        {
            if (buffers[bufferIndex] != 0)
                Rlgl.UnloadVertexBuffer(buffers[bufferIndex]);
            sizes[bufferIndex] = all.Length;
            buffers[bufferIndex] = Rlgl.LoadVertexBuffer(buffer: null, sizes[bufferIndex] * sizeof(Instance), dynamic: true);
        }
        if (count > 0)
            fixed (Instance* data = all)
                Rlgl.UpdateVertexBuffer(buffers[bufferIndex], data, count * sizeof(Instance), 0);
        if (boneTextures[bufferIndex] == 0)
            boneTextures[bufferIndex] = Rlgl.LoadTexture(null, BonesInRow * 3, Rows, PixelFormat.UncompressedR32G32B32A32, 1);
        if (boneCount > 0)
            fixed (Vector4* data = bones)
                Rlgl.UpdateTexture(
                    boneTextures[bufferIndex], 0, 0, BonesInRow * 3, (boneCount + BonesInRow - 1) / BonesInRow, PixelFormat.UncompressedR32G32B32A32, data);
    }

    private static void Reserve(int addedCount)
    {
        if (count + addedCount > all.Length)
            Array.Resize(ref all, Math.Max(all.Length * 2, count + addedCount));
    }
}
