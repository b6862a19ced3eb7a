using System.Numerics;

namespace Engine;

public enum Blend : byte
{
    Opaque,

    /// <summary>See-through; drawn after everything opaque, far things first.</summary>
    Alpha,

    /// <summary>Adds light.</summary>
    Additive,
}

/// <summary>What paints a surface.</summary>
public enum Surface : byte
{
    /// <summary>Its own colours.</summary>
    Thing,

    /// <summary>A terrain in the colours of its land.</summary>
    Ground,

    /// <summary>Water, lava, mist: what the land says.</summary>
    Flow,
}

/// <summary>
/// How a surface looks. Shared by default: <see cref="Renderer.OwnMaterial"/> makes a private copy.
/// Properties go by name. These show: <c>_BaseColor</c> (tint), <c>_TextureImpact</c> (towards 0 the tint covers the painted colours),
/// <c>_ColorDim</c> (tint of what lies in the shade), <c>_EmissionColor</c>, <c>_OutlineColor</c>, <c>_RimEnabled</c>, <c>_FlatRimSize</c>,
/// <c>_SpecularEnabled</c>, <c>_FlatSpecularSize</c> and <c>_DetailMapImpact</c> (embers). Any other is kept and readable, without effect.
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
    private static readonly Dictionary<string, Material> known = [];
    private MaterialLook look;
    private int lookVersion = -1;

    public static readonly Material Default = new() { Name = "Default" };

    public string Name { get; set; } = "";

    public Surface Surface { get; init; }

    /// <summary>The one land whose colours the ground has; none where several meet.</summary>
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

    /// <summary>Neither sun nor shadow touch it.</summary>
    public bool IsUnlit
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Width of the dark outline in pixels of a 960 high window; 0 has none.</summary>
    public float Outline
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Multiplies the colours of the mesh.</summary>
    public Color BaseColor
    {
        get => GetColor(BaseColorId);
        set => SetColor(BaseColorId, value);
    }

    /// <summary>Light of its own, added whatever the sun does.</summary>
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

    /// <summary>A colour ("#c08040"), or the key of an authored material.</summary>
    public static Material Parse(string text)
    {
        if (known.TryGetValue(text, out var found))
            return found;
        if (text.StartsWith('#'))
            found = new() { Name = text, BaseColor = Color.Parse(text) };
        else if (Data.Find<MaterialData>(text) is { } data)
            found = data.Make();
        else
            throw new FormatException(
                $"a colour or a material expected, there is no material \"{text}\".{Nearest.Hint(text, Data.All<MaterialData>().Select(m => m.Key))}");
        return known[text] = found;
    }

    internal static void Reload() => known.Clear();

    private protected override Vector4 DefaultOf(int id) =>
        id == BaseColorId || id == ColorDimId ? Vector4.One
        : id == TextureImpactId || id == RimId ? new(1, 0, 0, 0)
        : id == RimSizeId || id == SpecularSizeId ? new(0.35f, 0, 0, 0)
        : id == OutlineColorId ? usualInk
        : default;

    /// <summary>What the drawing needs of all the properties.</summary>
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

/// <summary>The properties of a material that can be seen.</summary>
internal readonly record struct MaterialLook(
    Vector4 Base, Vector4 Dim, Vector4 Emission, Vector4 Ink, float TextureImpact, float Rim, float Specular, float Embers)
{
    /// <summary>Nothing but a tint: such things can be merged.</summary>
    public bool IsPlain => Dim == Vector4.One && Emission.W * (Emission.X + Emission.Y + Emission.Z) == 0 && TextureImpact == 1 && Rim == 0.35f
        && Specular == 0 && Embers == 0;
}

/// <summary>A material by key: <c>content/data/materials/KEY.json</c>.</summary>
[DataFolder("materials")]
public sealed class MaterialData : DataAsset
{
    public Surface surface;
    public Blend blend;
    public bool unlit;
    public float outline;
    public Color color = Color.White;
    public Color emission = Color.Transparent;

    /// <summary>Further properties by name.</summary>
    public OrderedDictionary<string, float> numbers = [];

    internal Material Make()
    {
        var made = new Material { Name = Key, Surface = surface, Blend = blend, IsUnlit = unlit, Outline = outline, BaseColor = color, Emission = emission };
        foreach (var (name, value) in numbers)
            made.SetFloat(name, value);
        return made;
    }
}
