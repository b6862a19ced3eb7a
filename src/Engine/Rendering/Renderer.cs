using System.Numerics;

namespace Engine;

/// <summary>Something that is drawn in the world.</summary>
public abstract class Renderer : Component
{
    /// <summary>First those that the drawing side looks at in every frame, then those at rest (see <see cref="Rest"/>).</summary>
    internal static readonly List<Renderer> Active = [];

    /// <summary>How many of <see cref="Active"/> are not at rest.</summary>
    internal static int Awake { get; private set; }

    /// <summary>Renderers that were merged with others and are shown no longer.</summary>
    internal static readonly List<Renderer> Left = [];

    [Authored] private Material?[] materials = [];
    private int owned;
    private int activeIndex = -1;
    private Bounds bounds;
    private int boundsVersion = -1;

    /// <summary>What the drawing side keeps for this renderer.</summary>
    internal object? Drawn;

    /// <summary>Multiplies what the material says, for this renderer alone.</summary>
    public Color Tint
    {
        get;
        set
        {
            field = value;
            WakeUp();
        }
    } = Color.White;

    /// <summary>Painted over the surface, by its opacity: hit flashes.</summary>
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

    /// <summary>Light along the outline: ice, enchantments. Above 1 it shines.</summary>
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

    public bool CastsShadow { get; set; } = true;

    /// <summary>It opens where it would hide the hero, as everything high does anyway.</summary>
    public bool MakesWay { get; set; }

    /// <summary>The world's camera looks at it; what hides behind other things counts too.</summary>
    public bool IsVisible => activeIndex >= 0 && GameCamera.World.OrNull() is { } camera && camera.CanSee(Bounds);

    /// <summary>What its components were told last.</summary>
    internal bool ToldVisible;

    /// <summary>The box around it in the world.</summary>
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

    /// <summary>The box around it in its object's space.</summary>
    public abstract Bounds LocalBounds { get; }

    /// <summary>The box around it at rest: for what hangs above it.</summary>
    public virtual Bounds RestingBounds => Bounds;

    /// <summary>How many materials the surfaces ask for.</summary>
    public virtual int SlotCount => 1;

    /// <summary>The material of the first slot, shared with whatever else shows it.</summary>
    public Material Material
    {
        get => GetMaterial(0);
        set => SetMaterial(0, value);
    }

    /// <summary>Counts up when other triangles or other materials are shown.</summary>
    internal int LookVersion { get; private set; }

    public Material GetMaterial(int slot) => slot < materials.Length && materials[slot] is { } own ? own : DefaultMaterial(slot);

    /// <summary>Gives a slot another material; null goes back to the model's own.</summary>
    public void SetMaterial(int slot, Material? material)
    {
        if (slot >= materials.Length)
            Array.Resize(ref materials, Math.Max(slot + 1, SlotCount));
        materials[slot] = material;
        owned &= ~(1 << slot);
        LookVersion++;
        WakeUp();
    }

    /// <summary>The slot's material as a private copy, made on the first call.</summary>
    public Material OwnMaterial(int slot = 0)
    {
        if ((owned & 1 << slot) == 0)
        {
            SetMaterial(slot, GetMaterial(slot).Copy());
            owned |= 1 << slot;
        }
        return materials[slot]!;
    }

    /// <summary>All slots show one material, or their own again with null.</summary>
    public void SetAllMaterials(Material? material)
    {
        for (int i = SlotCount - 1; i >= 0; i--)
            SetMaterial(i, material);
    }

    protected virtual Material DefaultMaterial(int slot) => Material.Default;

    /// <summary>Says that other triangles are shown now.</summary>
    private protected void ShapeChanged()
    {
        boundsVersion = -1;
        LookVersion++;
        WakeUp();
    }

    /// <summary>It is drawn with its neighbours: nobody asks for it until it moves or looks different.</summary>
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
        (Active[one].activeIndex, Active[other].activeIndex) = (one, other);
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
        // The last ones take the free places: thousands come and go at once.
        WakeUp();
        Swap(activeIndex, --Awake);
        Swap(activeIndex, Active.Count - 1);
        Active.RemoveAt(Active.Count - 1);
        activeIndex = -1;
        if (Drawn is not null)
            Left.Add(this);
        Lifecycle.SetVisible(this, false);
    }

    /// <summary>Tells those who listen when the world's camera begins or ends to see them.</summary>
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
            (renderer.activeIndex, renderer.Transform.Resting) = (-1, null);
        Active.Clear();
        Awake = 0;
        Material.Reload();
    }

    /// <summary>The box in the world around a box in an object's space.</summary>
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

    private static Mesh Merge(string name, IReadOnlyList<ModelSurface> surfaces)
    {
        // Most have one surface: all but its colour can be shared.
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
