using System.Numerics;

namespace Engine;

/// <summary>Something that is drawn in the world.</summary>
public abstract class Renderer : Component
{
    internal static readonly List<Renderer> Active = [];
    private int activeIndex = -1;
    private Material[] materials = [];

    /// <summary>Multiplies what the material says, for this renderer alone.</summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>Painted over the surface, by its opacity: hit flashes.</summary>
    [NotAuthored] public Color Cover { get; set; } = Color.Clear;

    /// <summary>Light along the outline: ice, enchantments. Above 1 it shines.</summary>
    [NotAuthored] public Color EdgeLight { get; set; } = Color.Clear;

    public bool CastsShadow { get; set; } = true;

    /// <summary>Seen by a camera in the last drawn frame.</summary>
    [NotAuthored]
    public bool IsVisible { get; internal set; }

    /// <summary>The box around it in the world.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>The box around it at rest: for what hangs above it.</summary>
    public virtual Bounds RestingBounds => Bounds;

    /// <summary>How many materials the surfaces ask for.</summary>
    public virtual int SlotCount => 1;

    /// <summary>The material of the first slot.</summary>
    [NotAuthored]
    public Material Material
    {
        get => GetMaterial(0);
        set => SetMaterial(0, value);
    }

    public Material GetMaterial(int slot) => slot < materials.Length && materials[slot] is { } own ? own : DefaultMaterial(slot);

    public void SetMaterial(int slot, Material material)
    {
        if (slot >= materials.Length)
            Array.Resize(ref materials, Math.Max(slot + 1, SlotCount));
        materials[slot] = material;
    }

    /// <summary>The slot's material as a private copy, made on the first call.</summary>
    public Material OwnMaterial(int slot = 0)
    {
        var present = GetMaterial(slot);
        if (owned.Contains(present))
            return present;
        var copy = present.Copy();
        owned.Add(copy);
        SetMaterial(slot, copy);
        return copy;
    }

    private readonly HashSet<Material> owned = [];

    /// <summary>All slots show one material, or their own again with null.</summary>
    public void SetAllMaterials(Material? material)
    {
        if (material is null)
        {
            materials = [];
            return;
        }
        for (int i = 0; i < SlotCount; i++)
            SetMaterial(i, material);
    }

    protected virtual Material DefaultMaterial(int slot) => Material.Default;

    protected override void Activated()
    {
        activeIndex = Active.Count;
        Active.Add(this);
    }

    protected override void Deactivated()
    {
        if (activeIndex < 0)
            return;
        // The last one takes the free place: thousands come and go at once.
        var last = Active[^1];
        Active[activeIndex] = last;
        last.activeIndex = activeIndex;
        Active.RemoveAt(Active.Count - 1);
        activeIndex = -1;
        IsVisible = false;
    }

    internal static void Reset() => Active.Clear();

    /// <summary>The box in the world around a box in an object's space.</summary>
    protected static Bounds InWorld(Transform transform, Bounds local)
    {
        var matrix = transform.WorldMatrix;
        var extents = local.Extents;
        var size = 2 * new Vector3(
            MathF.Abs(matrix.M11) * extents.X + MathF.Abs(matrix.M21) * extents.Y + MathF.Abs(matrix.M31) * extents.Z,
            MathF.Abs(matrix.M12) * extents.X + MathF.Abs(matrix.M22) * extents.Y + MathF.Abs(matrix.M32) * extents.Z,
            MathF.Abs(matrix.M13) * extents.X + MathF.Abs(matrix.M23) * extents.Y + MathF.Abs(matrix.M33) * extents.Z);
        return new(Vector3.Transform(local.Center, matrix), size);
    }
}

/// <summary>Draws a rigid mesh, or a model below <c>content/models</c> at rest.</summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] private string model = "";
    private Mesh? mesh;

    /// <summary>Never moves: the drawing merges it with its neighbours.</summary>
    public bool IsStatic { get; set; }

    [NotAuthored]
    public string Model
    {
        get => model;
        set => (model, mesh) = (value, null);
    }

    /// <summary>The triangles; setting them replaces the model's.</summary>
    [NotAuthored]
    public Mesh? Mesh
    {
        get => mesh ??= model.Length > 0 ? RestingMeshes.Get(model) : null;
        set => mesh = value;
    }

    public override Bounds Bounds => Mesh is { } shown ? InWorld(Transform, shown.Bounds) : new(Transform.Position, default);
}

/// <summary>Draws a model that moves with a <see cref="Skeleton"/> on the same object or above.</summary>
public sealed class SkinnedRenderer : Renderer
{
    [Authored] private string model = "";
    private ModelData? data;
    private Skeleton? skeleton;
    private readonly List<Material> defaults = [];

    /// <summary>What is shown: the skeleton's own model when empty, or something worn on the same bones.</summary>
    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            if (model == value)
                return;
            (model, data) = (value, null);
            defaults.Clear();
        }
    }

    public Skeleton? Skeleton => skeleton.Alive() ? skeleton : skeleton = GetInParents<Skeleton>();

    public ModelData? Data => data ??= model.Length > 0 ? Models.Get(model) : Skeleton?.Model;

    public IReadOnlyList<ModelSurface> Surfaces => Data?.Surfaces ?? [];

    public override int SlotCount => Surfaces.Count;

    /// <summary>Generous, since limbs reach out of the box at rest.</summary>
    public override Bounds Bounds => Data is { } shown
        ? InWorld(Transform, new(shown.Bounds.Center, shown.Bounds.Size * 1.5f))
        : new(Transform.Position, default);

    public override Bounds RestingBounds => Data is { } shown ? InWorld(Transform, shown.Bounds) : Bounds;

    protected override Material DefaultMaterial(int slot)
    {
        while (defaults.Count <= slot)
            defaults.Add(SlotMaterials.Get(defaults.Count < Surfaces.Count ? Surfaces[defaults.Count].Color : Color.White));
        return defaults[slot];
    }
}

/// <summary>One shared material for each authored colour.</summary>
internal static class SlotMaterials
{
    private const float CreatureOutline = 1.6f;
    private static readonly Dictionary<Color, Material> known = [];

    public static Material Get(Color color) =>
        known.TryGetValue(color, out var material) ? material : known[color] = new() { Name = color.ToHex(), BaseColor = color, Outline = CreatureOutline };
}

/// <summary>Models as one rigid mesh each, with the colours of their slots.</summary>
internal static class RestingMeshes
{
    private static readonly Dictionary<string, Mesh?> known = [];

    public static Mesh? Get(string model)
    {
        if (known.TryGetValue(model, out var mesh))
            return mesh;
        return known[model] = Models.Get(model) is { } data ? Merge(model, data.Surfaces) : null;
    }

    public static void Reset() => known.Clear();

    private static Mesh Merge(string name, IReadOnlyList<ModelSurface> surfaces) => new(name)
    {
        Positions = [.. surfaces.SelectMany(s => s.Mesh.Positions)],
        Normals = [.. surfaces.SelectMany(s => s.Mesh.Normals)],
        SmoothNormals = [.. surfaces.SelectMany(s => s.Mesh.SmoothNormals)],
        Colors = [.. surfaces.SelectMany(s => s.Mesh.Colors.Select(c => (c * s.Color).WithAlpha(c.A)))],
        Bounds = surfaces.Count == 0 ? default : surfaces.Select(s => s.Mesh.Bounds).Aggregate((a, b) => a.Including(b)),
    };
}
