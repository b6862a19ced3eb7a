namespace Game;

/// <summary>Makes a mark on the ground appear, grow, change its color and fade.</summary>
public sealed class FadingShape : TimedEffect
{
    private const float AppearSeconds = 0.08f;

    /// <summary>How long a bursting mark grows at most, in seconds. Ignored if <see cref="grows"/> is set.</summary>
    private const float BurstSeconds = 0.25f;

    /// <summary>Seconds until the mark starts to fade.</summary>
    public float stays = 0.2f;

    /// <summary>How long the mark takes to fade, in seconds.</summary>
    public float seconds = 0.4f;

    /// <summary>Initial size as a fraction (0 to 1) of the full size.</summary>
    public float begins = 1;

    /// <summary>
    /// Seconds until the mark reaches its full size. If this is 0, the mark grows until it starts to fade or, if it bursts, for at most a quarter of a second.
    /// </summary>
    public float grows;

    /// <summary>Whether the mark grows quickly at first and then more slowly.</summary>
    public bool bursts;

    /// <summary>Whether the mark is fully visible in the first frame. Otherwise it fades in.</summary>
    public bool atOnce;

    /// <summary>The color that the mark changes to, or null if it keeps its own.</summary>
    public Color? coolsTo;

    /// <summary>How long the color change takes, in seconds.</summary>
    public float cools = 0.2f;

    private GroundShape shape = null!;
    private Color color;
    private float radius;

    protected override void Created()
    {
        shape = Get<GroundShape>()!;
        color = shape.Color;
        radius = shape.Radius;
    }

    protected override void Show()
    {
        float growthSeconds = grows > 0 ? grows : bursts ? MathF.Min(stays, BurstSeconds) : stays;
        float growthProgress = growthSeconds > 0 ? Math.Clamp(Age / growthSeconds, 0, 1) : 1;
        shape.Radius = radius * float.Lerp(begins, 1, bursts ? Ease.OutCubic.At(growthProgress) : growthProgress);
        var now = coolsTo is { } cool ? Color.Lerp(color, cool, Math.Clamp(Age / cools, 0, 1)) : color;
        float opacity = Age < 0 ? 0 : atOnce ? 1 : Age / AppearSeconds;
        shape.Color = now.WithAlpha(now.A * Math.Clamp(MathF.Min(opacity, 1 - (Age - stays) / seconds), 0, 1));
    }
}
