using System.Numerics;

namespace Game;

/// <summary>Shows its child objects after a delay, once or repeatedly. Each time, they can appear at a different position.</summary>
public sealed class ShowAfterTime : Component
{
    /// <summary>Seconds until the children are shown for the first time.</summary>
    public float delay = 0.2f;

    /// <summary>Seconds between repetitions, or 0 to show the children only once.</summary>
    public float every;

    /// <summary>Seconds until the repetitions stop.</summary>
    public float until = float.PositiveInfinity;

    /// <summary>Radius in units of the circle in which the children appear, each time at a random position. 0 to keep their original position.</summary>
    public float within;

    private Vector3 middle;
    private float age, next;

    protected override void Created() => middle = Transform.LocalPosition;

    protected override void Activated()
    {
        age = 0;
        next = delay;
        ShowChildren(false);
    }

    protected override void Frame()
    {
        age += Time.Step;
        if (age < next || next > until)
            return;
        next = every > 0 ? next + every : float.PositiveInfinity;
        if (within > 0)
        {
            var (sin, cos) = MathF.SinCos(Rng.Looks.NextSingle() * MathF.Tau);
            Transform.LocalPosition = middle + new Vector3(cos, 0, sin) * (within * MathF.Sqrt(Rng.Looks.NextSingle()));
        }
        ShowChildren(false);
        ShowChildren(true);
    }

    private void ShowChildren(bool isShown)
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.Children[i].Object.Active = isShown;
    }
}
