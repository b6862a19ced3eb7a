using System.Numerics;

namespace Game;

/// <summary>Breaks out of the ground, a little too far at first, stands, and sinks back.</summary>
public sealed class Erupts : Component
{
    /// <summary>Too much of its height at the end of the eruption.</summary>
    private const float TooMuch = 0.22f;

    /// <summary>Seconds in which it settles.</summary>
    private const float Settling = 0.1f;

    /// <summary>Seconds until it comes.</summary>
    public float delay;

    /// <summary>Of the eruption.</summary>
    public float seconds = 0.08f;

    /// <summary>Seconds that it stands.</summary>
    public float stays = 0.8f;

    /// <summary>Of the way back.</summary>
    public float sinks = 0.3f;

    /// <summary>Grows and shrinks on all sides instead of in height: things in the air.</summary>
    public bool isWhole;

    private Vector3 scale;
    private float age;

    protected override void Created() => scale = Transform.LocalScale;

    protected override void Activated()
    {
        age = -delay;
        Stand();
    }

    protected override void Frame()
    {
        age += Time.Step;
        Stand();
    }

    private void Stand()
    {
        float end = seconds + stays, height = age switch
        {
            <= 0 => 0,
            _ when age < seconds => age / seconds * (1 + TooMuch),
            _ when age < end => 1 + TooMuch * MathF.Max(0, 1 - (age - seconds) / Settling),
            _ => MathF.Max(0, 1 - (age - end) / sinks),
        };
        float width = isWhole ? height : height <= 0 ? 0 : float.Lerp(0.6f, 1, MathF.Min(1, height));
        Transform.LocalScale = scale * new Vector3(width, height, width);
    }
}
