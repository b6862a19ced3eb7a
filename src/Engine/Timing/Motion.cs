using System.Numerics;

namespace Engine;

/// <summary>A value of any type that can be tweened. Uses double precision, so that large whole numbers stay exact.</summary>
internal readonly record struct Amount(double X, double Y = 0, double Z = 0, double W = 0)
{
    public static implicit operator Amount(float value) => new(value);

    public static implicit operator Amount(Vector2 v) => new(v.X, v.Y);

    public static implicit operator Amount(Vector3 v) => new(v.X, v.Y, v.Z);

    public static implicit operator Amount(Quaternion q) => new(q.X, q.Y, q.Z, q.W);

    public static implicit operator Amount(Color c) => new(c.R, c.G, c.B, c.A);

    public float Float => (float)X;

    public Vector2 Vector2 => new((float)X, (float)Y);

    public Vector3 Vector3 => new((float)X, (float)Y, (float)Z);

    public Quaternion Quaternion => new((float)X, (float)Y, (float)Z, (float)W);

    public Color Color => new((float)X, (float)Y, (float)Z, (float)W);

    public double Length => Math.Sqrt(X * X + Y * Y + Z * Z + W * W);

    public static Amount operator +(Amount a, Amount b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W);

    public static Amount operator -(Amount a, Amount b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W);

    public static Amount operator *(Amount a, double factor) => new(a.X * factor, a.Y * factor, a.Z * factor, a.W * factor);
}

/// <summary>Base class of tweens and sequences, with their delay, loops, easing and callbacks.</summary>
internal abstract class Motion : TimelineItem
{
    protected const double Tolerance = 0.000001;
    private double clock;
    private double elapsed;
    private bool ended;

    /// <summary>The object to pass to <see cref="Tweens.Stop"/> to stop the tween, usually the one that it changes.</summary>
    public object? Target;
    public double Delay;
    public double Length;
    public int Loops = 1;
    public LoopMode LoopMode;
    public Ease Ease;
    public float Overshoot = Eases.Overshoot;
    public Action? Started;
    public Action<TweenStep>? Stepped;
    public Action? Ended;
    public Action? Stopped;

    public bool HasStarted { get; private set; }

    public virtual bool IsTargetGone => Target is EngineObject { IsDestroyed: true };

    /// <summary>Duration in seconds, including the delay and all loops. An endless motion counts as one loop.</summary>
    public double WholeLength => Delay + Length * Math.Max(1, Loops);

    private double Clock => RealTime ? Time.RealNow : Time.Now;

    public void Begin()
    {
        SwitchClock(UsesRealTime(Target ?? Owner));
        Timeline.Add(this);
    }

    public void SwitchClock(bool realTime)
    {
        RealTime = realTime;
        clock = Clock;
    }

    public void Resume()
    {
        IsPaused = false;
        clock = Clock;
    }

    public override void Advance()
    {
        double now = Clock, step = now - clock;
        clock = now;
        if (IsTargetGone)
        {
            IsOver = true;
            return;
        }
        if (MoveTo(elapsed + step))
            Cancel();
    }

    /// <summary>Shows the state at a time, in seconds from the start of the delay. Returns whether the motion has reached its end.</summary>
    public bool MoveTo(double time)
    {
        double before = elapsed;
        elapsed = time;
        if (time + Tolerance < Delay)
        {
            if (HasStarted && before > Delay)
                Show(0, 0);
            return false;
        }
        if (!HasStarted)
        {
            HasStarted = true;
            Prepare();
            SafeCallback.Call(Started, Target);
            if (IsOver)
                return false;
        }
        double activeTime = Math.Max(0, time - Delay), total = Loops < 0 ? double.PositiveInfinity : Length * Math.Max(1, Loops);
        bool atEnd = activeTime + Tolerance >= total || Length <= 0;
        int loop = atEnd ? Math.Max(1, Loops) - 1 : (int)((activeTime + Tolerance) / Length);
        double progress = atEnd ? 1 : Math.Clamp(activeTime / Length - loop, 0, 1);
        Show(LoopMode == LoopMode.BackAndForth && loop % 2 == 1 ? 1 - progress : progress, loop);
        if (IsOver)
            return false;
        if (Stepped is not null)
            SafeCallback.Call(Stepped, new TweenStep((float)progress, (float)(atEnd ? WholeLength - Delay : activeTime), (float)(WholeLength - Delay)), Target);
        if (!atEnd)
            ended = false;
        else if (!ended)
        {
            ended = true;
            SafeCallback.Call(Ended, Target);
        }
        return atEnd && !IsOver;
    }

