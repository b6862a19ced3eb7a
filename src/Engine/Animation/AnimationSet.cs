using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>A state of an <see cref="Animator"/>: one clip or a blend of several, and the state that follows.</summary>
public sealed class AnimationSetState(string name)
{
    public string Name => name;

    public float Speed { get; internal set; } = 1;

    /// <summary>Name of the parameter that the speed is multiplied by, or null.</summary>
    public string? SpeedBy { get; internal set; }

    /// <summary>Name of the state that follows when the clip has ended, or null.</summary>
    public string? Then { get; internal set; }

    internal (Clip Clip, Vector2 At)[] Clips { get; set; } = [];

    /// <summary>Names of the two parameters that control the blend.</summary>
    internal (string X, string Y) BlendBy { get; set; }

    /// <summary>The clip of the state or the first clip of the blend, or null if there is none.</summary>
    public Clip? Clip => Clips.Length > 0 ? Clips[0].Clip : null;
}

/// <summary>
/// The clips and states of a body plan, read from <c>content/clips/KEY.txt</c>. Each clip is also a state with the same name. A file can extend another one.
/// <code>
/// use humanoid
/// pose Stride: LeftUpLeg -30 0 0, RightUpLeg 25 0 0, Hips @ 0 -0.03 0
/// clip Walk 0.8 loop by=MoveSpeed
///   0    Stride
///   0.5  ~Stride
///   event 0.25 FootStep 1
/// blend Running X Z  RunForward 0 1  RunBack 0 -1
/// </code>
/// A line that starts with a number is a key. The number is its position in the clip (0 to 1), and the rest of the line lists the differences from the rest
/// pose: <c>Bone x y z</c> rotates a bone by degrees, <c>Bone @ x y z</c> moves it, and <c>Bone * x y z</c> scales it. <c>BothArm</c> changes the bones on both
/// sides. The name of a pose inserts that pose, <c>~Stride</c> mirrors it, and <c>Stride*0.5</c> applies half of it.
/// <c>twitch 0.6 0.03 Eyes * 1 0.1 1</c> adds a short movement to the keys, here a blink. It peaks at 0.6 of the clip, and starts 0.03 before and ends 0.03
/// after that.
/// A clip with the option <c>strikes</c> calls <c>OnAnimationEvent</c> with "as" (wind-up), "ax" (hit) and "ae" (end) at 0.2, 0.5 and 0.9.
/// </summary>
public sealed class AnimationSet
{
    private const string AttackOperation = "OnAnimationEvent";
    private static readonly ConcurrentDictionary<string, Lazy<AnimationSet>> cache = [];
    private readonly OrderedDictionary<string, Clip> clips = [];
    private readonly OrderedDictionary<string, AnimationSetState> states = [];
    private readonly Dictionary<string, RawPose> poses = [];

    /// <summary>In clips with the option `strikes`, the eyes narrow to aim and widen with the hit.</summary>
    private static readonly RawPose narrowEyes = Eyes(new(1, 0.5f, 1)), wideEyes = Eyes(new(1.15f, 1.3f, 1));

    /// <summary>
    /// In clips with the option `strikes`, the keys before the hit are played earlier. Enemies play the beginning so slowly that they would otherwise seem to
    /// stand still during the wind-up.
    /// </summary>
    private static readonly Curve windUp = new([0, 0.1f, 0.22f, 0.5f], [0, 0.32f, 0.47f, 0.5f], loops: false);

    private AnimationSet(string key) => Key = key;

    internal static AnimationSet Empty { get; } = new("");

    public string Key { get; }

    /// <summary>In file order.</summary>
    public IReadOnlyList<Clip> Clips => clips.Values;

    public IReadOnlyList<AnimationSetState> States => states.Values;

    public AnimationSetState? Find(string state) => states.GetValueOrDefault(state);

    public Clip? FindClip(string name) => clips.GetValueOrDefault(name);

    /// <summary>Returns the set with the given key. If its file can't be read, logs an error and returns an empty set.</summary>
    public static AnimationSet Get(string key) => cache.GetOrAdd(key, static key => new(() =>
    {
        var set = new AnimationSet(key);
        string file = $"clips/{key}.txt";
        if (ContentFiles.ReadText(file) is { } text)
            set.Read(file, text);
        return set;
    })).Value;

