using System.Numerics;

namespace Engine;

/// <summary>What a layer of an animator plays.</summary>
public readonly record struct AnimatorState(string Name, float Speed, float NormalizedTime, Clip? Clip)
{
    /// <summary>Seconds at normal speed.</summary>
    public float Length => Clip?.Length ?? 0;
}

/// <summary>
/// Plays the states of a body plan on eight layers. Layer 0 holds the whole body; what an upper layer plays covers it, by the layer's weight,
/// on the bones that its clip moves. The state "None" empties a layer. State and parameters survive deactivation.
/// </summary>
public sealed class Animator : Component
{
    public const int LayerCount = 8;
    public const string None = "None";

    /// <summary>Seconds that a change of state takes to be seen in full; the state itself changes at once.</summary>
    private const float Softness = 0.1f;

    /// <summary>A fade whose length is a part of the clip that is left.</summary>
    public const float UsualFade = 0.2f;

    private readonly Track[] layers = new Track[LayerCount];
    private readonly Dictionary<string, float> numbers = [];
    private readonly List<string> triggers = [];
    private readonly Dictionary<string, Action<object?>?> operations = [];
    private AnimationEvent? spareEvent;
    private AnimationSet? moves;
    private Skeleton? skeleton;
    internal bool IsListed;

    /// <summary>The file of clips and states below <c>content/clips</c>; empty takes the one of the model.</summary>
    public string Plan { get; set; } = "";

    /// <summary>The state that plays from the start; empty takes the plan's first.</summary>
    public string StartState { get; set; } = "";

    /// <summary>Begins with the start state each time the object is shown.</summary>
    public bool RestartsWhenShown { get; set; }

    /// <summary>0 freezes everything; any layer's own speed is multiplied by it.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>In a saddle: upper layers leave hips and legs as the seat has them.</summary>
    [NotAuthored] public bool IsSeated { get; set; }

    /// <summary>Goes on while the game stands still.</summary>
    public bool UsesRealTime { get; set; }

    private struct Track
    {
        public AnimationSetState? State;
        public int Cycle;
        public double Part;
        public int NextEvent;
        public bool HasEnded;
        public AnimationSetState? Before;
        public double BeforePart;
        public float Fade, FadeSeconds;

        /// <summary>What was to follow it, and how far that had come when it was interrupted.</summary>
        public AnimationSetState? Broken;
        public double BrokenPart;
        public float BrokenShare;

        public float Weight, ShownWeight;

        /// <summary>Counts the changes of state, so that a handler's change is noticed.</summary>
        public int Change;

        /// <summary>How much of the state is seen: it begins and ends gently.</summary>
        public readonly float Share => Fade * Fade * (3 - 2 * Fade);
    }

    /// <summary>The clips and states this animator can play.</summary>
    public AnimationSet AnimationSet
    {
        get
        {
            if (moves is null || ReferenceEquals(moves, AnimationSet.Empty))
            {
                string key = Plan.Length > 0 ? Plan : Skeleton?.Model?.Plan ?? "";
                moves = key.Length > 0 ? AnimationSet.Get(key) : AnimationSet.Empty;
                layers[0].Weight = layers[0].ShownWeight = 1;
                if (layers[0].State is null && (StartState.Length > 0 ? StartState : moves.States.Count > 0 ? moves.States[0].Name : null) is { } start)
                    Enter(0, start, 0, 0);
            }
            return moves;
        }
    }

    /// <summary>The skeleton that is moved: on the same object or below.</summary>
    public Skeleton? Skeleton => skeleton.Alive() ? skeleton : skeleton = GetInChildren<Skeleton>();

    protected override void Activated()
    {
        Animators.Add(this);
        if (RestartsWhenShown && moves is not null)
            Enter(0, StartState.Length > 0 ? StartState : AnimationSet.States[0].Name, 0, 0);
        else
            _ = AnimationSet;
        if (Skeleton is { } bones)
            Pose(bones, 0);
    }

    // States.

    public bool HasState(string state) => AnimationSet.Find(state) is not null;

    /// <summary>Plays a state from a part (0..1) of its clip. An unknown state changes nothing and warns.</summary>
    public void Play(string state, int layer = 0, float normalizedTime = 0) => Begin(layer, state, normalizedTime, Softness);

    public void PlayAtRandomTime(string state, int layer = 0) => Begin(layer, state, Rng.Value * 0.999f, Softness);

    /// <summary>Goes over to a state within a part of the present clip's length.</summary>
    public void CrossFade(string state, float part = UsualFade, int layer = 0, float normalizedTime = 0) =>
        Begin(layer, state, normalizedTime, MathF.Max(Softness, part * (layers[Valid(layer)].State?.Clip?.Length ?? 1)));