    /// <summary>Returns whether the state at a time is already shown. The time is clamped to the duration.</summary>
    public bool IsAt(double time) => HasStarted && Math.Clamp(time, 0, WholeLength) == elapsed && (ended || elapsed < WholeLength);

    /// <summary>Calculates the duration if only a speed was given. Sequences need it in advance.</summary>
    public virtual void FindLength() { }

    /// <summary>Goes back to the start for the next loop of the surrounding sequence.</summary>
    public void Rewind()
    {
        if (HasStarted && !IsTargetGone)
            Show(0, 0);
        elapsed = 0;
        ended = false;
    }

    public override void Cancel()
    {
        if (IsOver)
            return;
        IsOver = true;
        SafeCallback.Call(Stopped, Target);
    }

    public override void Finish() => Finish(callbacks: true);

    /// <summary>Jumps to the end state and ends the motion.</summary>
    public void Finish(bool callbacks)
    {
        if (IsOver)
            return;
        if (!callbacks)
        {
            Started = null;
            Stepped = null;
            Ended = null;
            Stopped = null;
        }
        if (Loops < 0)
            Loops = 1;
        if (!IsTargetGone)
            MoveTo(WholeLength);
        Cancel();
    }

    protected double Eased(double progress) => Eases.At(Ease, progress, Overshoot);

    /// <summary>Reads the start value and, if only a speed was given, calculates the duration.</summary>
    protected abstract void Prepare();

    protected abstract void Show(double progress, int loop);

    public override void Release()
    {
        base.Release();
        Target = null;
        Delay = 0;
        Length = 0;
        Loops = 1;
        LoopMode = LoopMode.Restart;
        Ease = Ease.Default;
        Overshoot = Eases.Overshoot;
        Started = null;
        Stepped = null;
        Ended = null;
        Stopped = null;
        clock = 0;
        elapsed = 0;
        ended = false;
        HasStarted = false;
    }
}

/// <summary>Tweens a single value.</summary>
internal sealed class ValueMotion : Motion
{
    private static readonly Stack<ValueMotion> pool = new();
    private Amount from;
    private Amount to;
    private Amount start;
    private Amount end;

    /// <summary>The object passed to <see cref="Read"/> and <see cref="Write"/>, often the target itself.</summary>
    public object Source = null!;
    public Func<object, Amount> Read = null!;
    public Action<object, Amount> Write = null!;
    public bool IsRotation;
    public bool TakesShortestRotation;
    public bool IsRelative;
    public bool IsSpeed;
    public bool HasFrom;

    public static ValueMotion Take() => pool.TryPop(out var free) ? free : new();

    public static void Fill(int count)
    {
        while (pool.Count < count)
            pool.Push(new());
    }

    public void SetTo(Amount value) => to = value;

    /// <summary>Sets the start value and applies it immediately, even if there is a delay.</summary>
    public void SetFrom(Amount value)
    {
        from = value;
        HasFrom = true;
        Put(value);
    }

    /// <summary>Sets all components of the start value to the same number, for example to start from a scale of 0.5 on every axis.</summary>
    public void SetFromNumber(float value)
    {
        SetFrom(new Amount(value, value, value, value));
        // Read the value back, because types with fewer components ignore the rest.
        var current = Get();
        from = new(value, current.Y, current.Z, current.W);
    }

    protected override void Prepare()
    {
        start = HasFrom ? from : Get();
        end = IsRelative ? IsRotation ? start.Quaternion * to.Quaternion : start + to : to;
        if (TakesShortestRotation)
            end = new(Near(start.X, end.X), Near(start.Y, end.Y), Near(start.Z, end.Z));
        if (IsSpeed)
        {
            IsSpeed = false;
            double distance = IsRotation ? Rotations.Angle(start.Quaternion, end.Quaternion) : (end - start).Length;
            Length = Length > 0 ? distance / Length : 0;
        }

        static double Near(double angle, double goal) => angle + Math.IEEERemainder(goal - angle, 360);
    }

    public override void FindLength()
    {
        if (IsSpeed)
            Prepare();
    }

    protected override void Show(double progress, int loop)
    {
        double eased = Eased(progress);
        if (IsRotation)
        {
            Put(eased == 1 ? end : Quaternion.Slerp(start.Quaternion, end.Quaternion, (float)eased));
            return;
        }
        var change = end - start;
        if (LoopMode == LoopMode.AddOn && loop > 0)
            eased += loop;
        Put(eased == 1 ? end : start + change * eased);
    }

    private Amount Get()
    {
        try
        {
            return Read(Source);
        }
        catch (Exception e)
        {
            Fail(e);
            return default;
        }
    }