    /// <summary>Creates a set from text and registers it under the key. For tests and tools.</summary>
    public static AnimationSet Add(string key, string text)
    {
        var set = new AnimationSet(key);
        set.Read(key, text);
        cache[key] = new(set);
        return set;
    }

    /// <summary>Rotation in degrees, offset and scale of bones, as written in the file.</summary>
    private sealed class RawPose : Dictionary<string, (Vector3 Turn, Vector3 Offset, Vector3 Scale)>
    {
        public void Add(string bone, Vector3 turn, Vector3 offset, Vector3 scale)
        {
            var before = TryGetValue(bone, out var had) ? had : (Vector3.Zero, Vector3.Zero, Vector3.One);
            this[bone] = (before.Item1 + turn, before.Item2 + offset, before.Item3 * scale);
        }

        public void Add(RawPose other, float share, bool mirrored)
        {
            foreach (var (bone, (turn, offset, scale)) in other)
                if (mirrored)
                    Add(OtherSide(bone), Mirror(turn) * share, (offset with { X = -offset.X }) * share, Vector3.Lerp(Vector3.One, scale, share));
                else
                    Add(bone, turn * share, offset * share, Vector3.Lerp(Vector3.One, scale, share));
        }
    }

    private static RawPose Eyes(Vector3 scale)
    {
        var pose = new RawPose();
        foreach (string row in (string[])["Eyes", "Eyes2", "Eyes3"])
            pose.Add(row, Vector3.Zero, Vector3.Zero, scale);
        return pose;
    }

    /// <summary>
    /// A short movement that is added to the keys. It peaks at `Peak` and fades in and out over `Reach`, both as fractions (0 to 1) of the clip.
    /// </summary>
    private sealed record Twitch(float Peak, float Reach, RawPose Pose)
    {
        public float At(float progress)
        {
            float weight = MathF.Max(0, 1 - MathF.Abs(progress - Peak) / Reach);
            return weight * weight * (3 - 2 * weight);
        }
    }

    private sealed class Draft(string name, float length)
    {
        public string Name => name;
        public float Length => length;
        public bool Loops, Strikes;
        public RawPose? On;
        public readonly List<(float Progress, RawPose Pose)> Keys = [];
        public readonly List<ClipEvent> Events = [];
        public readonly List<Twitch> Twitches = [];
    }

    internal static string OtherSide(string bone) =>
        bone.StartsWith("Left", StringComparison.Ordinal) ? "Right" + bone[4..]
        : bone.StartsWith("Right", StringComparison.Ordinal) ? "Left" + bone[5..]
        : bone;

    private static Vector3 Mirror(Vector3 turn) => new(turn.X, -turn.Y, -turn.Z);

    private void Read(string file, string text)
    {
        Draft? clip = null;
        int number = 0;
        foreach (string rawLine in text.Split('\n'))
        {
            number++;
            string line = (rawLine.IndexOf('#') is >= 0 and var comment ? rawLine[..comment] : rawLine).Trim();
            if (line.Length == 0)
                continue;
            try
            {
                ReadLine(line, ref clip);
            }
            catch (Exception e) when (e is FormatException or IndexOutOfRangeException or OverflowException)
            {
                Log.Error($"{file}:{number}: \"{line}\": {e.Message}");
            }
        }
        Finish(clip);
    }

