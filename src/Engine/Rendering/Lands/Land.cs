using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>What a color of a <see cref="Land"/> is used for. A color can be followed by numbers, whose meaning depends on the tone.</summary>
public enum Tone : byte
{
    /// <summary>Darker patches of the ground. The number sets the strength of the blades of grass.</summary>
    Cool,

    /// <summary>Lighter patches of the ground. The number sets the strength of flat brushstrokes and pebbles.</summary>
    Warm,

    /// <summary>Specks such as petals, frost or gold. The number sets their density.</summary>
    Speck,

    /// <summary>Litter on the ground under trees. The number sets its strength.</summary>
    Litter,

    /// <summary>
    /// Sand, snow or ash. The number sets the strength of its ripples. Lands with moss or turf instead have the line <c>turf</c>, whose number sets the strength
    /// of the tufts.
    /// </summary>
    Drift,
    Path,
    PathLight,

    /// <summary>Slopes that are too steep for anything else. With the number 1, the ground hangs over their edge.</summary>
    Rock,
    RockLight,

    /// <summary>Paving stones.</summary>
    Stone,

    /// <summary>Lighter paving stones. The number sets the size of the plates in cracked ground: 0 is medium, 1 is small, and 2 is large.</summary>
    StoneLight,

    /// <summary>Gaps between stones, and cracks. The number sets how much of the ground is cracked, from 0 to 1.</summary>
    Gap,

    /// <summary>Glow in cracks and inlays. The number sets its strength.</summary>
    Vein,

    /// <summary>Shadows of the ribs of a glass roof. The number sets their darkness.</summary>
    Ribs,

    /// <summary>Tint under trees. The number sets how much of the grass, sand or snow on the ground also covers the tops of stones.</summary>
    Woods,

    /// <summary>Liquid around the land, near the shore. The number sets its opacity.</summary>
    Shallow,

    /// <summary>Liquid between the shore and the deep part. With the number 1, it glows.</summary>
    Middle,

    /// <summary>Deep liquid. The number sets the speed of the flow. A connected surface uses the speed at its center.</summary>
    Deep,

    /// <summary>Foam at the shore. The number sets its width.</summary>
    Foam,

    /// <summary>Light strokes on the liquid. The number sets their opacity.</summary>
    Glint,

    /// <summary>Plates that float on the liquid. The number sets their opacity.</summary>
    Crust,

    /// <summary>Points of light in the liquid. The number sets their brightness.</summary>
    Stars,

    /// <summary>Sunlight. The numbers set its strength and, if the sun has its own position in this land, its pitch and yaw in degrees.</summary>
    Sun,
    Sky,

    /// <summary>Light from below.</summary>
    Floor,
    Rim,

    /// <summary>
    /// Haze. The numbers are the distances at which it starts and at which it hides everything. Water reflects its color if it is seen from a low angle.
    /// </summary>
    Haze,

    /// <summary>
    /// Color that low parts of the scene fade into. The numbers are the height at which this starts, and the depth below it at which everything is hidden.
    /// </summary>
    Below,
}

/// <summary>Kinds of ground that change the sound of footsteps.</summary>
public enum FootstepSurface : byte
{
    Grass,
    Sand,
    Snow,
    Stone,
    Wood,
}

/// <summary>
/// The colors and the light of a land, from a file in <c>content/lands</c>. Each line has a <see cref="Tone"/>, its color and its numbers. <c>steps Sand</c>
/// sets the sound of footsteps, and <c>base Forest</c> extends another land. Everything else is taken from <see cref="Usual"/>.
/// </summary>
public sealed class Land
{
    public const string Usual = "Meadow";

    private static readonly ConcurrentDictionary<string, Land> cache = [];
    private readonly (Color Color, float[] Numbers)?[] tones = new (Color, float[])?[Enum.GetValues<Tone>().Length];

    private Land(string key) => Key = key;

    public string Key { get; }

    /// <summary>The light and the haze, or null if the land uses those of the scene.</summary>
    public Atmosphere? Atmosphere { get; private set; }

    /// <summary>A single color that represents the ground.</summary>
    public Color Wash => (this[Tone.Warm] * 2 + this[Tone.Cool]) / 3 is var wash ? new(wash.X, wash.Y, wash.Z) : default;

    /// <summary>Color of the land in the far distance.</summary>
    public Color Sky => this[Tone.Haze] is var haze ? new(haze.X, haze.Y, haze.Z) : default;

    /// <summary>Returns the land with the given key. Throws a <see cref="FormatException"/> if there is none or its file is invalid.</summary>
    public static Land Parse(string key) => cache.GetOrAdd(key, static key => Read(key));

    /// <summary>Sound of footsteps, or null for grass.</summary>
    internal FootstepSurface? Steps { get; private set; }

    /// <summary>Returns the red, green and blue of a color as written in the file, without light, and its first number.</summary>
    internal Vector4 this[Tone tone] => tones[(int)tone] is var (color, numbers)
        ? new(color.R, color.G, color.B, numbers.Length > 0 ? numbers[0] : 0)
        : default;

