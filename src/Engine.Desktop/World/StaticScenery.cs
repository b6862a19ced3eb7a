using System.Numerics;

namespace Engine.Desktop;

/// <summary>Merges everything that never moves into one mesh for each square of the land.</summary>
internal sealed class StaticScenery
{
    private const float CellSize = 36;
    private readonly Dictionary<(int, int, Material), Cell> cells = [];
    private readonly HashSet<MeshRenderer> merged = [];
    private readonly HashSet<MeshRenderer> seen = [];

    public sealed class Cell(Material material)
    {
        public readonly HashSet<MeshRenderer> Members = [];
        public Material Material => material;
        public GpuMesh? Mesh;
        public Bounds Bounds;
        public bool IsOld = true;
    }

    public IEnumerable<Cell> Cells => cells.Values;

    /// <summary>Looks what came and went; merges anew only the squares concerned.</summary>
    public void Refresh(List<Renderer> renderers)
    {
        seen.Clear();
        foreach (var renderer in renderers)
            if (renderer is MeshRenderer { IsStatic: true, Mesh: not null } mesh && mesh.Material.Blend == Blend.Opaque)
            {
                seen.Add(mesh);
                if (merged.Add(mesh))
                    CellOf(mesh).Members.Add(mesh);
            }
        if (merged.Count != seen.Count)
        {
            merged.IntersectWith(seen);
            foreach (var cell in cells.Values)
                if (cell.Members.RemoveWhere(m => !seen.Contains(m)) > 0)
                    cell.IsOld = true;
        }
        List<(int, int, Material)>? empty = null;
        foreach (var (key, cell) in cells)
            if (cell.Members.Count == 0)
                (empty ??= []).Add(key);
            else if (cell.IsOld)
                Merge(cell);
        foreach (var key in empty ?? [])
            cells.Remove(key);
    }

    private Cell CellOf(MeshRenderer mesh)
    {
        var at = mesh.Transform.Position;
        var key = ((int)MathF.Floor(at.X / CellSize), (int)MathF.Floor(at.Z / CellSize), mesh.Material);
        if (!cells.TryGetValue(key, out var cell))
            cells[key] = cell = new(mesh.Material);
        cell.IsOld = true;
        return cell;
    }

    private static void Merge(Cell cell)
    {
        var vertices = new GpuMesh.Vertex[cell.Members.Sum(m => m.Mesh!.Positions.Length)];
        int at = 0;
        Bounds? bounds = null;
        foreach (var member in cell.Members)
        {
            var mesh = member.Mesh!;
            var matrix = member.Transform.WorldMatrix;
            bool isMirrored = matrix.GetDeterminant() < 0;
            Matrix4x4.Invert(matrix, out var inverse);
            var forNormals = Matrix4x4.Transpose(inverse);
            for (int i = 0; i < mesh.Positions.Length; i++)
            {
                // A mirrored thing shows its faces the other way round.
                int from = isMirrored && i % 3 != 0 ? i + (i % 3 == 1 ? 1 : -1) : i;
                var normal = Vector3.Normalize(Vector3.TransformNormal(mesh.Normals[from], forNormals));
                vertices[at++] = new()
                {
                    Position = Vector3.Transform(mesh.Positions[from], matrix),
                    Normal = normal,
                    Outline = normal,
                    Color = GpuMesh.Pack((mesh.Colors[from] * member.Tint).WithAlpha(mesh.Colors[from].A)),
                    Bone = GpuMesh.Glow(mesh.Colors[from]) << 8,
                };
            }
            bounds = bounds?.Including(member.Bounds) ?? member.Bounds;
        }
        cell.Mesh = new(vertices);
        cell.Bounds = bounds ?? default;
        cell.IsOld = false;
    }
}
