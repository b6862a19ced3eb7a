using System.Diagnostics;
using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// Merges static objects into one mesh for each square of the terrain. If an object moves, changes or disappears, it is removed from the
/// mesh immediately and drawn separately. Squares are merged again when nothing in them changes anymore, a few in each frame. Squares
/// outside the view have no mesh.
/// </summary>
internal sealed class StaticScenery
{
    private const float CellSize = 20;

    /// <summary>Number of frames without a change after which an object counts as static.</summary>
    private const int FramesUntilStatic = 40;

    /// <summary>
    /// Maximum number of vertices of an object that is merged. Larger objects are worth a separate draw call, and can then be left out when
    /// they aren't visible.
    /// </summary>
    private const int MaxVertices = 12000;

    /// <summary>Milliseconds after which merging continues in the next frame. Until then, objects in the other squares are drawn separately.</summary>
    private const double MillisecondsPerFrame = 3;

    /// <summary>Distance from the visible area within which a square gets its mesh, and distance beyond which it loses it.</summary>
    private const float Near = 6, Far = 12;

    private readonly Dictionary<(int, int, bool), Cell> cells = [];
    private readonly List<Cell> waiting = [];
    private int frame;

    private sealed class RendererState
    {
        public int Version, LookVersion, MaterialVersion;

        /// <summary>Number of frames without a change.</summary>
        public int UnchangedFrames;

        /// <summary>The object's vertices in the mesh of its square. Foliage is stored separately.</summary>
        public Range Solid, Foliage;

        public Material? Material;
        public Color Tint;
        public Cell? Cell;

        /// <summary>Whether the object is drawn only as a part of its square. False while it is waiting to be merged, and is drawn separately.</summary>
        public bool IsMerged;
    }

    public sealed class Cell
    {
        internal readonly List<MeshRenderer> Members = [];

        /// <summary>Materials in the mesh, with their versions when it was built. Objects aren't notified when a shared material changes.</summary>
        internal readonly List<(Material Material, int Version)> Materials = [];
        internal int LastChange, ErasedVertices;
        internal bool IsWaiting;

        /// <summary>Whether the square is outside the view. It then has no mesh, and its objects aren't drawn.</summary>
        internal bool IsAsleep;
        public GpuMesh? Mesh;
        public Bounds Bounds;
        public bool CastsShadow;
    }

    public Dictionary<(int, int, bool), Cell>.ValueCollection Cells => cells.Values;

    /// <summary>Removes objects that are no longer shown, and merges squares in which nothing changes anymore.</summary>
    public void Refresh(in Frustum frustum, Frustum? sunFrustum)
    {
        frame++;
        foreach (var renderer in Renderer.Removed)
            if (renderer.DrawData is RendererState state)
            {
                Leave((MeshRenderer)renderer, state);
                renderer.DrawData = null;
            }
        Renderer.Removed.Clear();
        foreach (var cell in cells.Values)
        {
            if (!cell.IsWaiting && cell.Members.Count > 0 && IsNeeded(cell, frustum, sunFrustum) == cell.IsAsleep)
                if (cell.IsAsleep)
                    Wake(cell);
                else
                    Sleep(cell);
            for (int i = 0; i < cell.Materials.Count; i++)
                if (cell.Materials[i] is var (material, version) && material.Version != version)
                {
                    cell.Materials[i] = (material, material.Version);
                    cell.Members.ForEach(static member => member.WakeUp());
                }
        }
        if (waiting.Count == 0)
            return;
        long begin = Stopwatch.GetTimestamp();
        for (int i = waiting.Count - 1; i >= 0; i--)
        {
            var cell = waiting[i];
            if (frame - cell.LastChange < 2)
                continue;
            waiting.RemoveAt(i);
            if (!IsNeeded(cell, frustum, sunFrustum))
            {
                Sleep(cell);
                continue;
            }
            Merge(cell);
            if (Stopwatch.GetElapsedTime(begin).TotalMilliseconds > MillisecondsPerFrame)
                break;
        }
    }

    private static bool IsNeeded(Cell cell, in Frustum frustum, Frustum? sunFrustum)
    {
        var around = cell.Bounds with { Size = cell.Bounds.Size + new Vector3(2, 0, 2) * (cell.IsAsleep ? Near : Far) };
        return frustum.Touches(around) || cell.CastsShadow && sunFrustum is { } sun && sun.Touches(around);
    }

    /// <summary>Makes a square visible again. Until it has been merged, its objects are drawn separately.</summary>
    private void Wake(Cell cell)
    {
        cell.IsAsleep = false;
        foreach (var member in cell.Members)
        {
            ((RendererState)member.DrawData!).IsMerged = false;
            member.WakeUp();
        }
        Wait(cell);
    }

    private static void Sleep(Cell cell)
    {
        cell.IsWaiting = false;
        cell.IsAsleep = true;
        cell.ErasedVertices = 0;
        cell.Mesh?.Dispose();
        cell.Mesh = null;
        cell.Materials.Clear();
        foreach (var member in cell.Members)
        {
            var state = (RendererState)member.DrawData!;
            state.IsMerged = true;
            state.Solid = default;
            state.Foliage = default;
        }
    }

