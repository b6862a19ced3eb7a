namespace Engine;

/// <summary>Calls an operation when a clip reaches the position <see cref="Progress"/> (0 to 1).</summary>
public sealed record ClipEvent(float Progress, string Operation, string Text, int Number)
{
    /// <summary>Seconds from the clip's start at normal speed.</summary>
    public float Time { get; internal init; }
}

/// <summary>An animation and its events. Length, looping and events also work when nothing is drawn.</summary>
public sealed class Clip
{
    private const int FramesASecond = 30;
    private readonly BonePose[][] frames;

    internal Clip(string name, float length, bool loops, ClipEvent[] events, string[] boneNames, Func<float, BonePose[]> poseAt)
    {
        Name = name;
        Length = length;
        Loops = loops;
        BoneNames = boneNames;
        Events = [.. events.OrderBy(e => e.Progress).Select(e => e with { Time = e.Progress * length })];
        frames = new BonePose[Math.Max(2, (int)MathF.Ceiling(length * FramesASecond) + 1)][];
        for (int i = 0; i < frames.Length; i++)
            frames[i] = poseAt((float)i / (frames.Length - 1));
    }

    public string Name { get; }

    /// <summary>Length in seconds at normal speed.</summary>
    public float Length { get; }

    public bool Loops { get; }

    /// <summary>Sorted by time.</summary>
    public ClipEvent[] Events { get; }

    /// <summary>Names of the bones that the clip moves. On higher layers, all other bones keep the pose of the layers below.</summary>
    public string[] BoneNames { get; }

    /// <summary>Returns the pose of a track between two frames. `fraction` is 0 at the given frame and 1 at the next one.</summary>
    internal BonePose Sample(int track, int frame, float fraction) => BonePose.Blend(frames[frame][track], frames[frame + 1][track], fraction);

    internal (int Frame, float Fraction) FrameAt(double progress)
    {
        double position = (Loops ? progress - Math.Floor(progress) : Math.Clamp(progress, 0, 1)) * (frames.Length - 1);
        int frame = Math.Min((int)position, frames.Length - 2);
        return (frame, (float)(position - frame));
    }

    public override string ToString() => Name;
}

/// <summary>
/// Argument of operations that are called by clip events. An operation can also take just the text or the number. Don't keep this object after the call,
/// because the animator reuses it for the next event.
/// </summary>
public sealed class AnimationEvent : IOperationArgument
{
    public string Text { get; internal set; } = null!;

    public int Number { get; internal set; }

    /// <summary>Weight (0 to 1) of the clip in the pose when the event fired. Footsteps of a barely visible clip make no sound, for example.</summary>
    public float Weight { get; internal set; }

    object? IOperationArgument.As(Type type) =>
        type == typeof(AnimationEvent) ? this
        : type == typeof(string) ? Text
        : type == typeof(float) ? (float)Number
        : Number;
}