    private void ReadLine(string line, ref Draft? clip)
    {
        var words = Words(line);
        if (char.IsAsciiDigit(line[0]))
        {
            if (clip is null)
                throw new FormatException("A key must follow a `clip` line.");
            clip.Keys.Add((Number(words[0]), ReadPose(line[words[0].Length..])));
            return;
        }
        switch (words[0])
        {
            case "event":
                int n = words.Length > 3 && int.TryParse(words[3], CultureInfo.InvariantCulture, out int given) ? given : 0;
                clip!.Events.Add(new(Number(words[1]), words[2], words.Length > 3 ? words[3] : "", n));
                return;
            case "twitch":
                clip!.Twitches.Add(new(Number(words[1]), Number(words[2]), ReadPose(string.Join(' ', words[3..]))));
                return;
            case "use":
                var other = Get(words[1]);
                foreach (var (name, otherClip) in other.clips)
                    clips[name] = otherClip;
                foreach (var (name, otherState) in other.states)
                    states[name] = otherState;
                foreach (var (name, otherPose) in other.poses)
                    poses[name] = otherPose;
                return;
        }
        Finish(clip);
        clip = null;
        switch (words[0])
        {
            case "pose":
                int colon = line.IndexOf(':');
                poses[line[4..colon].Trim()] = ReadPose(line[(colon + 1)..]);
                return;
            case "clip":
                clip = new(words[1], Number(words[2]));
                var state = new AnimationSetState(words[1]);
                states[words[1]] = state;
                foreach (string word in words.AsSpan(3))
                    if (word == "loop")
                        clip.Loops = true;
                    else if (word.StartsWith("on=", StringComparison.Ordinal))
                        clip.On = Pose(word[3..]);
                    else if (word == "strikes")
                    {
                        clip.Strikes = true;
                        clip.Events.AddRange([new(0.2f, AttackOperation, "as", 0), new(0.5f, AttackOperation, "ax", 0), new(0.9f, AttackOperation, "ae", 0)]);
                        clip.Twitches.AddRange([new(0.36f, 0.16f, narrowEyes), new(0.58f, 0.16f, wideEyes)]);
                    }
                    else
                        SetOption(state, word);
                return;
            case "blend":
                var blend = new AnimationSetState(words[1]) { BlendBy = (words[2], words[3]) };
                int at = 4;
                for (; at < words.Length && words[at].Contains('='); at++)
                    SetOption(blend, words[at]);
                var parts = new List<(Clip, Vector2)>();
                for (; at + 2 < words.Length; at += 3)
                    parts.Add((clips.GetValueOrDefault(words[at])
                        ?? throw new FormatException($"The clip `{words[at]}` isn't defined above this line.{Nearest.Hint(words[at], clips.Keys)}"),
                        new(Number(words[at + 1]), Number(words[at + 2]))));
                blend.Clips = [.. parts];
                states[words[1]] = blend;
                return;
            case "state":
                states[words[1]] = new(words[1])
                {
                    Clips = [(clips.GetValueOrDefault(words[2])
                        ?? throw new FormatException($"The clip `{words[2]}` isn't defined above this line.{Nearest.Hint(words[2], clips.Keys)}"), default)],
                };
                foreach (string word in words.AsSpan(3))
                    SetOption(states[words[1]], word);
                return;
        }
        throw new FormatException("Expected use, pose, clip, blend, state, event, twitch, or a key, which starts with a number.");
    }

