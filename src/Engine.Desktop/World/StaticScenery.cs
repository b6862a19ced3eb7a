using System.Diagnostics;
using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// Merges what stands still into one mesh for each square of the land. A thing that moves, changes or goes is cut out at once and drawn by itself;
/// squares are merged anew when they have come to rest, a few in each frame. Far squares have no mesh as long as nobody sees them.
/// </summary>
internal sealed class StaticScenery
{
    private const float CellSize = 20;

    /// <summary>Frames without a change after which a thing counts as still.</summary>
    private const int Patience = 40;

    /// <summary>Bigger ones are worth a call of their own, and are seen or not by themselves.</summary>
    private const int MostVertices = 12000;

    /// <summary>Time for merging in one frame; what waits is drawn by itself meanwhile.</summary>
    private const double MillisecondsAFrame = 3;

    /// <summary>A square gets its mesh when it lies so near beside the picture, and loses it when it lies so far.</summary>
    private const float Near = 6, Far = 12;

    private readonly Dictionary<(int, int, bool), Cell> cells = [];
    private readonly List<Cell> waiting = [];
    private int frame;

    /// <summary>What is known of one renderer.</summary>
    private sealed class Spot
    {
        public int Version, LookVersion, MaterialVersion, Calm;

        /// <summary>Its places in the square's mesh: leaves stand apart.</summary>
        public Range Solid, Leaves;

        public Material? Material;
        public Color Tint;
        public Cell? Cell;

        /// <summary>Part of the square's mesh, not only waiting for it.</summary>
        public bool IsMerged;
    }

    public sealed class Cell
    {
        internal readonly List<MeshRenderer> Members = [];

        /// <summary>What its mesh was painted with. Many share a material, so nobody tells them when it changes.</summary>
        internal readonly List<(Material Material, int Version)> Materials = [];
        internal int LastChange, Erased;
        internal bool IsWaiting;

        /// <summary>Far from being seen: its members are at rest without a mesh.</summary>
        internal bool IsAsleep;
        public GpuMesh? Mesh;
        public Bounds Bounds;
        public bool CastsShadow;
    }

    public Dictionary<(int, int, bool), Cell>.ValueCollection Cells => cells.Values;

