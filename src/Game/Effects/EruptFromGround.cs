using System.Numerics;

namespace Game;

/// <summary>Makes its object break out of the ground, slightly too high at first, and later sink back.</summary>
public sealed class EruptFromGround : TimedEffect
{
    /// <summary>Additional height at the end of the eruption, as a fraction of the object's height.</summary>
    private const float Overshoot = 0.22f;

    /// <summary>How long the object takes to settle to its normal height after the eruption, in seconds.</summary>
    private const float SettleSeconds = 0.1f;

    /// <summary>How long the object takes to break out of the ground, in seconds.</summary>
    public float seconds = 0.08f;

    /// <summary>How many seconds the object stays above the ground.</summary>
    public float stays = 0.8f;

    /// <summary>How long the object takes to sink back, in seconds.</summary>
    public float sinks = 0.3f;

    /// <summary>Whether the object grows and shrinks evenly in all directions. For objects in the air.</summary>
    public bool isWhole;

    private Vector3 scale;

    protected override void Created() => scale = Transform.LocalScale;

    protected override void Show()
    {
        float end = seconds + stays, height = Age switch
        {
            <= 0 => 0,
            _ when Age < seconds => Age / seconds * (1 + Overshoot),
            _ when Age < end => 1 + Overshoot * MathF.Max(0, 1 - (Age - seconds) / SettleSeconds),
            _ => MathF.Max(0, 1 - (Age - end) / sinks),
        };
        float width = isWhole ? height : height <= 0 ? 0 : float.Lerp(0.6f, 1, MathF.Min(1, height));
        Transform.LocalScale = scale * new Vector3(width, height, width);
    }
}