    /// <summary>Splits a line at spaces, but not within quotes, because the names of some states contain a space.</summary>
    private static string[] Words(string line)
    {
        var parts = line.Split('"');
        for (int i = 1; i < parts.Length; i += 2)
            parts[i] = parts[i].Replace(' ', '\u00a0');
        var words = string.Concat(parts).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < words.Length; i++)
            words[i] = words[i].Replace('\u00a0', ' ');
        return words;
    }

    private static void SetOption(AnimationSetState state, string word)
    {
        if (word.StartsWith("by=", StringComparison.Ordinal))
            state.SpeedBy = word[3..];
        else if (word.StartsWith("speed=", StringComparison.Ordinal))
            state.Speed = Number(word[6..]);
        else if (word.StartsWith("then=", StringComparison.Ordinal))
            state.Then = word[5..];
        else
            throw new FormatException($"Unknown option `{word}`. Expected by=, speed= or then=. A clip can also have loop, on= and strikes.");
    }

    private static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    private RawPose Pose(string name) =>
        poses.GetValueOrDefault(name) ?? throw new FormatException($"The pose `{name}` isn't defined above this line.{Nearest.Hint(name, poses.Keys)}");

    private RawPose ReadPose(string text)
    {
        var pose = new RawPose();
        foreach (string item in text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var words = item.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 1)
            {
                bool mirrored = item[0] == '~';
                var parts = item.TrimStart('~').Split('*');
                pose.Add(Pose(parts[0]), parts.Length > 1 ? Number(parts[1]) : 1, mirrored);
                continue;
            }
            var v = new Vector3(Number(words[^3]), Number(words[^2]), Number(words[^1]));
            var (turn, offset, scale) = words[1] switch
            {
                "@" => (Vector3.Zero, v, Vector3.One),
                "*" => (Vector3.Zero, Vector3.Zero, v),
                _ => (v, Vector3.Zero, Vector3.One),
            };
            if (words[0].StartsWith("Both", StringComparison.Ordinal))
            {
                pose.Add("Right" + words[0][4..], turn, offset, scale);
                pose.Add("Left" + words[0][4..], Mirror(turn), offset with { X = -offset.X }, scale);
            }
            else
                pose.Add(words[0], turn, offset, scale);
        }
        return pose;
    }

    private void Finish(Draft? draft)
    {
        if (draft is null)
            return;
        if (draft.Keys.Count == 0)
            draft.Keys.Add((0, []));
        if (draft.On is { } on)
            foreach (var (_, pose) in draft.Keys)
                pose.Add(on, 1, mirrored: false);
        var keys = draft.Keys.OrderBy(k => k.Progress).ToList();
        if (draft.Loops && keys[^1].Progress < 1)
            keys.Add((1, keys[0].Pose));
        string[] bones = [.. keys.Select(k => k.Pose).Concat(draft.Twitches.Select(t => t.Pose)).SelectMany(p => p.Keys).Distinct()];
        var curves = new Curve[bones.Length * 9];
        float[] times = [.. keys.Select(k => k.Progress)];
        for (int b = 0; b < bones.Length; b++)
        {
            var values = keys.Select(k => k.Pose.TryGetValue(bones[b], out var v) ? v : (Turn: Vector3.Zero, Offset: Vector3.Zero, Scale: Vector3.One))
                .ToList();
            for (int axis = 0; axis < 3; axis++)
            {
                curves[b * 9 + axis] = new(times, [.. values.Select(v => v.Turn[axis])], draft.Loops);
                curves[b * 9 + 3 + axis] = new(times, [.. values.Select(v => v.Offset[axis])], draft.Loops);
                curves[b * 9 + 6 + axis] = new(times, [.. values.Select(v => v.Scale[axis])], draft.Loops);
            }
        }
        var clip = new Clip(draft.Name, draft.Length, draft.Loops, [.. draft.Events], bones, progress =>
        {
            if (draft.Strikes && progress < 0.5f)
                progress = windUp.At(progress);
            var pose = new BonePose[bones.Length];
            for (int b = 0; b < pose.Length; b++)
            {
                var (turn, offset, scale) = (At(b * 9), At(b * 9 + 3), At(b * 9 + 6));
                foreach (var twitch in draft.Twitches)
                    if (twitch.Pose.TryGetValue(bones[b], out var more))
                    {
                        float share = twitch.At(progress);
                        turn += more.Turn * share;
                        offset += more.Offset * share;
                        scale *= Vector3.Lerp(Vector3.One, more.Scale, share);
                    }
                pose[b] = new(Rotations.FromEuler(turn), offset, scale);
            }
            return pose;

            Vector3 At(int i) => new(curves[i].At(progress), curves[i + 1].At(progress), curves[i + 2].At(progress));
        });
        clips[draft.Name] = clip;
        states[draft.Name].Clips = [(clip, default)];
    }

    /// <summary>
    /// Interpolates smoothly between keys without overshooting. The curve levels off at its highest and lowest keys, but doesn't slow down at the keys between
    /// them.
    /// </summary>
    private sealed class Curve
    {
        private readonly float[] times, values, slopes;

        public Curve(float[] times, float[] values, bool loops)
        {
            this.times = times;
            this.values = values;
            int last = times.Length - 1;
            slopes = new float[times.Length];
            for (int i = 1; i < last; i++)
                slopes[i] = Slope(Steepness(i - 1), Steepness(i));
            if (loops && last > 0)
                slopes[0] = slopes[last] = Slope(Steepness(last - 1), Steepness(0));
        }

        private float Steepness(int i) => (values[i + 1] - values[i]) / MathF.Max(times[i + 1] - times[i], 0.0001f);

        private static float Slope(float before, float after) => before * after <= 0 ? 0 : 2 * before * after / (before + after);

        public float At(float time)
        {
            if (time <= times[0])
                return values[0];
            if (time >= times[^1])
                return values[^1];
            int i = 0;
            while (times[i + 1] < time)
                i++;
            float span = times[i + 1] - times[i], t = (time - times[i]) / span, t2 = t * t, t3 = t2 * t;
            return (2 * t3 - 3 * t2 + 1) * values[i] + (t3 - 2 * t2 + t) * span * slopes[i]
                + (3 * t2 - 2 * t3) * values[i + 1] + (t3 - t2) * span * slopes[i + 1];
        }
    }
}
