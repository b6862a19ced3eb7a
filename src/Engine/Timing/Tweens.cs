using System.Numerics;

namespace Engine;

/// <summary>Creates tweens for any value and finds running ones. Common tweens are extension methods, such as <c>transform.TweenPosition</c>.</summary>
public static class Tweens
{
    public static Tween To(object target, Func<float> get, Action<float> set, float to, double seconds) =>
        Make(target, new Accessor<float>(get, set), static a => ((Accessor<float>)a).Get(), static (a, v) => ((Accessor<float>)a).Set(v.Float), to, seconds);

    public static Tween To(object target, Func<int> get, Action<int> set, int to, double seconds) =>
        Make(
            target, new Accessor<int>(get, set), static a => new(((Accessor<int>)a).Get()),
            static (a, v) => ((Accessor<int>)a).Set((int)Math.Round(v.X)), new(to), seconds);

    public static Tween To(object target, Func<Vector2> get, Action<Vector2> set, Vector2 to, double seconds) =>
        Make(
            target, new Accessor<Vector2>(get, set), static a => ((Accessor<Vector2>)a).Get(),
            static (a, v) => ((Accessor<Vector2>)a).Set(v.Vector2), to, seconds);

    public static Tween To(object target, Func<Vector3> get, Action<Vector3> set, Vector3 to, double seconds) =>
        Make(
            target, new Accessor<Vector3>(get, set), static a => ((Accessor<Vector3>)a).Get(),
            static (a, v) => ((Accessor<Vector3>)a).Set(v.Vector3), to, seconds);

    public static Tween To(object target, Func<Color> get, Action<Color> set, Color to, double seconds) =>
        Make(target, new Accessor<Color>(get, set), static a => ((Accessor<Color>)a).Get(), static (a, v) => ((Accessor<Color>)a).Set(v.Color), to, seconds);

    public static Tween To(object target, Func<Quaternion> get, Action<Quaternion> set, Quaternion to, double seconds) =>
        Turn(
            target, new Accessor<Quaternion>(get, set), static a => ((Accessor<Quaternion>)a).Get(),
            static (a, v) => ((Accessor<Quaternion>)a).Set(v.Quaternion), to, seconds);

    /// <summary>Changes a number gradually and passes it to <paramref name="show"/>, for counters and progress bars.</summary>
    public static Tween Number(object target, double from, double to, double seconds, Action<double> show)
    {
        var tween = Make(target, show, static _ => default, static (s, v) => ((Action<double>)s)(v.X), new(to), seconds);
        ((ValueMotion)tween.Live!).SetFrom(new(from));
        return tween;
    }

    /// <summary>Passes the eased progress (0 to 1) to an action. For changes that need their own formula.</summary>
    public static Tween Progress(object target, double seconds, Action<float> apply) =>
        Make(target, apply, static _ => default, static (s, v) => ((Action<float>)s)(v.Float), 1, seconds);

    /// <summary>
    /// Creates an empty sequence. Fill it with <see cref="Tween.Append"/>, <see cref="Tween.Join"/>, <see cref="Tween.Wait"/> and similar methods.
    /// </summary>
    public static Tween Sequence(EngineObject? owner = null)
    {
        var motion = SequenceMotion.Take();
        motion.SetOwner(owner);
        motion.Begin();
        return new(motion);
    }

    /// <summary>Ends all tweens of a target at their current values. Delayed calls have no target and continue.</summary>
    public static void Stop(object? target)
    {
        for (int i = 0; i < Timeline.Items.Count; i++)
            if (target is not null && Timeline.Items[i] is Motion motion && ReferenceEquals(motion.Target, target))
                motion.Cancel();
    }

    /// <summary>Ends all tweens of a target at their end values.</summary>
    public static void Finish(object? target, bool callbacks = true)
    {
        for (int i = 0, count = Timeline.Items.Count; i < count; i++)
            if (target is not null && Timeline.Items[i] is Motion motion && ReferenceEquals(motion.Target, target))
                motion.Finish(callbacks);
    }

    /// <summary>Ends all tweens at their current values and cancels all delayed calls with this id.</summary>
    public static void StopId(CallId id) => Timeline.Cancel(id);

    public static bool IsTweened(object? target)
    {
        for (int i = 0; i < Timeline.Items.Count; i++)
            if (target is not null && Timeline.Items[i] is Motion { IsOver: false } motion && ReferenceEquals(motion.Target, target))
                return true;
        return false;
    }

    /// <summary>Allocates tweens and sequences in advance. More are created if needed.</summary>
    public static void Reserve(int tweens, int sequences)
    {
        Timeline.Reserve(tweens + sequences);
        ValueMotion.Fill(tweens);
        SequenceMotion.Fill(sequences);
    }

    private sealed record Accessor<T>(Func<T> Get, Action<T> Set);

    internal static Tween Make(object target, object source, Func<object, Amount> read, Action<object, Amount> write, Amount to, double seconds)
    {
        var motion = ValueMotion.Take();
        motion.Target = target;
        motion.Source = source;
        motion.Read = read;
        motion.Write = write;
        motion.Length = seconds;
        motion.SetTo(to);
        motion.Begin();
        return new(motion);
    }

    /// <summary>Creates a tween that rotates along the shortest arc instead of interpolating each component.</summary>
    internal static Tween Turn(object target, object source, Func<object, Amount> read, Action<object, Amount> write, Quaternion to, double seconds)
    {
        var tween = Make(target, source, read, write, to, seconds);
        ((ValueMotion)tween.Live!).IsRotation = true;
        return tween;
    }
}
