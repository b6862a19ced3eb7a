using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>What a colour of a land is for. Its number means something else for each.</summary>
public enum Tone : byte
{
    /// <summary>Hollows of the ground; strength of standing blades.</summary>
    Cool,

    /// <summary>Where light lies; strength of flat dabs and pebbles instead of blades.</summary>
    Warm,

    /// <summary>Petals, frost, gold; share.</summary>
    Speck,

    /// <summary>Under trees; share.</summary>
    Litter,

    /// <summary>Sand, snow, ash; strength of its ripples.</summary>
    Drift,
    Path,
    PathLight,

    /// <summary>What is too steep for anything else; 1 lets the ground hang over it.</summary>
    Rock,
    RockLight,

    /// <summary>Laid stones.</summary>
    Stone,
    StoneLight,

    /// <summary>Between stones, and in cracks; share of cracked ground.</summary>
    Gap,

    /// <summary>Shines in cracks and inlays; strength.</summary>
    Vein,

    /// <summary>Shadows of a glass roof's ribs; how dark.</summary>
    Ribs,

    /// <summary>Tint under trees; how much of the ground settles on things.</summary>
    Woods,

    /// <summary>What flows around the land, at its shore; opacity there.</summary>
    Shallow,

    /// <summary>1: it shines by itself.</summary>
    Middle,

    /// <summary>Speed; a whole surface has that of its middle.</summary>
    Deep,

    /// <summary>Width.</summary>
    Foam,

    /// <summary>Light strokes on the flow; share.</summary>
    Glint,

    /// <summary>Plates that float; share.</summary>
    Crust,

    /// <summary>Points of light in the flow; brightness.</summary>
    Stars,

    /// <summary>Strength; then the turn of the sun, if it has one of its own here.</summary>
    Sun,
    Sky,

    /// <summary>Light from below.</summary>
    Floor,
    Rim,

    /// <summary>From, to.</summary>
    Haze,

    /// <summary>What lies low sinks into this colour: height where that begins, and depth until nothing else is left.</summary>
    Below,
}

/// <summary>What feet hear of the ground.</summary>
public enum FootstepSurface : byte
{
    Grass,
    Sand,
    Snow,
    Stone,
    Wood,
}

/// <summary>
/// The colours of a land, one short file each in <c>content/lands</c>: a tone, its colour, its numbers.
/// <c>steps Sand</c> says how it sounds under feet, <c>base Forest</c> starts from another land; what no file names is as in <see cref="Usual"/>.
/// </summary>
public sealed class Land
{
    public const string Usual = "Meadow";

    private static readonly ConcurrentDictionary<string, Land> known = [];
    private readonly (Color Color, float[] Numbers)?[] tones = new (Color, float[])?[Enum.GetValues<Tone>().Length];

    private Land(string key) => Key = key;

    public string Key { get; }

    /// <summary>None where the land leaves its light to the scene.</summary>
    public Atmosphere? Atmosphere { get; private set; }

    /// <summary>The one colour that stands for its ground.</summary>
    public Color Wash => (this[Tone.Warm] * 2 + this[Tone.Cool]) / 3 is var wash ? new(wash.X, wash.Y, wash.Z) : default;

    /// <summary>Where it ends in the distance.</summary>
    public Color Sky => this[Tone.Haze] is var haze ? new(haze.X, haze.Y, haze.Z) : default;

    /// <summary>The land of a key. Throws <see cref="FormatException"/> when there is none, or its file cannot be understood.</summary>
    public static Land Parse(string key) => known.GetOrAdd(key, static key => Read(key));

    /// <summary>None where no file names one: then it is grass.</summary>
    internal FootstepSurface? Steps { get; private set; }

    /// <summary>As it is written, before the light: red, green, blue, and its first number.</summary>
    internal Vector4 this[Tone tone] => tones[(int)tone] is var (color, numbers)
        ? new(color.R, color.G, color.B, numbers.Length > 0 ? numbers[0] : 0)
        : default;

    private static Land Read(string key)
    {
        var keys = ContentFiles.List("lands", ".txt").Select(file => Path.GetFileNameWithoutExtension(file)!);
        if (!keys.Contains(key))
            throw new FormatException($"there is no land \"{key}\".{Nearest.Hint(key, keys)}");
        var land = new Land(key);
        string[] lines = (ContentFiles.ReadText($"lands/{key}.txt") ?? "").Split('\n');
        bool hasBase = false;
        for (int i = 0; i < lines.Length; i++)
            switch (lines[i].Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
            {
                case []:
                    break;
                case ["base", var other]:
                    land.StartFrom(Parse(other));
                    hasBase = true;
                    break;
                case ["steps", var ground] when Enum.TryParse<FootstepSurface>(ground, out var steps):
                    land.Steps = steps;
                    break;
                case [var name, var color, .. var numbers] when Enum.TryParse<Tone>(name, ignoreCase: true, out var tone)
                    && Color.TryParse(color, out var shown):
                    land.tones[(int)tone] = (shown, [.. numbers.Select(n => float.Parse(n, CultureInfo.InvariantCulture))]);
                    break;
                default:
                    throw new FormatException(
                        $"lands/{key}.txt:{i + 1}: a tone and its colour expected.{Nearest.Hint(lines[i].Split(' ')[0], Enum.GetNames<Tone>())}");
            }
        if (!hasBase && key != Usual)
            land.StartFrom(Parse(Usual));
        land.Atmosphere = land.ReadAir();
        return land;
    }

    /// <summary>What is written already stays.</summary>
    private void StartFrom(Land other)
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

/// <summary>The light of a place, in shares of light rather than of the screen.</summary>
public readonly record struct Atmosphere
{
    public Vector3 Sun { get; init; }

    /// <summary>Where the sun stands, if it stands elsewhere than the scene's.</summary>
    public Vector3? ToSun { get; init; }

    public Vector3 Sky { get; init; }

    public Vector3 Floor { get; init; }

    public Vector3 Rim { get; init; }

    public Vector3 Haze { get; init; }

    /// <summary>Distances between which the haze thickens.</summary>
    public Vector2 HazeReach { get; init; }

    public Vector3 Below { get; init; }

    /// <summary>Height and depth; none without a depth.</summary>
    public Vector2 BelowReach { get; init; }

    public static Atmosphere Lerp(in Atmosphere a, in Atmosphere b, float part) => new()
    {
        Sun = Vector3.Lerp(a.Sun, b.Sun, part),
        ToSun = a.ToSun is { } from && b.ToSun is { } to ? Vector3.Lerp(from, to, part).Unit() : part < 0.5f ? a.ToSun : b.ToSun,
        Sky = Vector3.Lerp(a.Sky, b.Sky, part),
        Floor = Vector3.Lerp(a.Floor, b.Floor, part),
        Rim = Vector3.Lerp(a.Rim, b.Rim, part),
        Haze = Vector3.Lerp(a.Haze, b.Haze, part),
        HazeReach = Vector2.Lerp(a.HazeReach, b.HazeReach, part),
        Below = Vector3.Lerp(a.Below, b.Below, part),
        BelowReach = a.BelowReach.Y == 0 ? b.BelowReach : b.BelowReach.Y == 0 ? a.BelowReach : Vector2.Lerp(a.BelowReach, b.BelowReach, part),
    };
}
