using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>A kind of plant or object in a land, such as trees, grass, rocks below cliffs, or things that line the paths.</summary>
[Authored]
public sealed class VegetationKind
{
    /// <summary>Names of models in <c>content/models</c>. A model that is listed twice appears twice as often.</summary>
    public string[] models = [];

    /// <summary>Width in units of the squares into which the land is divided. Each contains at most one plant.</summary>
    public float apart = 4;

    /// <summary>Fraction (0 to 1) of the squares that contain a plant.</summary>
    public float share = 1;

    /// <summary>Fraction (0 to 1) of the land that the plants cover. Below 1, they form groves.</summary>
    public float groves = 1;

    /// <summary>Width of the groves in units. 7 to 9 creates patches of grass and flowers.</summary>
    public float groveSize = 17;

    /// <summary>Names of small models that are placed around each plant, all on the same side.</summary>
    public string[] foot = [];
    public Spread footCount = new(1, 4);
    public Spread footScale = new(0.6f, 1);

    /// <summary>Groups of objects that are placed instead of single models. Neighboring groups usually differ.</summary>
    public List<VegetationGroup> groups = [];

    /// <summary>Minimum distance in units to paths and clearings.</summary>
    public float besidePaths = 1;

    /// <summary>Maximum distance in units to the edge of a path or clearing. 0 for no limit.</summary>
    public float within;

    /// <summary>Whether the plants are placed in straight rows and all face southeast, toward the camera.</summary>
    public bool inRows;

    /// <summary>Range in units and color of the light that each plant emits. A range of 0 means no light. Only the nearest few lights are drawn.</summary>
    public float light;
    public Color lightColor = new(1, 0.7f, 0.3f);

    /// <summary>Whether the plants also grow in clearings. For low plants.</summary>
    public bool inClearings;

    /// <summary>Minimum height of the ground. Keeps trees out of the water, for example.</summary>
    public float lowest = float.MinValue;

    /// <summary>How steep the ground may be: difference in height within six units. Above 3, it is too steep for trees.</summary>
    public Spread rise = new(0, 3);

    public Spread scale = new(0.8f, 1.25f);

    /// <summary>Radius of the upright collider at scale 1, or 0 for no collider.</summary>
    public float solid;

    public float sink = 0.08f;

    /// <summary>Names of all models that may be shown.</summary>
    internal IEnumerable<string> AllModels =>
        [.. models, .. foot, .. groups.SelectMany(static group => group.things).Select(static thing => thing.Model)];
}

/// <summary>Objects that are placed together, such as a tent with its campfire or a cart with its load.</summary>
[Authored]
public sealed class VegetationGroup
{
    /// <summary>
    /// Each object is written as <c>MODEL x z turn size height</c>. Only the model is required. As seen by the camera, +x is to the right and +z comes closer.
    /// Without a turn, objects face the camera.
    /// </summary>
    public VegetationItem[] things = [];

    private const float Around = 0.8f;

    /// <summary>Radius of the circle that the group occupies.</summary>
    internal float Reach => things.Max(static thing => thing.At.Length()) + Around;
}

/// <summary>An object in a <see cref="VegetationGroup"/>.</summary>
/// <param name="At">Position (x and z) as seen by the camera.</param>
/// <param name="Height">Height above the ground, for an object that is on top of another one.</param>
public readonly record struct VegetationItem(string Model, Vector2 At, float Turn, float Size, float Height)
{
    public static VegetationItem Parse(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length is 0 or > 6)
            throw new FormatException("Expected MODEL x z turn size height. Only the model is required.");
        return new(parts[0], new(Number(1, 0), Number(2, 0)), Number(3, 0), Number(4, 1), Number(5, 0));

        float Number(int part, float usual) => part < parts.Length ? float.Parse(parts[part], CultureInfo.InvariantCulture) : usual;
    }
}
