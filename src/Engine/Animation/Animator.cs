using System.Numerics;

namespace Engine;

/// <summary>The state that a layer of an animator is playing.</summary>
public readonly record struct AnimatorState(string Name, float Speed, float NormalizedTime, Clip? Clip)
{
    /// <summary>Length of the clip in seconds at normal speed.</summary>
    public float Length => Clip?.Length ?? 0;
}

/// <summary>
/// Plays the states of an <see cref="Engine.AnimationSet"/> on eight layers. Layer 0 animates the whole body. Higher layers override it, according to their
/// weight, on the bones that their clips move. The state "None" clears a layer. States and parameters are kept while the animator is inactive.
/// </summary>
public sealed class Animator : Component
{
    public const int LayerCount = 8;
    public const string None = "None";

    /// <summary>How long it takes to blend into a new state, in seconds. <see cref="CurrentState"/> changes immediately.</summary>
    private const float BlendTime = 0.1f;

    /// <summary>Default duration of a cross-fade, as a fraction of the length of the shorter clip.</summary>
    private const float UsualFade = 0.2f;

    /// <summary>Limits for "MoveSpeed". Beyond them, a body would seem to crawl or to whirl its legs.</summary>
    private const float SlowestSteps = 0.4f, FastestSteps = 2;

    private readonly Track[] layers = new Track[LayerCount];
    private readonly Dictionary<string, float> numbers = [];
    private readonly List<string> triggers = [];
    private readonly Dictionary<string, Action<object?>?> operations = [];
    private AnimationEvent? spareEvent;
    private AnimationSet? animationSet;
    private Skeleton? skeleton;
    internal bool IsListed;

    /// <summary>Name of the file in <c>content/clips</c> that contains the clips and states. If empty, the file that the model specifies is used.</summary>
    public string Plan { get; set; } = "";

    /// <summary>The state that plays first. If empty, it is the first one in the file.</summary>
    public string StartState { get; set; } = "";

    /// <summary>Whether the start state plays again each time the object is activated.</summary>
    public bool RestartsWhenShown { get; set; }

    /// <summary>Factor for the speed of all layers. 0 freezes the animation.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Whether the hero is riding. Higher layers then don't move his hips and legs.</summary>
    [NotAuthored] public bool IsSeated { get; set; }

    /// <summary>Pose of a bone on a layer, and how much (0 to 1) the layer's clips control the bone.</summary>
    private readonly record struct BoneLayer(BonePose Pose, float Share);

    private struct Track
    {
        public AnimationSetState? State;
        public int Cycle;
        public double Progress;
        public int NextEvent;
        public bool HasEnded;
        public float Fade, FadeSeconds;

        /// <summary>The layer's pose in the last frame, and the pose that the current state blends in from.</summary>
        public BoneLayer[]? Shown, Start;

        /// <summary>Whether <see cref="Shown"/> belongs to the current state.</summary>
        public bool IsShown;

        /// <summary>Share (0 to 1) of each clip, if the state is a blend.</summary>
        public float[]? Mix;

        public float Weight, ShownWeight;

        /// <summary>Number of state changes. Used to detect that an event handler has changed the state.</summary>
        public int ChangeCount;

        /// <summary>How much the state contributes to the pose, from 0 to 1. Starts and ends smoothly.</summary>
        public readonly float Share => Fade * Fade * (3 - 2 * Fade);
    }

    /// <summary>The clips and states that this animator can play.</summary>
    public AnimationSet AnimationSet
    {
        get
        {
            if (animationSet is null || ReferenceEquals(animationSet, AnimationSet.Empty))
            {
                string key = Plan.Length > 0 ? Plan : Skeleton?.Model?.Plan ?? "";
                animationSet = key.Length > 0 ? AnimationSet.Get(key) : AnimationSet.Empty;
                layers[0].Weight = layers[0].ShownWeight = 1;
                if (layers[0].State is null
                    && (StartState.Length > 0 ? StartState : animationSet.States.Count > 0 ? animationSet.States[0].Name : null) is { } start)
                    Enter(0, start, 0, 0);
            }
            return animationSet;
        }
    }

    /// <summary>Whether the events of clips are ignored. The viewer shows models without the components that handle these events.</summary>
    internal bool IgnoresEvents { get; set; }

    /// <summary>The skeleton that the animator moves. It is on the same object or a descendant. Null if there is none.</summary>
    public Skeleton? Skeleton => skeleton.Alive() ? skeleton : skeleton = GetInChildren<Skeleton>();

