using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>One sort of things that grow or lie in a land: trees, rocks below cliffs, grass, what lines the ways.</summary>
[Authored]
public sealed class VegetationKind
{
    /// <summary>Models below <c>content/models</c>; one named twice comes twice as often.</summary>
    public string[] models = [];

    /// <summary>Width of the squares of which each holds one at most.</summary>
    public float apart = 4;

    /// <summary>How many of the squares hold one, 0 to 1.</summary>
    public float share = 1;

    /// <summary>Less than 1 gathers them in groves: so much of the land has any.</summary>
    public float groves = 1;

    /// <summary>Width of the groves; 7 to 9 makes patches of grass and flowers.</summary>
    public float groveSize = 17;

    /// <summary>Small models around each thing, all on one side of it.</summary>
    public string[] foot = [];
    public Spread footCount = new(1, 4);
    public Spread footScale = new(0.6f, 1);

    /// <summary>Instead of single models: things that lie together and tell something. Neighbours never tell the same.</summary>
    public List<VegetationGroup> groups = [];

    /// <summary>Room kept beside ways and clearings.</summary>
    public float besidePaths = 1;

    /// <summary>Not farther from the edge of a way or clearing than this; 0 grows everywhere.</summary>
    public float within;

    /// <summary>Planted, not grown: they stand in rows and all look south-east, where the camera is.</summary>
    public bool inRows;

    /// <summary>They shine so far, in this colour; the nearest few light the ground.</summary>
    public float light;
    public Color lightColor = new(1, 0.7f, 0.3f);

    /// <summary>Low plants also grow in clearings.</summary>
    public bool inClearings;

    /// <summary>Nothing grows lower: keeps trees out of the water.</summary>
    public float lowest = float.MinValue;

    /// <summary>The highest ground on which it grows: rocks on a cliff stay below its edge.</summary>
    public float highest = float.MaxValue;

    /// <summary>How much the land rises over six units. From 3 on it is too steep for trees.</summary>
    public Spread rise = new(0, 3);

    public Spread scale = new(0.8f, 1.25f);

    /// <summary>Radius of an upright collider at scale 1; 0 can be walked through.</summary>
    public float solid;

    public float sink = 0.08f;

    /// <summary>All that may have to be shown.</summary>
    internal IEnumerable<string> AllModels =>
        [.. models, .. foot, .. groups.SelectMany(static group => group.things).Select(static thing => thing.Model)];
}

/// <summary>Things that lie together: a tent with its fire, a cart and its load.</summary>
[Authored]
public sealed class VegetationGroup
{
    /// <summary>
    /// <c>MODEL x z turn size height</c>, only the model is needed.
    /// +x is the viewer's right, +z comes towards him; so do their fronts without a turn.
    /// </summary>
    public VegetationItem[] things = [];

    private const float Around = 0.8f;

    /// <summary>Radius of the circle that belongs to the group.</summary>
    internal float Reach => things.Max(static thing => thing.At.Length()) + Around;
}

/// <summary>One thing of a group.</summary>
/// <param name="At">x z, seen from the camera.</param>
/// <param name="Height">What it stands on, if that is not the ground.</param>
public readonly record struct VegetationItem(string Model, Vector2 At, float Turn, float Size, float Height)
{
    public static VegetationItem Parse(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length is 0 or > 6)
            throw new FormatException("MODEL x z turn size height expected");
        return new(parts[0], new(Number(1, 0), Number(2, 0)), Number(3, 0), Number(4, 1), Number(5, 0));

        float Number(int part, float usual) => part < parts.Length ? float.Parse(parts[part], CultureInfo.InvariantCulture) : usual;
    }
}
