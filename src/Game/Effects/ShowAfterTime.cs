using System.Numerics;

namespace Game;

/// <summary>Shows what hangs below it after a while; if wanted again and again, and each time at another place.</summary>
public sealed class ShowAfterTime : Component
{
    /// <summary>Seconds until the first time.</summary>
    public float delay = 0.2f;

    /// <summary>Seconds from one time to the next; 0 shows it once.</summary>
    public float every;

    /// <summary>Seconds after which it is not shown again.</summary>
    public float until = float.PositiveInfinity;

    /// <summary>Each time at a chance place so far around its own.</summary>
    public float within;

    private Vector3 middle;
    private float age, next;

    protected override void Created() => middle = Transform.LocalPosition;

    protected override void Activated()
    {
        (age, next) = (0, delay);
        ShowBelow(false);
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
        ShowBelow(false);
        ShowBelow(true);
    }

    private void ShowBelow(bool isShown)
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.Children[i].Object.Active = isShown;
    }
}
