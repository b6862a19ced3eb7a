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

/// <summary>
/// How a surface looks. Shared by default: <see cref="Renderer.OwnMaterial"/> makes a private copy.
/// Properties go by name; a name that no drawing knows is kept and readable, without effect.
/// </summary>
public sealed class Material
{
    public const string BaseColorName = "_BaseColor";
    public const string EmissionName = "_EmissionColor";
    public const string OutlineName = "_OutlineColor";

    private readonly Dictionary<string, float> numbers = [];
    private readonly Dictionary<string, Color> colors = [];
    private readonly Dictionary<string, Vector4> vectors = [];
    private readonly HashSet<string> keywords = [];

    public static readonly Material Default = new() { Name = "Default" };

    public string Name { get; set; } = "";

    public Blend Blend { get; set; }

    /// <summary>Neither sun nor shadow touch it.</summary>
    public bool IsUnlit { get; set; }

    /// <summary>Width of the dark outline in pixels of a 960 high window; 0 has none.</summary>
    public float Outline { get; set; }

    /// <summary>Multiplies the colours of the mesh.</summary>
    public Color BaseColor { get; set; } = Color.White;

    /// <summary>Light of its own, added whatever the sun does.</summary>
    public Color Emission { get; set; } = Color.Clear;

    public Color OutlineColor { get; set; } = new(0.09f, 0.07f, 0.12f);

    /// <summary>Counts up with each change, for whoever keeps something derived.</summary>
    public int Version { get; private set; }

    public Material Copy()
    {
        var copy = new Material { Name = Name, Blend = Blend, IsUnlit = IsUnlit, Outline = Outline, BaseColor = BaseColor, Emission = Emission, OutlineColor = OutlineColor };
        foreach (var (name, value) in numbers)
            copy.numbers[name] = value;
        foreach (var (name, value) in colors)
            copy.colors[name] = value;
        foreach (var (name, value) in vectors)
            copy.vectors[name] = value;
        copy.keywords.UnionWith(keywords);
        return copy;
    }

    public Color GetColor(string name) => name switch
    {
        BaseColorName => BaseColor,
        EmissionName => Emission,
        OutlineName => OutlineColor,
        _ => colors.GetValueOrDefault(name, Color.White),
    };

    public void SetColor(string name, Color value)
    {
        switch (name)
        {
            case BaseColorName:
                BaseColor = value;
                break;
            case EmissionName:
                Emission = value;
                break;
            case OutlineName:
                OutlineColor = value;
                break;
            default:
                colors[name] = value;
                break;
        }
        Version++;
    }

    public float GetFloat(string name) => numbers.GetValueOrDefault(name);

    public void SetFloat(string name, float value)
    {
        numbers[name] = value;
        Version++;
    }

    public int GetInt(string name) => (int)GetFloat(name);

    public void SetInt(string name, int value) => SetFloat(name, value);

    public Vector4 GetVector(string name) => vectors.GetValueOrDefault(name);

    public void SetVector(string name, Vector4 value)
    {
        vectors[name] = value;
        Version++;
    }

    public bool HasProperty(string name) =>
        name is BaseColorName or EmissionName or OutlineName || numbers.ContainsKey(name) || colors.ContainsKey(name) || vectors.ContainsKey(name);

    public void EnableKeyword(string name) => keywords.Add(name);

    public void DisableKeyword(string name) => keywords.Remove(name);

    public bool IsKeywordEnabled(string name) => keywords.Contains(name);
}
