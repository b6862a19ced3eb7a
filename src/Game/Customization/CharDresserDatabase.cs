using Newtonsoft.Json;

namespace Game;

/// <summary>What one body can wear, and its colours. Outfits keep keys and positions of these lists.</summary>
[DataFolder("dresser")]
public sealed class CharDresserDatabase : DataAsset
{
    /// <summary>Width of the outline, as creatures have it.</summary>
    private const float Outline = 1.6f;

    private static readonly ModelPicture portrait = new(Center: new(0, 1.57f, 0), Height: 1.06f, Turn: 24);

    public DressOption body = new();
    public OrderedDictionary<SetType, OrderedDictionary<EquipmentSlot, ArmorOption>> armors = [];
    public OrderedDictionary<Costumes, CostumeOption> costumes = [];
    public OrderedDictionary<int, DressOption> hairs = [];
    public OrderedDictionary<int, DressOption> beards = [];
    public OrderedDictionary<int, DressOption> moustaches = [];

    /// <summary>The materials of <see cref="colors"/>.</summary>
    [JsonIgnore] public OrderedDictionary<ColorOptionType, List<Material>> colorOptions = [];

    /// <summary>Another body: hair, armour, costumes and colours that are not written here are the same as there.</summary>
    [JsonProperty] private readonly string like = "";

    /// <summary>A see-through one lies on the skin below it. Beards have the colours of the hair unless they have their own.</summary>
    [JsonProperty] private readonly OrderedDictionary<ColorOptionType, List<Color>> colors = [];

    /// <summary>The picture of a body's head, or of hair as it sits on it; hair is white, to be tinted.</summary>
    public Sprite GetIcon(DressOption option) =>
        option.optionalIcon ??= option == body
            ? portrait.Draw(body.prefabs[0].Key)
            : portrait.Draw(option.prefabs[0].Key, before: body.prefabs[0].Key, isWhite: true);

    /// <summary>The body's head with some hair, to choose the body by.</summary>
    public Sprite GetPortrait(int hair) =>
        portrait.Draw(body.prefabs[0].Key, with: hairs.TryGetValue(hair, out var option) ? option.prefabs[0].Key : null);

    public OrderedDictionary<int, DressOption> ModelsOf(CustomizationHairSubcategory kind) => kind switch
    {
        CustomizationHairSubcategory.Hair => hairs,
        CustomizationHairSubcategory.Beard => beards,
        CustomizationHairSubcategory.Moustache => moustaches,
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, null),
    };

    /// <summary>A position outside the list counts as the nearest one.</summary>
    public Material? GetColorMaterial(ColorOptionType option, int index) =>
        colorOptions.GetValueOrDefault(option) is { Count: > 0 } list ? list[Math.Clamp(index, 0, list.Count - 1)] : null;

    protected override void Loaded()
    {
        foreach (var (option, list) in colors)
            colorOptions[option] = [.. list.Select(static color => new Material
            {
                Name = color.ToHex(),
                BaseColor = color,
                Blend = color.A < 1 ? Blend.Alpha : Blend.Opaque,
                Outline = color.A < 1 ? 0 : Outline,
            })];
        if (colorOptions.TryGetValue(ColorOptionType.Hair, out var hair))
        {
            colorOptions.TryAdd(ColorOptionType.Beard, hair);
            colorOptions.TryAdd(ColorOptionType.Moustache, hair);
        }
        if (like.Length == 0 || Data.Get<CharDresserDatabase>(like) is not { } other)
            return;
        // The same lists, not equal ones: what both bodies wear stays on when one changes into the other.
        (armors, costumes, hairs) = (Own(armors, other.armors), Own(costumes, other.costumes), Own(hairs, other.hairs));
        foreach (var (option, list) in other.colorOptions)
            colorOptions.TryAdd(option, list);

        static OrderedDictionary<TKey, TValue> Own<TKey, TValue>(
            OrderedDictionary<TKey, TValue> own, OrderedDictionary<TKey, TValue> others) where TKey : notnull =>
            own.Count > 0 ? own : others;
    }

    /// <summary>Something to wear.</summary>
    public class DressOption
    {
        /// <summary>Its picture; without one it is drawn from the model.</summary>
        public Sprite? optionalIcon;

        /// <summary>Plain models, or templates for more than that; worn together. The list itself tells options apart.</summary>
        public List<TemplateReference> prefabs = [];
    }

    public class ArmorOption : DressOption
    {
        public OrderedDictionary<BlendShapeAlterer, BlendShapeAltererDetails> blendShapeAlterers = [];
    }

    public class CostumeOption : DressOption
    {
        public OrderedDictionary<BlendShapeAlterer, BlendShapeAltererDetails> blendShapeAlterers = [];
    }

    public class BlendShapeAltererDetails
    {
        /// <summary>Shapes by their place in the model's list, and how far they are on (0 to 100).</summary>
        public OrderedDictionary<int, float> blendShapeKeyAndWeight = [];
    }

    /// <summary>A gathering tool in the hand.</summary>
    [Authored]
    public class ProfessionTool
    {
        public SceneObject[] toolParts = [];

        /// <summary>Its working end.</summary>
        public Transform toolTip = null!;

        /// <summary>The line of the fishing rod.</summary>
        public LineRenderer? toolComponent;
    }
}