    /// <summary>What a layer plays. From the call of <see cref="Play"/> on this is the new state.</summary>
    public AnimatorState CurrentState(int layer = 0)
    {
        _ = AnimationSet;
        ref var track = ref layers[Valid(layer)];
        return track.State is { } state ? new(state.Name, state.Speed, (float)(track.Cycle + track.Part), state.Clip) : new(None, 1, 0, null);
    }

    public float GetLayerWeight(int layer)
    {
        _ = AnimationSet;
        return layers[Valid(layer)].Weight;
    }

    public void SetLayerWeight(int layer, float weight)
    {
        _ = AnimationSet;
        layers[Valid(layer)].Weight = Maths.Clamp01(weight);
    }

    // Clips.

    /// <summary>In authored order.</summary>
    public IReadOnlyList<Clip> Clips => AnimationSet.Clips;

    /// <summary>The clip of a name; null with a warning.</summary>
    public Clip? FindClip(string name)
    {
        if (AnimationSet.FindClip(name) is { } clip)
            return clip;
        Log.Warning($"{Name}: there is no clip \"{name}\" in {AnimationSet.Key}.{Nearest.Hint(name, AnimationSet.Clips.Select(c => c.Name))}");
        return null;
    }

    /// <summary>Seconds at normal speed; 0 with a warning for an unknown clip.</summary>
    public float ClipLength(string name) => FindClip(name)?.Length ?? 0;

    // Parameters. A trigger starts the state of its name on layer 0 in the next step of the animators.

    public void SetTrigger(string name)
    {
        if (!triggers.Contains(name))
            triggers.Add(name);
    }

    public void ResetTrigger(string name) => triggers.Remove(name);

    public void SetBool(string name, bool value) => numbers[name] = value ? 1 : 0;

    public void SetInteger(string name, int value) => numbers[name] = value;

    public void SetFloat(string name, float value) => numbers[name] = value;

    /// <summary>Parameters that drive a speed are 1 until they are set, all others 0.</summary>
    public float GetFloat(string name) =>
        numbers.TryGetValue(name, out float value) ? value : name.EndsWith("Speed", StringComparison.Ordinal) ? 1 : 0;

    // Time.

    /// <summary>Takes triggers and a play call into the pose at once instead of later in the frame.</summary>
    public void UpdateNow() => Advance(0);

    /// <summary>Moves all layers on by game seconds and fires the events on the way.</summary>
    public void Advance(float seconds)
    {
        _ = AnimationSet;
        for (int i = 0; i < triggers.Count; i++)
            if (layers[0].State is not { Clip.Loops: true } current || current.Name != triggers[i])
                Enter(0, triggers[i], 0, Softness * 1.5f);
        triggers.Clear();
        for (int layer = 0; layer < LayerCount; layer++)
            if (layers[layer].State is not null)
                Advance(layer, seconds * Speed);
        if (Skeleton is { } bones)
            Pose(bones, seconds);
    }

    private static int Valid(int layer) => layer is >= 0 and < LayerCount
        ? layer
        : throw new ArgumentOutOfRangeException(nameof(layer), layer, "Layers are 0 to 7.");

    /// <summary>The last word counts: triggers from before the call are over.</summary>
    private void Begin(int layer, string state, float part, float fadeSeconds)
    {
        if (layer == 0 && (state == None || HasState(state)))
            triggers.Clear();
        Enter(layer, state, part, fadeSeconds);
    }

    private void Enter(int layer, string name, float part, float fadeSeconds)
    {
        var state = AnimationSet.Find(name);
        if (state is null && name != None)
        {
            Log.Warning($"{Name}: there is no state \"{name}\" in {AnimationSet.Key}.{Nearest.Hint(name, AnimationSet.States.Select(s => s.Name))}");
            return;
        }
        ref var track = ref layers[Valid(layer)];
        // Who is interrupted half way stays half way below the new state: in full, the interrupted one would flash up for a picture.
        // What nobody has seen yet leaves no trace.
        if (track.Fade is > 0 and < 1 && track.Before is not null && !ReferenceEquals(track.State, state))
            (track.Broken, track.BrokenPart, track.BrokenShare) = (track.State, track.Part, track.Share);
        else if (track.Fade > 0)
            (track.Before, track.BeforePart, track.Broken) = (track.State, track.Part, null);
        track.Fade = fadeSeconds > 0 ? 0 : 1;
        track.FadeSeconds = fadeSeconds;
        track.State = state;
        track.Cycle = 0;
        track.Part = Math.Clamp(part, 0, 1);
        track.HasEnded = false;
        track.NextEvent = 0;
        track.Change++;
        if (state?.Clip is { } clip)
            while (track.NextEvent < clip.Events.Length && clip.Events[track.NextEvent].Part < part)
                track.NextEvent++;
    }

