using Newtonsoft.Json;

namespace Game;

/// <summary>Data for the appearance of one body type. Outfits store keys and indexes of these lists, so existing entries must keep theirs.</summary>
[DataFolder("dresser")]
public sealed class CharDresserDatabase : DataAsset
{
    private const float Outline = 1.6f;

    private static readonly ModelPicture portrait = new(Center: new(0, 1.57f, 0), Height: 1.06f, Turn: 24);

    public DressOption body = new();
    public OrderedDictionary<SetType, OrderedDictionary<EquipmentSlot, ArmorOption>> armors = [];
    public OrderedDictionary<Costumes, CostumeOption> costumes = [];
    public OrderedDictionary<int, DressOption> hairs = [];
    public OrderedDictionary<int, DressOption> beards = [];
    public OrderedDictionary<int, DressOption> moustaches = [];

    /// <summary>A material for each of the <see cref="colors"/>, including those of the other body type named by <see cref="like"/>.</summary>
    [JsonIgnore] public OrderedDictionary<ColorOptionType, List<Material>> colorOptions = [];

    /// <summary>Key of another body type. Its hair, armor, costumes and colors are used where this one doesn't define its own.</summary>
    [JsonProperty] private readonly string like = "";

    /// <summary>
    /// Available colors for each part. The skin shows through transparent ones. Beards and mustaches use the hair colors if they don't have their own.
    /// </summary>
    [JsonProperty] private readonly OrderedDictionary<ColorOptionType, List<Color>> colors = [];

    /// <summary>Returns an image of the head, or of hair or a beard in its position on the head. Hair is white so that it can be tinted.</summary>
    public Sprite GetIcon(DressOption option) =>
        option.optionalIcon ??= option == body
            ? portrait.Draw(body.prefabs[0].Key)
            : portrait.Draw(option.prefabs[0].Key, before: body.prefabs[0].Key, isWhite: true);

    /// <summary>Returns an image of the head with hair, which represents this body type.</summary>
    public Sprite GetPortrait(int hair) =>
        portrait.Draw(body.prefabs[0].Key, with: hairs.TryGetValue(hair, out var option) ? option.prefabs[0].Key : null);

    public OrderedDictionary<int, DressOption> ModelsOf(CustomizationHairSubcategory kind) => kind switch
    {
        CustomizationHairSubcategory.Hair => hairs,
        CustomizationHairSubcategory.Beard => beards,
        CustomizationHairSubcategory.Moustache => moustaches,
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, null),
    };

    /// <summary>Returns the material for a color, or null if there are no colors to choose from. The index is clamped to the available colors.</summary>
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
        // Share the lists instead of copying them. Options are compared by reference, so shared clothes stay on when the body type changes.
        armors = OwnOr(armors, other.armors);
        costumes = OwnOr(costumes, other.costumes);
        hairs = OwnOr(hairs, other.hairs);
        foreach (var (option, list) in other.colorOptions)
            colorOptions.TryAdd(option, list);

        static OrderedDictionary<TKey, TValue> OwnOr<TKey, TValue>(
            OrderedDictionary<TKey, TValue> own, OrderedDictionary<TKey, TValue> others) where TKey : notnull =>
            own.Count > 0 ? own : others;
    }

    /// <summary>One of the available models for a part of the character, for example a hairstyle or a helmet.</summary>
    public class DressOption
    {
        /// <summary>The icon. Drawn from the model on first use if it isn't set.</summary>
        public Sprite? optionalIcon;

        /// <summary>Models or templates that are shown together. Options are compared by the identity of this list.</summary>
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
        /// <summary>Weights (0 to 100) by blend shape index.</summary>
        public OrderedDictionary<int, float> blendShapeKeyAndWeight = [];
    }

    /// <summary>A tool for gathering, held in the hand.</summary>
    [Authored]
    public class ProfessionTool
    {
        public SceneObject[] toolParts = [];

        /// <summary>The end of the tool that does the work.</summary>
        public Transform toolTip = null!;

        /// <summary>The line of a fishing rod. Null for other tools.</summary>
        public LineRenderer? toolComponent;
    }
}
