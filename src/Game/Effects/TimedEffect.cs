namespace Game;

/// <summary>Runs from the moment in which it is shown, and begins anew each time.</summary>
public abstract class TimedEffect : Component
{
    /// <summary>Seconds until it begins.</summary>
    public float delay;

    /// <summary>Seconds since it began; below 0 until then.</summary>
    protected float Age { get; private set; }

    /// <summary>At this age nothing changes any more.</summary>
    protected virtual float End => float.PositiveInfinity;

    protected override void Activated()
    {
        Age = -delay;
        Show();
    }

    protected override void Frame()
    {
        if (Age >= End)
            return;
        Age += Time.Step;
        Show();
    }

    /// <summary>Looks as it does at its age.</summary>
    protected abstract void Show();
}