    protected override void Activated()
    {
        Animators.Add(this);
        if (RestartsWhenShown && animationSet is not null)
            Enter(0, StartState.Length > 0 ? StartState : AnimationSet.States[0].Name, 0, 0);
        else
            _ = AnimationSet;
        if (Skeleton is { } bones)
            Pose(bones, 0);
    }

    public bool HasState(string state) => AnimationSet.Find(state) is not null;

    /// <summary>Plays a state, starting at a position (0 to 1) in its clip. If the state doesn't exist, logs a warning and changes nothing.</summary>
    public void Play(string state, int layer = 0, float normalizedTime = 0) => Begin(layer, state, normalizedTime, BlendTime);

    public void PlayAtRandomTime(string state, int layer = 0) => Begin(layer, state, Rng.Value * 0.999f, BlendTime);

    /// <summary>Blends into a state. By default, quick clips blend in quickly. Otherwise feet would slide when a standing body starts to run.</summary>
    public void CrossFade(string state, float? seconds = null, int layer = 0) =>
        Begin(layer, state, 0, MathF.Max(BlendTime, seconds ?? UsualFade * MathF.Min(LengthOf(layers[Valid(layer)].State), LengthOf(AnimationSet.Find(state)))));

    private static float LengthOf(AnimationSetState? state) => state?.Clip?.Length ?? 1;

