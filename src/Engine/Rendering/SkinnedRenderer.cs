namespace Engine;

/// <summary>
/// Draws a model that moves with a <see cref="Skeleton"/> on the same object or above. Several can share one skeleton:
/// the bones of each model are found by their names.
/// </summary>
public sealed class SkinnedRenderer : Renderer
{
    /// <summary>Limbs reach out of the box at rest.</summary>
    private const float RoomForMoves = 1.5f;

    [Authored] private string model = "";
    private ModelData? data;
    private Skeleton? skeleton;
    private Material[] defaults = [];
    private int[]? boneMap;
    private BoneTree? mappedTo;

    /// <summary>What is shown: the skeleton's own model when empty, or something worn on the same bones.</summary>
    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            if (model == value)
                return;
            model = value;
            Forget();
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
                Forget();
                data = present;
            }
            return data;
        }
    }

    public IReadOnlyList<ModelSurface> Surfaces => Data?.Surfaces ?? [];

    public override int SlotCount => Surfaces is [.., var last] ? last.Slot + 1 : 0;

    public override Bounds LocalBounds => Data is { } shown ? new(shown.Bounds.Center, shown.Bounds.Size * RoomForMoves) : default;

    public override Bounds RestingBounds => Data is { } shown ? InWorld(Transform, shown.Bounds) : Bounds;

    /// <summary>For each bone of the shown model the skeleton's bone of that name, or −1; null when they are the same.</summary>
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

    /// <summary>By its place in the model's list; 0 for an unknown one.</summary>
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
        // It may hang on another one when it comes back.
        skeleton = null;
    }

    private void Forget()
    {
        (data, defaults, mappedTo, boneMap) = (null, [], null, null);
        ShapeChanged();
    }
}
