namespace Game;

/// <summary>Base class for effects that start when their object is shown, and start again each time.</summary>
public abstract class TimedEffect : Component
{
    /// <summary>Seconds until the effect starts.</summary>
    public float delay;

    /// <summary>Seconds since the effect started. Negative before that.</summary>
    protected float Age { get; private set; }

    /// <summary>Age in seconds after which nothing changes anymore.</summary>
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

    /// <summary>Applies the look for the current <see cref="Age"/>.</summary>
    protected abstract void Show();
}