    /// <summary>From event to event, so that none is lost in a long frame and each sees the speed that the one before has set.</summary>
    private void Advance(int layer, float seconds)
    {
        ref var track = ref layers[layer];
        double left = seconds;
        while (left > 0 && track.State is { Clip: { } clip } state && !track.HasEnded)
        {
            double speed = state.Speed * (state.SpeedBy is { } by ? GetFloat(by) : 1) / Math.Max(clip.Length, 0.01f);
            if (speed <= 0)
                return;
            var next = track.NextEvent < clip.Events.Length ? clip.Events[track.NextEvent] : null;
            double goal = next?.Part ?? 1, needed = (goal - track.Part) / speed;
            if (needed > left + 0.000001)
            {
                track.Part += left * speed;
                return;
            }
            left -= needed;
            track.Part = goal;
            if (next is not null)
            {
                track.NextEvent++;
                int change = track.Change;
                float before = Speed;
                Fire(next, track.Weight * (track.FadeSeconds <= Softness ? 1 : MathF.Min(1, track.Fade + (float)(seconds - left) / track.FadeSeconds)));
                if (track.Change != change)
                    return;
                if (before != Speed)
                    left *= before == 0 ? 0 : Speed / before;
            }
            else if (clip.Loops)
            {
                track.Cycle++;
                track.Part = 0;
                track.NextEvent = 0;
            }
            else
            {
                track.HasEnded = true;
                if (state.Then is { } then)
                    Enter(layer, then, 0, Softness * 2);
            }
        }
    }

    private void Fire(ClipEvent e, float weight)
    {
        if (!operations.TryGetValue(e.Operation, out var operation))
            operations[e.Operation] = operation = Operations.Find(Object, e.Operation);
        if (operation is null)
            return;
        // An operation that fires further events finds none spare.
        var told = spareEvent ?? new();
        spareEvent = null;
        (told.Text, told.Number, told.Weight) = (e.Text, e.Number, weight);
        operation(told);
        spareEvent = told;
    }

    // Pose.

    private void Pose(Skeleton bones, float seconds)
    {
        if (bones.Bones is not { } tree)
            return;
        var pose = bones.Pose;
        Array.Fill(pose, BonePose.Rest);
        for (int layer = 0; layer < LayerCount; layer++)
        {
            ref var track = ref layers[layer];
            track.ShownWeight = seconds == 0 && layer == 0 ? track.Weight : Maths.MoveTowards(track.ShownWeight, track.Weight, seconds / Softness);
            if (track.Fade < 1)
                track.Fade = MathF.Min(1, track.Fade + seconds / track.FadeSeconds);
            if (track.Fade >= 1)
                track.Before = null;
            if (track.ShownWeight <= 0)
                continue;
            float left = layer == 0 ? 1 : track.ShownWeight * (track.State is null ? 1 - track.Fade : 1);
            if (track.Before is { } before)
                Apply(before, track.BeforePart, tree, pose, left, layer == 0);
            if (track is { Before: not null, Broken: { } broken })
                Apply(broken, track.BrokenPart, tree, pose, left * track.BrokenShare, layer == 0);
            if (track.State is { } state)
                Apply(state, track.Part, tree, pose, (layer == 0 ? 1 : track.ShownWeight) * track.Share, layer == 0);
        }
        bones.Refresh();
    }

    private void Apply(AnimationSetState state, double part, BoneTree tree, BonePose[] pose, float weight, bool wholeBody)
    {
        var clips = state.Clips;
        if (clips.Length == 1)
        {
            Apply(clips[0].Clip, part, tree, pose, weight, wholeBody);
            return;
        }
        // Blended in turn: each clip takes its share of what has been gathered so far.
        var at = new Vector2(GetFloat(state.BlendBy.X), GetFloat(state.BlendBy.Y));
        float sum = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            float share = i == 0 && at.LengthSquared() < 0.01f ? 1 : MathF.Max(0, Vector2.Dot(at, clips[i].At));
            if (share < 0.01f)
                continue;
            sum += share;
            Apply(clips[i].Clip, part, tree, pose, weight * share / sum, wholeBody);
        }
    }

    private void Apply(Clip clip, double part, BoneTree tree, BonePose[] pose, float weight, bool wholeBody)
    {
        if (weight <= 0)
            return;
        var tracks = tree.TracksOf(clip);
        var (frame, beyond) = clip.FrameAt(part);
        bool sits = IsSeated && !wholeBody;
        for (int bone = 0; bone < pose.Length; bone++)
            if (sits && tree.Seat[bone])
                continue;
            else if (tracks[bone] >= 0)
                pose[bone] = BonePose.Blend(pose[bone], clip.Sample(tracks[bone], frame, beyond), weight);
            else if (wholeBody && weight < 1)
                pose[bone] = BonePose.Blend(pose[bone], BonePose.Rest, weight);
            else if (wholeBody)
                pose[bone] = BonePose.Rest;
    }
}