    private void Put(Amount value)
    {
        try
        {
            Write(Source, value);
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    private void Fail(Exception e)
    {
        Log.Exception(e, Target);
        IsOver = true;
    }

    public override void Release()
    {
        base.Release();
        Source = null!;
        Read = null!;
        Write = null!;
        IsRotation = false;
        TakesShortestRotation = false;
        IsRelative = false;
        IsSpeed = false;
        HasFrom = false;
        pool.Push(this);
    }
}

/// <summary>Plays other motions and callbacks, each at its own time.</summary>
internal sealed class SequenceMotion : Motion
{
    private static readonly Stack<SequenceMotion> pool = new();
    private readonly List<Entry> entries = [];
    private double lastStart;
    private double shownTime = -1;
    private int shownLoop;

    private readonly record struct Entry(double At, Motion? Motion, Action? Call);

    public SequenceMotion() => Ease = Ease.Linear;

    public static SequenceMotion Take() => pool.TryPop(out var free) ? free : new();

    public static void Fill(int count)
    {
        while (pool.Count < count)
            pool.Push(new());
    }

    public void Append(Motion motion) => Insert(Length, motion);

    /// <summary>Adds a motion that starts at the same time as the one added before it.</summary>
    public void Join(Motion motion) => Insert(lastStart, motion);

    public void Insert(double at, Motion motion)
    {
        Timeline.Remove(motion);
        motion.FindLength();
        if (motion.RealTime)
            SwitchClock(realTime: true);
        // Play an endless motion only once. Otherwise nothing could follow it.
        motion.Loops = Math.Max(1, motion.Loops);
        Add(new(at, motion, Call: null));
        lastStart = at;
        Length = Math.Max(Length, at + motion.WholeLength);
    }

    public void Insert(double at, Action call)
    {
        Add(new(at, Motion: null, call));
        Length = Math.Max(Length, at);
    }

    public void Wait(double seconds)
    {
        lastStart = Length;
        Length += seconds;
    }

    /// <summary>Whether all objects that the sequence changes have been destroyed.</summary>
    public override bool IsTargetGone
    {
        get
        {
            if (base.IsTargetGone)
                return true;
            bool any = false;
            foreach (var entry in entries)
                if (entry.Motion is { } motion)
                {
                    if (!motion.IsTargetGone)
                        return false;
                    any = true;
                }
            return any;
        }
    }

    protected override void Prepare() { }

    protected override void Show(double progress, int loop)
    {
        if (loop != shownLoop && LoopMode == LoopMode.BackAndForth)
            Play(shownLoop % 2 == 0 ? Length : 0);
        else if (loop != shownLoop)
        {
            // Play the rest of the previous loop first.
            Play(Length);
            for (int i = entries.Count - 1; i >= 0 && !IsOver; i--)
                entries[i].Motion?.Rewind();
            shownTime = -1;
        }
        shownLoop = loop;
        if (!IsOver)
            Play(Math.Clamp(Eased(progress), 0, 1) * Length);
    }

    private void Play(double time)
    {
        bool forward = time >= shownTime;
        // Stop at each callback, so that everything happens in the right order even in a long frame.
        for (int n = 0; n < entries.Count && !IsOver; n++)
        {
            int i = forward ? n : entries.Count - 1 - n;
            if (entries[i].Call is not { } call)
                continue;
            double at = entries[i].At;
            if (forward ? at <= shownTime + Tolerance || at > time + Tolerance : at > shownTime || at <= time)
                continue;
            MoveAll(at, forward ? 0 : i, forward ? i : entries.Count, forward);
            shownTime = at;
            SafeCallback.Call(call, Target);
        }
        if (!IsOver)
            MoveAll(time, 0, entries.Count, forward);
        shownTime = time;
    }

    private void MoveAll(double time, int first, int end, bool forward)
    {
        for (int n = 0; n < end - first && !IsOver; n++)
        {
            var (at, motion, _) = entries[forward ? first + n : end - 1 - n];
            if (motion is null || motion.IsOver || motion.IsOrphan || motion.IsTargetGone || time < at - Tolerance && shownTime < at)
                continue;
            // Skip motions that already show this state. A later motion may be changing the same value.
            if (!motion.IsAt(time - at))
                motion.MoveTo(Math.Clamp(time - at, 0, motion.WholeLength));
        }
    }

    private void Add(Entry entry)
    {
        int index = entries.Count;
        while (index > 0 && entries[index - 1].At > entry.At)
            index--;
        entries.Insert(index, entry);
    }

    public override void Release()
    {
        foreach (var entry in entries)
            entry.Motion?.Release();
        base.Release();
        Ease = Ease.Linear;
        entries.Clear();
        lastStart = 0;
        shownTime = -1;
        shownLoop = 0;
        pool.Push(this);
    }
}