    /// <summary>Returns the state that a layer is playing. After a call to <see cref="Play"/> this is immediately the new state.</summary>
    public AnimatorState CurrentState(int layer = 0)
    {
        _ = AnimationSet;
        ref var track = ref layers[Valid(layer)];
        return track.State is { } state ? new(state.Name, state.Speed, (float)(track.Cycle + track.Progress), state.Clip) : new(None, 1, 0, Clip: null);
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

    /// <summary>In file order.</summary>
    public IReadOnlyList<Clip> Clips => AnimationSet.Clips;

    /// <summary>Returns the clip with the given name. If there is none, logs a warning and returns null.</summary>
    public Clip? FindClip(string name)
    {
        if (AnimationSet.FindClip(name) is { } clip)
            return clip;
        Log.Warning($"{Name}: There is no clip \"{name}\" in clips/{AnimationSet.Key}.txt.{Nearest.Hint(name, AnimationSet.Clips.Select(c => c.Name))}");
        return null;
    }

    /// <summary>Returns the length of a clip in seconds at normal speed. If there is no such clip, logs a warning and returns 0.</summary>
    public float ClipLength(string name) => FindClip(name)?.Length ?? 0;

    /// <summary>
    /// Sets the parameter "MoveSpeed", so that the feet don't slide while a state plays and the body moves at this speed in units per second.
    /// </summary>
    public void FitSteps(string state, float speed)
    {
        float stride = StrideSpeed(state);
        // Bodies that hop or float hardly push the ground.
        SetFloat("MoveSpeed", stride > speed / 4 ? Math.Clamp(speed / stride, SlowestSteps, FastestSteps) : 1);
    }

    /// <summary>Returns the speed in units per second at which the feet don't slide while a state plays, or 0 if it doesn't walk.</summary>
    internal float StrideSpeed(string state) =>
        Skeleton?.Model is { } model && AnimationSet.Find(state) is { Clip: { } clip, Speed: var speed } ? Stride.SpeedOf(model, clip) * speed : 0;

    /// <summary>Plays the state with this name on layer 0 in the next update, unless it is already playing in a loop.</summary>
    public void SetTrigger(string name)
    {
        if (!triggers.Contains(name))
            triggers.Add(name);
    }

    public void ResetTrigger(string name) => triggers.Remove(name);

    public void SetBool(string name, bool value) => numbers[name] = value ? 1 : 0;

    public void SetInteger(string name, int value) => numbers[name] = value;

    public void SetFloat(string name, float value) => numbers[name] = value;

    /// <summary>Returns the value of a parameter. If it hasn't been set, returns 1 for names that end with "Speed" and 0 for all others.</summary>
    public float GetFloat(string name) =>
        numbers.TryGetValue(name, out float value) ? value : name.EndsWith("Speed", StringComparison.Ordinal) ? 1 : 0;

    /// <summary>Applies triggers and new states to the pose immediately instead of later in the frame.</summary>
    public void UpdateNow() => Advance(0);

    /// <summary>Advances all layers and fires the events they reach.</summary>
    public void Advance(float seconds)
    {
        _ = AnimationSet;
        for (int i = 0; i < triggers.Count; i++)
        {
            bool isLooping = layers[0].State is { Clip.Loops: true } current && current.Name == triggers[i];
            if (!isLooping)
                Enter(0, triggers[i], 0, BlendTime * 1.5f);
        }
        triggers.Clear();
        for (int layer = 0; layer < LayerCount; layer++)
            if (layers[layer].State is not null)
                Advance(layer, seconds * Speed);
        if (Skeleton is { } bones)
            Pose(bones, seconds);
    }

    private static int Valid(int layer) => layer is >= 0 and < LayerCount
        ? layer
        : throw new ArgumentOutOfRangeException(nameof(layer), layer, "The layer must be from 0 to 7.");

    /// <summary>Plays a state. On layer 0 this discards triggers that are still pending.</summary>
    private void Begin(int layer, string state, float progress, float fadeSeconds)
    {
        if (layer == 0 && (state == None || HasState(state)))
            triggers.Clear();
        Enter(layer, state, progress, fadeSeconds);
    }

    private void Enter(int layer, string name, float progress, float fadeSeconds)
    {
        var state = AnimationSet.Find(name);
        if (state is null && name != None)
        {
            Log.Warning($"{Name}: There is no state \"{name}\" in clips/{AnimationSet.Key}.txt.{Nearest.Hint(name, AnimationSet.States.Select(s => s.Name))}");
            return;
        }
        ref var track = ref layers[Valid(layer)];
        // Blend from the visible pose, not from the previous state, which may still be blending in itself.
        if (track.IsShown)
            (track.Start, track.Shown) = (track.Shown, track.Start);
        track.IsShown = false;
        track.Mix = null;
        track.Fade = fadeSeconds > 0 ? 0 : 1;
        track.FadeSeconds = fadeSeconds;
        track.State = state;
        track.Cycle = 0;
        track.Progress = Math.Clamp(progress, 0, 1);
        track.HasEnded = false;
        track.NextEvent = 0;
        track.ChangeCount++;
        if (state?.Clip is { } clip)
            while (track.NextEvent < clip.Events.Length && clip.Events[track.NextEvent].Progress < progress)
                track.NextEvent++;
    }

    /// <summary>Advances a layer from event to event, so that a long frame skips none and a change of speed by one event applies to the next.</summary>
    private void Advance(int layer, float seconds)
    {
        ref var track = ref layers[layer];
        double remaining = seconds;
        while (remaining > 0 && track.State is { Clip: { } clip } state && !track.HasEnded)
        {
            float factor = state.SpeedBy is { } parameter ? GetFloat(parameter) : 1;
            double progressPerSecond = state.Speed * factor / Math.Max(clip.Length, 0.01f);
            if (progressPerSecond <= 0)
                return;
            var next = track.NextEvent < clip.Events.Length ? clip.Events[track.NextEvent] : null;
            double target = next?.Progress ?? 1;
            double neededSeconds = (target - track.Progress) / progressPerSecond;
            if (neededSeconds > remaining + 0.000001)
            {
                track.Progress += remaining * progressPerSecond;
                return;
            }
            remaining -= neededSeconds;
            track.Progress = target;
            if (next is not null)
            {
                track.NextEvent++;
                int changeCountBefore = track.ChangeCount;
                float speedBefore = Speed;
                bool fadesSlowly = track.FadeSeconds > BlendTime;
                float fade = fadesSlowly ? MathF.Min(1, track.Fade + (float)(seconds - remaining) / track.FadeSeconds) : 1;
                Fire(next, track.Weight * fade);
                if (track.ChangeCount != changeCountBefore)
                    return;
                if (Speed != speedBefore)
                    remaining *= speedBefore == 0 ? 0 : Speed / speedBefore;
            }
            else if (clip.Loops)
            {
                track.Cycle++;
                track.Progress = 0;
                track.NextEvent = 0;
            }
            else
            {
                track.HasEnded = true;
                if (state.Then is { } then)
                    Enter(layer, then, 0, BlendTime * 2);
            }
        }
    }

    private void Fire(ClipEvent e, float weight)
    {
        if (IgnoresEvents)
            return;
        if (!operations.TryGetValue(e.Operation, out var operation))
            operations[e.Operation] = operation = Operations.Find(Object, e.Operation);
        if (operation is null)
            return;
        // Take the spare object while the operation runs. If the operation fires further events, they need a separate one.
        var animationEvent = spareEvent ?? new();
        spareEvent = null;
        animationEvent.Text = e.Text;
        animationEvent.Number = e.Number;
        animationEvent.Weight = weight;
        operation(animationEvent);
        spareEvent = animationEvent;
    }

    private void Pose(Skeleton bones, float seconds)
    {
        if (bones.Bones is not { } tree)
            return;
        var pose = bones.Pose;
        Array.Fill(pose, BonePose.Rest);
        for (int layer = 0; layer < LayerCount; layer++)
        {
            ref var track = ref layers[layer];
            track.ShownWeight = seconds == 0 && layer == 0 ? track.Weight : Maths.MoveTowards(track.ShownWeight, track.Weight, seconds / BlendTime);
            if (track.State is null && (track.Fade >= 1 || track.Start is null))
                continue;
            if (track.Fade < 1)
                track.Fade = MathF.Min(1, track.Fade + seconds / track.FadeSeconds);
            var rest = new BoneLayer(BonePose.Rest, layer == 0 ? 1 : 0);
            if (track.Shown?.Length != pose.Length)
                track.Shown = new BoneLayer[pose.Length];
            var layerPose = track.Shown;
            Array.Fill(layerPose, rest);
            if (track.State is { } state)
                Apply(state, ref track, tree, layerPose, seconds);
            track.IsShown = true;
            if (track.Fade < 1)
                for (int bone = 0; bone < layerPose.Length; bone++)
                    layerPose[bone] = Blend(track.Start?.Length == layerPose.Length ? track.Start[bone] : rest, layerPose[bone], track.Share);
            bool sits = IsSeated && layer > 0;
            float weight = layer == 0 ? 1 : track.ShownWeight;
            var hips = pose[0];
            for (int bone = 0; bone < layerPose.Length; bone++)
                if (layerPose[bone].Share > 0 && !(sits && tree.Seat[bone]))
                    pose[bone] = BonePose.Blend(pose[bone], layerPose[bone].Pose, weight * layerPose[bone].Share);
            if (layer > 0 && tree.Legs.Length > 0)
                Legs.KeepFeet(tree, pose, hips, 1 - layerPose[tree.Legs[0].Thigh].Share);
        }
        // A rider turns together with the mount.
        bones.Turn(IsSeated ? float.PositiveInfinity : seconds);
        bones.Glide();
        bones.Refresh();
    }

    private static BoneLayer Blend(in BoneLayer from, in BoneLayer to, float progress)
    {
        float share = from.Share + (to.Share - from.Share) * progress;
        return new(from.Share <= 0 ? to.Pose : to.Share <= 0 ? from.Pose : BonePose.Blend(from.Pose, to.Pose, to.Share * progress / share), share);
    }

    private void Apply(AnimationSetState state, ref Track track, BoneTree tree, BoneLayer[] layerPose, float seconds)
    {
        var clips = state.Clips;
        if (clips.Length == 1)
        {
            Apply(clips[0].Clip, track.Progress, tree, layerPose, 1);
            return;
        }
        var at = new Vector2(GetFloat(state.BlendBy.X), GetFloat(state.BlendBy.Y));
        Span<float> weights = stackalloc float[clips.Length];
        float sum = 0;
        for (int i = 0; i < clips.Length; i++)
            sum += weights[i] = MathF.Max(0, Vector2.Dot(at, clips[i].At));
        if (sum < 0.1f)
            sum = weights[0] = 1;
        // Change the shares gradually. Otherwise the legs would jump when a running hero turns to an enemy.
        float change = track.Mix is null ? 1 : seconds / BlendTime;
        track.Mix ??= new float[clips.Length];
        // Blending each clip with its share of the sum so far results in a weighted average.
        float applied = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            track.Mix[i] = Maths.MoveTowards(track.Mix[i], weights[i] / sum, change);
            if (track.Mix[i] < 0.01f)
                continue;
            applied += track.Mix[i];
            Apply(clips[i].Clip, track.Progress, tree, layerPose, track.Mix[i] / applied);
        }
    }

    private static void Apply(Clip clip, double progress, BoneTree tree, BoneLayer[] layerPose, float weight)
    {
        var tracks = tree.TracksOf(clip);
        var (frame, fraction) = clip.FrameAt(progress);
        for (int bone = 0; bone < layerPose.Length; bone++)
            if (tracks[bone] >= 0)
                layerPose[bone] = new(BonePose.Blend(layerPose[bone].Pose, clip.Sample(tracks[bone], frame, fraction), weight), 1);
            else if (weight < 1)
                layerPose[bone] = layerPose[bone] with { Pose = BonePose.Blend(layerPose[bone].Pose, BonePose.Rest, weight) };
    }
}