    /// <summary>
    /// Returns whether an object is drawn as a part of its square. Call this once per frame, after reading the object's bounds. If the result
    /// is true, the object isn't checked again until something about it changes.
    /// </summary>
    public bool Holds(MeshRenderer renderer)
    {
        var material = renderer.Material;
        bool isHighlighted = renderer.Cover.A + renderer.EdgeLight.A + renderer.Mark.A > 0;
        if (renderer.DrawData is not RendererState state)
            renderer.DrawData = state = new() { Version = -1 };
        if (state.Version != renderer.Transform.Version || state.LookVersion != renderer.LookVersion || state.Material != material
            || state.MaterialVersion != material.Version || state.Tint != renderer.Tint || isHighlighted)
        {
            Leave(renderer, state);
            state.Version = renderer.Transform.Version;
            state.LookVersion = renderer.LookVersion;
            state.Material = material;
            state.MaterialVersion = material.Version;
            state.Tint = renderer.Tint;
            state.UnchangedFrames = 0;
            if (!renderer.IsStatic || isHighlighted)
                return false;
        }
        if (state.Cell is not null)
        {
            if (state.IsMerged)
                renderer.Rest();
            return state.IsMerged;
        }
        if (++state.UnchangedFrames > (renderer.IsStatic ? 0 : FramesUntilStatic) && CanMerge(renderer, material))
            Join(renderer, state);
        return false;
    }

    /// <summary>Removes an object from the merged mesh, so that it can be hidden or drawn separately.</summary>
    public void CutOut(MeshRenderer renderer)
    {
        renderer.WakeUp();
        if (renderer.DrawData is RendererState state)
            Leave(renderer, state);
    }

    private static bool CanMerge(MeshRenderer renderer, Material material) =>
        material is { Surface: Surface.Thing, Blend: Blend.Opaque, IsUnlit: false, Outline: 0 } && material.Look.IsPlain
        && renderer.Tint.A >= 1 && renderer.Object.Layer is not (Layer.UI or Layer.RenderFront0)
        && renderer.Mesh is { Count: > 0 and <= MaxVertices };

    private void Join(MeshRenderer renderer, RendererState state)
    {
        var at = renderer.Bounds.Center;
        var key = ((int)MathF.Floor(at.X / CellSize), (int)MathF.Floor(at.Z / CellSize), renderer.CastsShadow);
        if (!cells.TryGetValue(key, out var cell))
            cells[key] = cell = new() { CastsShadow = renderer.CastsShadow };
        cell.Bounds = cell.Members.Count == 0 ? renderer.Bounds : cell.Bounds.Including(renderer.Bounds);
        cell.Members.Add(renderer);
        cell.LastChange = frame;
        state.Cell = cell;
        state.IsMerged = false;
        if (cell.IsAsleep)
            Wake(cell);
        else
            Wait(cell);
    }

    private void Leave(MeshRenderer renderer, RendererState state)
    {
        if (state.Cell is not { } cell)
            return;
        cell.Members.Remove(renderer);
        cell.LastChange = frame;
        if (state.IsMerged)
        {
            cell.Mesh?.Erase(state.Solid);
            cell.Mesh?.Erase(state.Foliage);
            cell.ErasedVertices += state.Solid.End.Value - state.Solid.Start.Value + state.Foliage.End.Value - state.Foliage.Start.Value;
            int vertices = 3 * (cell.Mesh?.Triangles ?? 0);
            if (cell.Members.Count == 0 || cell.ErasedVertices > vertices / 2)
                Wait(cell);
        }
        state.Cell = null;
        state.IsMerged = false;
    }

    private void Wait(Cell cell)
    {
        if (cell.IsWaiting)
            return;
        cell.IsWaiting = true;
        waiting.Add(cell);
    }

    private static void Merge(Cell cell)
    {
        cell.IsWaiting = false;
        cell.IsAsleep = false;
        cell.ErasedVertices = 0;
        cell.Mesh?.Dispose();
        cell.Mesh = null;
        cell.Materials.Clear();
        int count = 0;
        foreach (var member in cell.Members)
        {
            count += member.Mesh!.Count;
            var painted = (member.Material, member.Material.Version);
            if (!cell.Materials.Contains(painted))
                cell.Materials.Add(painted);
        }
        if (count == 0)
            return;
        var vertices = GpuMesh.TemporaryVertices(count);
        int at = 0;
        Bounds? bounds = null;
        foreach (var member in cell.Members)
        {
            var state = (RendererState)member.DrawData!;
            state.Solid = Write(member, 0, member.Mesh!.FoliageStart, vertices, ref at);
            state.IsMerged = true;
            bounds = bounds?.Including(member.Bounds) ?? member.Bounds;
        }
        int foliageStart = at;
        foreach (var member in cell.Members)
            ((RendererState)member.DrawData!).Foliage = Write(member, member.Mesh!.FoliageStart, member.Mesh.Count, vertices, ref at);
        cell.Mesh = new(vertices, foliageStart);
        cell.Bounds = bounds ?? default;
    }

    private static Range Write(MeshRenderer member, int from, int to, Span<GpuMesh.Vertex> vertices, ref int at)
    {
        int first = at;
        at += to - from;
        GpuMesh.Place(member.Mesh!, from, to, member.Transform.WorldMatrix, member.Material.BaseColor * member.Tint, vertices[first..]);
        return first..at;
    }
}