    /// <summary>Cuts out what is shown no longer, and merges squares that have come to rest.</summary>
    public void Refresh(in Frustum frustum, Frustum? sunFrustum)
    {
        frame++;
        foreach (var gone in Renderer.Left)
            if (gone.Drawn is Spot spot)
            {
                Leave((MeshRenderer)gone, spot);
                gone.Drawn = null;
            }
        Renderer.Left.Clear();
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
            if (Stopwatch.GetElapsedTime(begin).TotalMilliseconds > MillisecondsAFrame)
                break;
        }
    }

    private static bool IsNeeded(Cell cell, in Frustum frustum, Frustum? sunFrustum)
    {
        var around = cell.Bounds with { Size = cell.Bounds.Size + new Vector3(2, 0, 2) * (cell.IsAsleep ? Near : Far) };
        return frustum.Touches(around) || cell.CastsShadow && sunFrustum is { } sun && sun.Touches(around);
    }

    /// <summary>Until it is merged, each of its members is drawn by itself.</summary>
    private void Wake(Cell cell)
    {
        cell.IsAsleep = false;
        foreach (var member in cell.Members)
        {
            ((Spot)member.Drawn!).IsMerged = false;
            member.WakeUp();
        }
        Wait(cell);
    }

    private static void Sleep(Cell cell)
    {
        (cell.IsWaiting, cell.IsAsleep, cell.Erased) = (false, true, 0);
        cell.Mesh?.Dispose();
        cell.Mesh = null;
        cell.Materials.Clear();
        foreach (var member in cell.Members)
        {
            var spot = (Spot)member.Drawn!;
            (spot.IsMerged, spot.Solid, spot.Leaves) = (true, default, default);
        }
    }

    /// <summary>Whether a thing is drawn with its square. Ask once a frame, after its bounds have been read; then it rests until something changes.</summary>
    public bool Holds(MeshRenderer renderer)
    {
        var material = renderer.Material;
        if (renderer.Drawn is not Spot spot)
            renderer.Drawn = spot = new() { Version = -1 };
        if (spot.Version != renderer.Transform.Version || spot.LookVersion != renderer.LookVersion || spot.Material != material
            || spot.MaterialVersion != material.Version || spot.Tint != renderer.Tint || renderer.Cover.A + renderer.EdgeLight.A > 0)
        {
            Leave(renderer, spot);
            (spot.Version, spot.LookVersion, spot.Material, spot.MaterialVersion, spot.Tint, spot.Calm)
                = (renderer.Transform.Version, renderer.LookVersion, material, material.Version, renderer.Tint, 0);
            if (!renderer.IsStatic || renderer.Cover.A + renderer.EdgeLight.A > 0)
                return false;
        }
        if (spot.Cell is not null)
        {
            if (spot.IsMerged)
                renderer.Rest();
            return spot.IsMerged;
        }
        if (++spot.Calm > (renderer.IsStatic ? 0 : Patience) && CanMerge(renderer, material))
            Join(renderer, spot);
        return false;
    }

    /// <summary>It is not to be seen now.</summary>
    public void CutOut(MeshRenderer renderer)
    {
        renderer.WakeUp();
        if (renderer.Drawn is Spot spot)
            Leave(renderer, spot);
    }

    private static bool CanMerge(MeshRenderer renderer, Material material) =>
        material is { Surface: Surface.Thing, Blend: Blend.Opaque, IsUnlit: false, Outline: 0 } && material.Look.IsPlain
        && renderer.Tint.A >= 1 && renderer.Object.Layer is not (Layer.UI or Layer.RenderFront0)
        && renderer.Mesh is { Count: > 0 and <= MostVertices };

    private void Join(MeshRenderer renderer, Spot spot)
    {
        var at = renderer.Bounds.Center;
        var key = ((int)MathF.Floor(at.X / CellSize), (int)MathF.Floor(at.Z / CellSize), renderer.CastsShadow);
        if (!cells.TryGetValue(key, out var cell))
            cells[key] = cell = new() { CastsShadow = renderer.CastsShadow };
        cell.Bounds = cell.Members.Count == 0 ? renderer.Bounds : cell.Bounds.Including(renderer.Bounds);
        cell.Members.Add(renderer);
        cell.LastChange = frame;
        (spot.Cell, spot.IsMerged) = (cell, false);
        if (cell.IsAsleep)
            Wake(cell);
        else
            Wait(cell);
    }

    private void Leave(MeshRenderer renderer, Spot spot)
    {
        if (spot.Cell is not { } cell)
            return;
        cell.Members.Remove(renderer);
        cell.LastChange = frame;
        if (spot.IsMerged)
        {
            cell.Mesh?.Erase(spot.Solid);
            cell.Mesh?.Erase(spot.Leaves);
            cell.Erased += spot.Solid.End.Value - spot.Solid.Start.Value + spot.Leaves.End.Value - spot.Leaves.Start.Value;
            if (cell.Members.Count == 0 || cell.Erased > (cell.Mesh?.Triangles ?? 0) * 3 / 2)
                Wait(cell);
        }
        (spot.Cell, spot.IsMerged) = (null, false);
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
        (cell.IsWaiting, cell.IsAsleep, cell.Erased) = (false, false, 0);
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
        var vertices = GpuMesh.Room(count);
        int at = 0;
        Bounds? bounds = null;
        foreach (var member in cell.Members)
        {
            var spot = (Spot)member.Drawn!;
            spot.Solid = Write(member, 0, member.Mesh!.FirstLeaf, vertices, ref at);
            spot.IsMerged = true;
            bounds = bounds?.Including(member.Bounds) ?? member.Bounds;
        }
        int firstLeaf = at;
        foreach (var member in cell.Members)
            ((Spot)member.Drawn!).Leaves = Write(member, member.Mesh!.FirstLeaf, member.Mesh.Count, vertices, ref at);
        cell.Mesh = new(vertices, firstLeaf);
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
