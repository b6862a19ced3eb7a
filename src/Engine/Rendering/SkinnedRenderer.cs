namespace Engine;

/// <summary>
/// Draws a model that moves with a <see cref="Skeleton"/> on the same object or a parent. Several renderers can share a skeleton: bones are matched by name.
/// </summary>
public sealed class SkinnedRenderer : Renderer
{
    /// <summary>Factor for the size of the bounding box. Moving limbs extend beyond the box of the rest pose.</summary>
    private const float BoundsFactor = 1.5f;

    [Authored] private string model = "";
    private ModelData? data;
    private Skeleton? skeleton;
    private Material[] defaults = [];
    private int[]? boneMap;
    private BoneTree? mappedTo;

    /// <summary>Name of the model to draw, for something that is worn on the skeleton's bones. If empty, the skeleton's own model is drawn.</summary>
    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            if (model == value)
                return;
            model = value;
            ClearModel();
        }
    }

    public Skeleton? Skeleton => skeleton.Alive() ? skeleton : skeleton = GetInParents<Skeleton>();

    public ModelData? Data
    {
        get
        {
            if (model.Length > 0)
                return data ??= Models.Get(model);
            var present = Skeleton?.Model;
            if (!ReferenceEquals(present, data))
            {
                ClearModel();
                data = present;
            }
            return data;
        }
    }

    public IReadOnlyList<ModelSurface> Surfaces => Data?.Surfaces ?? [];

    public override int SlotCount => Surfaces is [.., var last] ? last.Slot + 1 : 0;

    public override Bounds LocalBounds => Data is { } data ? new(data.Bounds.Center, data.Bounds.Size * BoundsFactor) : default;

    public override Bounds RestingBounds => Data is { } data ? InWorld(Transform, data.Bounds) : Bounds;

    /// <summary>For each bone of the model, the index of the skeleton's bone with the same name, or −1. Null if the bones are the same.</summary>
    internal int[]? BoneMap
    {
        get
        {
            if (Data?.Bones is not { } own || Skeleton?.Bones is not { } bones || ReferenceEquals(own, bones))
                return null;
            if (ReferenceEquals(mappedTo, bones))
                return boneMap;
            mappedTo = bones;
            var map = new int[own.Count];
            bool isSame = true;
            for (int i = 0; i < map.Length; i++)
            {
                map[i] = bones.IndexOf(own.Names[i]);
                isSame &= map[i] == i;
            }
            return boneMap = isSame ? null : map;
        }
    }

    public int ShapeCount => Data?.Shapes.Count ?? 0;

    /// <summary>Returns the weight (0 to 100) of the blend shape with the given index in the model, or 0 if there is none.</summary>
    public float GetShape(int index) => index >= 0 && index < ShapeCount && Skeleton is { } bones ? bones.GetShape(Data!.Shapes[index]) : 0;

    public void SetShape(int index, float weight)
    {
        if (index >= 0 && index < ShapeCount)
            Skeleton?.SetShape(Data!.Shapes[index], weight);
    }

    protected override Material DefaultMaterial(int slot)
    {
        if (defaults.Length == 0 && Surfaces.Count > 0)
        {
            defaults = new Material[SlotCount];
            Array.Fill(defaults, Material.Default);
            foreach (var surface in Surfaces)
                defaults[surface.Slot] = SlotMaterials.Get(surface.Color);
        }
        return slot < defaults.Length ? defaults[slot] : Material.Default;
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        // The object may belong to another skeleton when it is activated again.
        skeleton = null;
    }

    private void ClearModel()
    {
        data = null;
        defaults = [];
        mappedTo = null;
        boneMap = null;
        ShapeChanged();
    }
}
