using System.Numerics;

namespace Engine;

public enum LoopMode : byte
{
    /// <summary>Each loop begins at the start value.</summary>
    Restart,

    /// <summary>Every other loop runs backward.</summary>
    BackAndForth,

    /// <summary>Each loop continues from where the last one ended.</summary>
    AddOn,
}

/// <summary>Progress of a running tween.</summary>
/// <param name="Progress">Elapsed share of the current loop, from 0 to 1.</param>
/// <param name="Elapsed">Seconds since the end of the delay.</param>
/// <param name="Total">Duration of all loops in seconds. An endless tween counts as one loop.</param>
public readonly record struct TweenStep(float Progress, float Elapsed, float Total);

/// <summary>
/// A handle to a running tween or sequence. Chain its settings right after creating it. An empty handle, or one whose tween has ended, does nothing.
/// <code>
/// panel.TweenScale(1, 0.25f).From(0.8f).Ease(Ease.OutBack).RealTime().OnEnd(ShowButtons);
/// Tweens.Sequence().Append(icon.TweenAlpha(1, 0.2f)).Wait(1).Append(icon.TweenAlpha(0, 0.2f)).Id("Hint");
/// </code>
/// </summary>
public readonly struct Tween
{
    private readonly Motion? motion;
    private readonly int version;

    internal Tween(Motion motion) => (this.motion, version) = (motion, motion.Version);

    internal Motion? Live => motion is not null && motion.Version == version && !motion.IsOver ? motion : null;

    /// <summary>Whether the tween hasn't ended yet. Also true while it is paused or delayed.</summary>
    public bool IsRunning => Live is { IsOrphan: false, IsTargetGone: false };

    /// <summary>Sets the easing. The default is <c>OutQuad</c> for tweens and <c>Linear</c> for sequences.</summary>
    public Tween Ease(Ease ease, float overshoot = Eases.Overshoot)
    {
        if (Live is { } m)
        {
            m.Ease = ease;
            m.Overshoot = overshoot;
        }
        return this;
    }

    public Tween Delay(double seconds)
    {
        if (Live is { } m)
            m.Delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Uses real time, which continues while the game is stopped.</summary>
    public Tween RealTime(bool realTime = true)
    {
        Live?.SwitchClock(realTime);
        return this;
    }

    public Tween Id(CallId id)
    {
        if (Live is { } m)
            m.Id = id;
        return this;
    }

    /// <summary>Also ends the tween when this object is destroyed, without calling its callbacks.</summary>
    public Tween Link(EngineObject? owner)
    {
        Live?.SetOwner(owner);
        return this;
    }

    /// <summary>
    /// Sets the object to pass to <see cref="Tweens.Stop"/> and similar methods. By default, it is the object that the tween was created for.
    /// </summary>
    public Tween Target(object? target)
    {
        if (Live is { } m)
            m.Target = target;
        return this;
    }

    /// <param name="times">Number of loops. If negative, the tween is endless.</param>
    public Tween Loops(int times, LoopMode mode = LoopMode.Restart)
    {
        if (Live is { } m)
        {
            m.Loops = times;
            m.LoopMode = mode;
        }
        return this;
    }

    /// <summary>Makes the end value relative to the start value.</summary>
    public Tween Relative()
    {
        if (Live is ValueMotion m)
            m.IsRelative = true;
        return this;
    }

    /// <summary>Interprets the duration as a speed in units per second.</summary>
    public Tween BySpeed()
    {
        if (Live is ValueMotion m)
            m.IsSpeed = true;
        return this;
    }

    /// <summary>
    /// Sets the start value and applies it immediately, even if there is a delay.
    /// Without this, the tween starts from the value that it finds at the end of the delay.
    /// </summary>
    public Tween From(float value)
    {
        (Live as ValueMotion)?.SetFromNumber(value);
        return this;
    }

    /// <inheritdoc cref="From(float)"/>
    public Tween From(Vector2 value) => SetFrom(value);

    /// <inheritdoc cref="From(float)"/>
    public Tween From(Vector3 value) => SetFrom(value);

    /// <inheritdoc cref="From(float)"/>
    public Tween From(Color value) => SetFrom(value);

    /// <inheritdoc cref="From(float)"/>
    public Tween From(Quaternion value) => SetFrom(value);

    /// <summary>Calls an action when the delay is over.</summary>
    public Tween OnStart(Action action)
    {
        if (Live is { } m)
            m.Started += action;
        return this;
    }

    public Tween OnStep(Action<TweenStep> action)
    {
        if (Live is { } m)
            m.Stepped += action;
        return this;
    }

    /// <summary>Calls an action at the end of the last loop, but not if the tween is stopped earlier.</summary>
    public Tween OnEnd(Action action)
    {
        if (Live is { } m)
            m.Ended += action;
        return this;
    }

    /// <summary>
    /// Calls an action when the tween has ended or was stopped, unless its target or owner was destroyed.
    /// Tweens in a sequence only call it if they are stopped individually.
    /// </summary>
    public Tween OnStop(Action action)
    {
        if (Live is { } m)
            m.Stopped += action;
        return this;
    }

    public void Pause()
    {
        if (Live is { } m)
            m.IsPaused = true;
    }

    public void Resume()
    {
        if (Live is { IsPaused: true } m)
            m.Resume();
    }

    /// <summary>Ends the tween at its current value.</summary>
    public void Stop() => Live?.Cancel();

    /// <summary>Ends the tween at its end value.</summary>
    public void Finish(bool callbacks = true) => Live?.Finish(callbacks);

    /// <summary>Adds a tween or another sequence to the end of the sequence.</summary>
    public Tween Append(Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Append(added);
        return this;
    }

    /// <summary>Adds a tween that starts at the same time as the one added before it.</summary>
    public Tween Join(Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Join(added);
        return this;
    }

    /// <summary>Adds a tween that starts at a given time, in seconds from the start of the sequence.</summary>
    public Tween Insert(double at, Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Insert(at, added);
        return this;
    }

    /// <summary>Adds a pause to the end of the sequence.</summary>
    public Tween Wait(double seconds)
    {
        (Live as SequenceMotion)?.Wait(seconds);
        return this;
    }

    /// <summary>Adds a callback to the end of the sequence.</summary>
    public Tween Call(Action action)
    {
        if (Live is SequenceMotion m)
            m.Insert(m.Length, action);
        return this;
    }

    private Tween SetFrom(Amount value)
    {
        (Live as ValueMotion)?.SetFrom(value);
        return this;
    }
}
