using System.Numerics;

namespace Engine;

/// <summary>Base class for components that draw something in the world.</summary>
public abstract class Renderer : Component
{
    /// <summary>All active renderers. Those that are checked every rendered frame come first, then those at rest (see <see cref="Rest"/>).</summary>
    internal static readonly List<Renderer> Active = [];

    /// <summary>Number of <see cref="Active"/> renderers that aren't at rest.</summary>
    internal static int Awake { get; private set; }

    /// <summary>Deactivated renderers that must still be removed from merged meshes.</summary>
    internal static readonly List<Renderer> Removed = [];

    [Authored] private Material?[] materials = [];
    private int owned;
    private int activeIndex = -1;
    private Bounds bounds;
    private int boundsVersion = -1;

    /// <summary>Data that Engine.Desktop keeps to draw this renderer.</summary>
    internal object? DrawData;

    /// <summary>Tint for this renderer only. The colors of its materials are multiplied by it.</summary>
    public Color Tint
    {
        get;
        set
        {
            field = value;
            WakeUp();
        }
    } = Color.White;

    /// <summary>Color that is drawn over the surface, with its own opacity. Used for hit flashes.</summary>
    [NotAuthored]
    public Color Cover
    {
        get;
        set
        {
            field = value;
            WakeUp();
        }
    } = Color.Transparent;

    /// <summary>Color of the light along the edges, for effects such as ice and enchantments. Values above 1 glow.</summary>
    [NotAuthored]
    public Color EdgeLight
    {
        get;
        set
        {
            field = value;
            WakeUp();
        }
    } = Color.Transparent;

    /// <summary>Color of a line around the whole object that marks it. The opacity (0 to 1) is a factor for its width.</summary>
    public Color Mark
    {
        get;
        set
        {
            field = value;
            WakeUp();
        }
    } = Color.Transparent;

    public bool CastsShadow { get; set; } = true;

    /// <summary>Whether the object becomes see-through where it would hide the hero. All tall objects do so anyway.</summary>
    public bool MakesWay { get; set; }

    /// <summary>Whether the object is in view of the world's camera, even if it is hidden by other objects.</summary>
    public bool IsVisible => activeIndex >= 0 && GameCamera.World.OrNull() is { } camera && camera.CanSee(Bounds);

    /// <summary>The visibility that was last reported to the object's components.</summary>
    internal bool ReportedVisible;

    /// <summary>Bounding box in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            if (boundsVersion == Transform.Version)
                return bounds;
            bounds = InWorld(Transform, LocalBounds);
            boundsVersion = Transform.Version;
            return bounds;
        }
    }

    /// <summary>Bounding box in the object's local space.</summary>
    public abstract Bounds LocalBounds { get; }

    /// <summary>Bounding box of the rest pose in the world, for placing things above the object.</summary>
    public virtual Bounds RestingBounds => Bounds;

    /// <summary>Number of material slots.</summary>
    public virtual int SlotCount => 1;

    /// <summary>Material of the first slot, shared with all other objects that use it.</summary>
    public Material Material
    {
        get => GetMaterial(0);
        set => SetMaterial(0, value);
    }

    /// <summary>Incremented when the mesh or a material is replaced.</summary>
    internal int LookVersion { get; private set; }

    public Material GetMaterial(int slot) => slot < materials.Length && materials[slot] is { } own ? own : DefaultMaterial(slot);

    /// <summary>Sets the material of a slot. Null restores the model's own material.</summary>
    public void SetMaterial(int slot, Material? material)
    {
        if (slot >= materials.Length)
            Array.Resize(ref materials, Math.Max(slot + 1, SlotCount));
        materials[slot] = material;
        owned &= ~(1 << slot);
        LookVersion++;
        WakeUp();
    }

    /// <summary>Returns a private copy of a slot's material, created on the first call.</summary>
    public Material OwnMaterial(int slot = 0)
    {
        if ((owned & 1 << slot) == 0)
        {
            SetMaterial(slot, GetMaterial(slot).Copy());
            owned |= 1 << slot;
        }
        return materials[slot]!;
    }

    /// <summary>Sets the material of all slots. Null restores the model's own materials.</summary>
    public void SetAllMaterials(Material? material)
    {
        for (int i = SlotCount - 1; i >= 0; i--)
            SetMaterial(i, material);
    }

    protected virtual Material DefaultMaterial(int slot) => Material.Default;

    /// <summary>Call this after the mesh has been replaced.</summary>
    private protected void ShapeChanged()
    {
        boundsVersion = -1;
        LookVersion++;
        WakeUp();
    }

    /// <summary>Marks the renderer as merged with its neighbors. It isn't checked again until it moves or its look changes.</summary>
    internal void Rest()
    {
        if (activeIndex < 0 || activeIndex >= Awake || Transform.Resting is not null)
            return;
        Transform.Resting = this;
        Swap(activeIndex, --Awake);
    }

    internal void WakeUp()
    {
        if (activeIndex < Awake)
            return;
        Transform.Resting = null;
        Swap(activeIndex, Awake++);
    }

    private static void Swap(int one, int other)
    {
        (Active[one], Active[other]) = (Active[other], Active[one]);
        Active[one].activeIndex = one;
        Active[other].activeIndex = other;
    }

    protected override void Activated()
    {
        if (activeIndex >= 0)
            return;
        activeIndex = Active.Count;
        Active.Add(this);
        Swap(activeIndex, Awake++);
    }

    protected override void Deactivated()
    {
        if (activeIndex < 0)
            return;
        // Fill the gap with the last renderer instead of shifting the list, because thousands can be removed at the same time.
        WakeUp();
        Swap(activeIndex, --Awake);
        Swap(activeIndex, Active.Count - 1);
        Active.RemoveAt(Active.Count - 1);
        activeIndex = -1;
        if (DrawData is not null)
            Removed.Add(this);
        Lifecycle.SetVisible(this, false);
    }

    /// <summary>Notifies components when their object enters or leaves the view of the world's camera.</summary>
    internal static void TellVisibility()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        var frustum = new Frustum(camera.View * camera.Projection);
        for (int i = 0; i < Active.Count; i++)
            if ((Active[i].Object.HeardHooks & Hooks.Visibility) != 0)
                Lifecycle.SetVisible(Active[i], frustum.Touches(Active[i].Bounds));
    }

    internal static void Reset()
    {
        foreach (var renderer in Active)
        {
            renderer.activeIndex = -1;
            renderer.Transform.Resting = null;
        }
        Active.Clear();
        Awake = 0;
        Material.Reload();
    }

    /// <summary>Converts a box from local to world space.</summary>
    private protected static Bounds InWorld(Transform transform, Bounds local)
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

