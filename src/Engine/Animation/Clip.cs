namespace Engine;

/// <summary>An event of a clip, at a part (0..1) of its length.</summary>
public sealed record ClipEvent(float Part, string Operation, string Text, int Number)
{
    /// <summary>Seconds from the clip's start at normal speed.</summary>
    public float Time { get; internal init; }
}

/// <summary>A timed movement: data first. Length, looping and events hold even where nobody draws the pose.</summary>
public sealed class Clip
{
    private const int FramesASecond = 30;
    private readonly BonePose[][] frames;

    internal Clip(string name, float length, bool loops, ClipEvent[] events, string[] boneNames, Func<float, BonePose[]> poseAt)
    {
        (Name, Length, Loops, BoneNames) = (name, length, loops, boneNames);
        Events = [.. events.OrderBy(e => e.Part).Select(e => e with { Time = e.Part * length })];
        frames = new BonePose[Math.Max(2, (int)MathF.Ceiling(length * FramesASecond) + 1)][];
        for (int i = 0; i < frames.Length; i++)
            frames[i] = poseAt((float)i / (frames.Length - 1));
    }

    public string Name { get; }

    /// <summary>Seconds at normal speed.</summary>
    public float Length { get; }

    public bool Loops { get; }

    /// <summary>In the order of their times.</summary>
    public ClipEvent[] Events { get; }

    /// <summary>The bones that the clip moves; on upper layers the others keep what lies below.</summary>
    public string[] BoneNames { get; }

    /// <summary>The pose of one track at a part of the clip.</summary>
    internal BonePose Sample(int track, int frame, float beyond) => BonePose.Blend(frames[frame][track], frames[frame + 1][track], beyond);

    internal (int Frame, float Beyond) FrameAt(double part)
    {
        double place = (Loops ? part - Math.Floor(part) : Math.Clamp(part, 0, 1)) * (frames.Length - 1);
        int frame = Math.Min((int)place, frames.Length - 2);
        return (frame, (float)(place - frame));
    }

    public override string ToString() => Name;
}

/// <summary>
/// What an operation bound to a clip's event can ask for. Operations may also take its text or its number alone.
/// Good for the length of the call: the animator tells its next event with the same object.
/// </summary>
public sealed class AnimationEvent : IOperationArgument
{
    public string Text { get; internal set; } = null!;

    public int Number { get; internal set; }

    /// <summary>How much of the clip was seen when the event fired, 0..1: a step of a clip that fades out makes no sound.</summary>
    public float Weight { get; internal set; }

    object? IOperationArgument.As(Type type) =>
        type == typeof(AnimationEvent) ? this
        : type == typeof(string) ? Text
        : type == typeof(float) ? (float)Number
        : Number;
}