    private static Land Read(string key)
    {
        var keys = ContentFiles.List("lands", ".txt").Select(file => Path.GetFileNameWithoutExtension(file)!);
        if (!keys.Contains(key))
            throw new FormatException($"There is no land \"{key}\".{Nearest.Hint(key, keys)}");
        var land = new Land(key);
        string[] lines = (ContentFiles.ReadText($"lands/{key}.txt") ?? "").Split('\n');
        bool hasBase = false;
        for (int i = 0; i < lines.Length; i++)
            switch (lines[i].Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
            {
                case []:
                    break;
                case ["base", var other]:
                    land.InheritFrom(Parse(other));
                    hasBase = true;
                    break;
                case ["steps", var ground] when Enum.TryParse<FootstepSurface>(ground, out var steps):
                    land.Steps = steps;
                    break;
                case ["turf", var color, var strength] when Color.TryParse(color, out var parsed):
                    // Numbers above 1 tell the shader of the ground that this isn't sand.
                    land.tones[(int)Tone.Drift] = (parsed, [1 + float.Parse(strength, CultureInfo.InvariantCulture)]);
                    break;
                case [var name, var color, .. var numbers] when Enum.TryParse<Tone>(name, ignoreCase: true, out var tone)
                    && Color.TryParse(color, out var parsed):
                    land.tones[(int)tone] = (parsed, [.. numbers.Select(n => float.Parse(n, CultureInfo.InvariantCulture))]);
                    break;
                default:
                    throw new FormatException(
                        $"lands/{key}.txt:{i + 1}: Expected a tone and its color, such as \"stone #44585c\"."
                            + Nearest.Hint(lines[i].Split(' ')[0], Enum.GetNames<Tone>()));
            }
        if (!hasBase && key != Usual)
            land.InheritFrom(Parse(Usual));
        land.Atmosphere = land.ReadAir();
        return land;
    }

    /// <summary>Takes everything that hasn't been set yet from another land.</summary>
    private void InheritFrom(Land other)
    {
        for (int i = 0; i < tones.Length; i++)
            tones[i] ??= other.tones[i];
        Steps ??= other.Steps;
    }

    private Atmosphere? ReadAir()
    {
        if (tones[(int)Tone.Sun] is not var (_, sun))
            return null;
        return new()
        {
            Sun = Light(Tone.Sun),
            ToSun = sun is [_, var pitch, var yaw, ..] ? -Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(pitch, yaw, 0)) : null,
            Sky = Light(Tone.Sky),
            Floor = Light(Tone.Floor),
            Rim = Light(Tone.Rim),
            Haze = Plain(Tone.Haze),
            HazeReach = Numbers(Tone.Haze),
            Below = Plain(Tone.Below),
            BelowReach = Numbers(Tone.Below),
        };

        Vector3 Light(Tone tone) => Plain(tone) * (tones[(int)tone] is var (_, numbers) && numbers.Length > 0 ? numbers[0] : 1);
        Vector3 Plain(Tone tone) => tones[(int)tone] is var (color, _)
            ? new(MathF.Pow(color.R, 2.2f), MathF.Pow(color.G, 2.2f), MathF.Pow(color.B, 2.2f))
            : default;
        Vector2 Numbers(Tone tone) => tones[(int)tone] is var (_, numbers) && numbers.Length > 1 ? new(numbers[0], numbers[1]) : default;
    }
}

/// <summary>The light and the haze at a position. All colors are linear, without gamma correction.</summary>
public readonly record struct Atmosphere
{
    public Vector3 Sun { get; init; }

    /// <summary>Direction to the sun, or null to use the scene's sun.</summary>
    public Vector3? ToSun { get; init; }

    public Vector3 Sky { get; init; }

    public Vector3 Floor { get; init; }

    public Vector3 Rim { get; init; }

    public Vector3 Haze { get; init; }

    /// <summary>Distances at which the haze starts and at which it hides everything.</summary>
    public Vector2 HazeReach { get; init; }

    public Vector3 Below { get; init; }

    /// <summary>Height at which <see cref="Below"/> starts, and the depth below it at which everything is hidden. A depth of 0 turns it off.</summary>
    public Vector2 BelowReach { get; init; }

    public static Atmosphere Lerp(in Atmosphere a, in Atmosphere b, float share) => new()
    {
        Sun = Vector3.Lerp(a.Sun, b.Sun, share),
        ToSun = a.ToSun is { } from && b.ToSun is { } to ? Vector3.Lerp(from, to, share).Unit() : share < 0.5f ? a.ToSun : b.ToSun,
        Sky = Vector3.Lerp(a.Sky, b.Sky, share),
        Floor = Vector3.Lerp(a.Floor, b.Floor, share),
        Rim = Vector3.Lerp(a.Rim, b.Rim, share),
        Haze = Vector3.Lerp(a.Haze, b.Haze, share),
        HazeReach = Vector2.Lerp(a.HazeReach, b.HazeReach, share),
        Below = Vector3.Lerp(a.Below, b.Below, share),
        BelowReach = a.BelowReach.Y == 0 ? b.BelowReach : b.BelowReach.Y == 0 ? a.BelowReach : Vector2.Lerp(a.BelowReach, b.BelowReach, share),
    };
}
