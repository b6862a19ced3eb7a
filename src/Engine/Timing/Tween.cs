using System.Numerics;

namespace Engine;

public enum LoopMode : byte
{
    /// <summary>Every round from the start value.</summary>
    Restart,

    /// <summary>There and back again; each way is one loop.</summary>
    BackAndForth,

    /// <summary>Every round goes on from where the last one ended.</summary>
    AddOn,
}

/// <summary>Where a running tween is.</summary>
/// <param name="Progress">Share of the present loop's time, 0..1.</param>
/// <param name="Elapsed">Seconds since the delay was over.</param>
/// <param name="Total">Seconds of all loops.</param>
public readonly record struct TweenStep(float Progress, float Elapsed, float Total);

/// <summary>
/// A handle on a running tween or sequence. Settings are chained on it right after it was made; an empty or outdated handle does nothing.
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

    /// <summary>Not ended yet; a paused or waiting one counts.</summary>
    public bool IsRunning => Live is { IsOrphan: false, IsTargetGone: false };

    // Settings.

    /// <summary>None named is out-quad; for a whole sequence linear.</summary>
    public Tween Ease(Ease ease, float overshoot = Eases.Overshoot)
    {
        if (Live is { } m)
            (m.Ease, m.Overshoot) = (ease, overshoot);
        return this;
    }

    public Tween Delay(double seconds)
    {
        if (Live is { } m)
            m.Delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Real instead of game time: goes on while the game stands still.</summary>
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

    /// <summary>Ends silently with this object, besides its target.</summary>
    public Tween Link(EngineObject? owner)
    {
        Live?.SetOwner(owner);
        return this;
    }

    /// <summary>What "the tweens of" finds it by; else it is what the tween was made for.</summary>
    public Tween Target(object? target)
    {
        if (Live is { } m)
            m.Target = target;
        return this;
    }

    /// <param name="times">A negative number = endless.</param>
    public Tween Loops(int times, LoopMode mode = LoopMode.Restart)
    {
        if (Live is { } m)
            (m.Loops, m.LoopMode) = (times, mode);
        return this;
    }

    /// <summary>The end value counts from the start value.</summary>
    public Tween Relative()
    {
        if (Live is ValueMotion m)
            m.IsRelative = true;
        return this;
    }

    /// <summary>What was given as seconds is a speed in units a second.</summary>
    public Tween BySpeed()
    {
        if (Live is ValueMotion m)
            m.IsSpeed = true;
        return this;
    }

    /// <summary>The start value; it shows at once, also during a delay. Without it the value is read when the tween starts.</summary>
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

    // Callbacks.

    /// <summary>When the delay is over.</summary>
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

    /// <summary>At the end of the last loop; not when it is stopped before.</summary>
    public Tween OnEnd(Action action)
    {
        if (Live is { } m)
            m.Ended += action;
        return this;
    }

    /// <summary>When it is over in whatever way, except by the death of its target or owner.</summary>
    public Tween OnStop(Action action)
    {
        if (Live is { } m)
            m.Stopped += action;
        return this;
    }

    // Control.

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

    /// <summary>Ends it, leaving the present value.</summary>
    public void Stop() => Live?.Cancel();

    /// <summary>Ends it at its end value.</summary>
    public void Finish(bool callbacks = true) => Live?.Finish(callbacks);

    // Sequences.

    /// <summary>Puts a tween (or another sequence) after everything so far.</summary>
    public Tween Append(Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Append(added);
        return this;
    }

    /// <summary>Puts a tween beside the one that was added last.</summary>
    public Tween Join(Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Join(added);
        return this;
    }

    /// <summary>Puts a tween at a time of the sequence.</summary>
    public Tween Insert(double at, Tween next)
    {
        if (Live is SequenceMotion m && next.Live is { } added)
            m.Insert(at, added);
        return this;
    }

    /// <summary>Puts a pause after everything so far.</summary>
    public Tween Wait(double seconds)
    {
        (Live as SequenceMotion)?.Wait(seconds);
        return this;
    }

    /// <summary>Puts a callback after everything so far.</summary>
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
