using System.Numerics;

namespace Engine;

public enum Blend : byte
{
    Opaque,

    /// <summary>Transparent. Drawn after everything opaque, from back to front.</summary>
    Alpha,

    /// <summary>Added to the color behind it.</summary>
    Additive,
}

/// <summary>What determines the colors of a surface.</summary>
public enum Surface : byte
{
    /// <summary>The colors of the mesh.</summary>
    Thing,

    /// <summary>The ground colors of a <see cref="Land"/>. Used for the ground of a terrain.</summary>
    Ground,

    /// <summary>The colors of a land's liquid, such as water, lava or mist.</summary>
    Flow,
}

/// <summary>
/// The look of a surface. Materials are shared; <see cref="Renderer.OwnMaterial"/> makes a private copy. Properties are accessed by name. These are visible:
/// <c>_BaseColor</c> (tint), <c>_TextureImpact</c> (the closer to 0, the more the tint replaces the colors of the mesh), <c>_ColorDim</c> (tint in the shade),
/// <c>_EmissionColor</c>, <c>_OutlineColor</c>, <c>_RimEnabled</c>, <c>_FlatRimSize</c>, <c>_SpecularEnabled</c>, <c>_FlatSpecularSize</c> and
/// <c>_DetailMapImpact</c> (embers). Any other property is stored, but has no effect.
/// </summary>
public sealed class Material : PropertySet
{
    public static readonly int BaseColorId = IdOf("_BaseColor");
    public static readonly int ColorDimId = IdOf("_ColorDim");
    public static readonly int EmissionId = IdOf("_EmissionColor");
    public static readonly int OutlineColorId = IdOf("_OutlineColor");
    public static readonly int TextureImpactId = IdOf("_TextureImpact");
    public static readonly int RimId = IdOf("_RimEnabled");
    public static readonly int RimSizeId = IdOf("_FlatRimSize");
    public static readonly int SpecularId = IdOf("_SpecularEnabled");
    public static readonly int SpecularSizeId = IdOf("_FlatSpecularSize");
    public static readonly int DetailId = IdOf("_DetailMapImpact");

    private static readonly Vector4 usualInk = new(0.09f, 0.07f, 0.12f, 1);
    private static readonly Dictionary<string, Material> cache = [];
    private MaterialLook look;
    private int lookVersion = -1;

    public static readonly Material Default = new() { Name = "Default" };

    public string Name { get; set; } = "";

    public Surface Surface { get; init; }

    /// <summary>The land that defines the colors of the ground, or null if several meet.</summary>
    internal Land? Land { get; set; }

    public Blend Blend
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Whether the surface ignores light and shadows.</summary>
    public bool IsUnlit
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Width of the dark outline in pixels, for a window that is 960 pixels high. 0 for none.</summary>
    public float Outline
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Tint. The colors of the mesh are multiplied by it.</summary>
    public Color BaseColor
    {
        get => GetColor(BaseColorId);
        set => SetColor(BaseColorId, value);
    }

    /// <summary>Color that the surface emits, regardless of the light.</summary>
    public Color Emission
    {
        get => GetColor(EmissionId);
        set => SetColor(EmissionId, value);
    }

    public Color OutlineColor
    {
        get => GetColor(OutlineColorId);
        set => SetColor(OutlineColorId, value);
    }

    public Material Copy()
    {
        var copy = new Material { Name = Name, Surface = Surface, Blend = Blend, IsUnlit = IsUnlit, Outline = Outline };
        copy.CopyFrom(this);
        return copy;
    }

    /// <summary>Returns the material for a color ("#c08040") or for the key of a <see cref="MaterialData"/>.</summary>
    public static Material Parse(string text)
    {
        if (cache.TryGetValue(text, out var found))
            return found;
        if (text.StartsWith('#'))
            found = new() { Name = text, BaseColor = Color.Parse(text) };
        else if (Data.Find<MaterialData>(text) is { } data)
            found = data.Make();
        else
            throw new FormatException(
                $"Expected a color, such as #6d7690, or a material. There is no material \"{text}\"."
                    + Nearest.Hint(text, Data.All<MaterialData>().Select(m => m.Key)));
        return cache[text] = found;
    }

    internal static void Reload() => cache.Clear();

    private protected override Vector4 DefaultOf(int id) =>
        id == BaseColorId || id == ColorDimId ? Vector4.One
        : id == TextureImpactId || id == RimId ? new(1, 0, 0, 0)
        : id == RimSizeId || id == SpecularSizeId ? new(0.35f, 0, 0, 0)
        : id == OutlineColorId ? usualInk
        : default;

    internal MaterialLook Look
    {
        get
        {
            if (lookVersion == Version)
                return look;
            lookVersion = Version;
            float rim = GetFloat(RimId) > 0 ? GetFloat(RimSizeId) : 0, specular = GetFloat(SpecularId) > 0 ? GetFloat(SpecularSizeId) : 0;
            return look = new(
                GetVector(BaseColorId), GetVector(ColorDimId), GetVector(EmissionId), GetVector(OutlineColorId), GetFloat(TextureImpactId), rim, specular,
                GetFloat(DetailId));
        }
    }
}

/// <summary>The visible properties of a material.</summary>
internal readonly record struct MaterialLook(
    Vector4 Base, Vector4 Dim, Vector4 Emission, Vector4 Ink, float TextureImpact, float Rim, float Specular, float Embers)
{
    /// <summary>Whether the material has nothing but a tint. Objects with such a material can be merged.</summary>
    public bool IsPlain => Dim == Vector4.One && Emission.W * (Emission.X + Emission.Y + Emission.Z) == 0 && TextureImpact == 1 && Rim == 0.35f
        && Specular == 0 && Embers == 0;
}

/// <summary>Data for a material: <c>content/data/materials/KEY.json</c>.</summary>
[DataFolder("materials")]
public sealed class MaterialData : DataAsset
{
    public Surface surface;
    public Blend blend;
    public bool unlit;
    public float outline;
    public Color color = Color.White;
    public Color emission = Color.Transparent;

    /// <summary>Values of other properties, by name.</summary>
    public OrderedDictionary<string, float> numbers = [];

    internal Material Make()
    {
        var result = new Material { Name = Key, Surface = surface, Blend = blend, IsUnlit = unlit, Outline = outline, BaseColor = color, Emission = emission };
        foreach (var (name, value) in numbers)
            result.SetFloat(name, value);
        return result;
    }
}
