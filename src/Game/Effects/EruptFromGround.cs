using System.Numerics;

namespace Game;

/// <summary>Breaks out of the ground, a little too far at first, stands, and sinks back.</summary>
public sealed class EruptFromGround : TimedEffect
{
    /// <summary>Too much of its height at the end of the eruption.</summary>
    private const float TooMuch = 0.22f;

    /// <summary>Seconds in which it settles.</summary>
    private const float Settling = 0.1f;

    /// <summary>Seconds in which it breaks out of the ground.</summary>
    public float seconds = 0.08f;

    /// <summary>Seconds that it stands.</summary>
    public float stays = 0.8f;

    /// <summary>Seconds in which it sinks back.</summary>
    public float sinks = 0.3f;

    /// <summary>Grows and shrinks on all sides instead of in height: things in the air.</summary>
    public bool isWhole;

    private Vector3 scale;

    protected override void Created() => scale = Transform.LocalScale;

    protected override void Show()
    {
        float end = seconds + stays, height = Age switch
        {
            <= 0 => 0,
            _ when Age < seconds => Age / seconds * (1 + TooMuch),
            _ when Age < end => 1 + TooMuch * MathF.Max(0, 1 - (Age - seconds) / Settling),
            _ => MathF.Max(0, 1 - (Age - end) / sinks),
        };
        float width = isWhole ? height : height <= 0 ? 0 : float.Lerp(0.6f, 1, MathF.Min(1, height));
        Transform.LocalScale = scale * new Vector3(width, height, width);
    }
}