/// <summary>Provides one shared material for each slot color.</summary>
internal static class SlotMaterials
{
    private const float CreatureOutline = 1.6f;
    private static readonly Dictionary<Color, Material> cache = [];

    public static Material Get(Color color) =>
        cache.TryGetValue(color, out var material) ? material : cache[color] = new() { Name = color.ToHex(), BaseColor = color, Outline = CreatureOutline };
}

/// <summary>Provides each model as a single rigid mesh that includes the colors of its slots.</summary>
internal static class RestingMeshes
{
    private static readonly Dictionary<string, Mesh?> cache = [];

    public static Mesh? Get(string model)
    {
        if (cache.TryGetValue(model, out var mesh))
            return mesh;
        return cache[model] = Models.Get(model) is { } data ? Merge(model, data.Surfaces) : null;
    }

    private static Mesh Merge(string name, IReadOnlyList<ModelSurface> surfaces)
    {
        // Most models have only one surface. Everything except its colors can be shared.
        if (surfaces is [var (_, color, only)])
            return new(name)
            {
                Positions = only.Positions,
                Normals = only.Normals,
                SmoothNormals = only.SmoothNormals,
                Colors = color == Color.White ? only.Colors : Array.ConvertAll(only.Colors, c => (c * color).WithAlpha(c.A)),
                Paints = only.Paints,
                Sways = only.Sways,
                Bounds = only.Bounds,
            };
        bool isPainted = surfaces.Any(s => s.Mesh.Paints is not null);
        return new(name)
        {
            Positions = [.. surfaces.SelectMany(s => s.Mesh.Positions)],
            Normals = [.. surfaces.SelectMany(s => s.Mesh.Normals)],
            SmoothNormals = [.. surfaces.SelectMany(s => s.Mesh.SmoothNormals)],
            Colors = [.. surfaces.SelectMany(s => s.Mesh.Colors.Select(c => (c * s.Color).WithAlpha(c.A)))],
            Paints = isPainted ? [.. surfaces.SelectMany(s => s.Mesh.Paints ?? new Paint[s.Mesh.Positions.Length])] : null,
            Sways = isPainted ? [.. surfaces.SelectMany(s => s.Mesh.Sways ?? new byte[s.Mesh.Positions.Length])] : null,
            Bounds = surfaces.Count == 0 ? default : surfaces.Select(s => s.Mesh.Bounds).Aggregate((a, b) => a.Including(b)),
        };
    }
}
