namespace Game;

/// <summary>Lets a mark on the ground appear, grow, change its colour and fade.</summary>
public sealed class FadingShape : TimedEffect
{
    private const float Appearing = 0.08f;

    /// <summary>Seconds in which a burst has opened, if nothing else is said.</summary>
    private const float Bursting = 0.25f;

    /// <summary>Seconds until it fades.</summary>
    public float stays = 0.2f;

    /// <summary>Seconds in which it fades.</summary>
    public float seconds = 0.4f;

    /// <summary>It begins at this share of its size.</summary>
    public float begins = 1;

    /// <summary>Seconds until it has its full size: 0 means when it starts to fade.</summary>
    public float grows;

    /// <summary>Opens fast and then slower, within a quarter of a second.</summary>
    public bool bursts;

    /// <summary>There in the first picture, not only after a moment.</summary>
    public bool atOnce;

    /// <summary>Its colour turns to this one.</summary>
    public Color? coolsTo;

    /// <summary>Seconds of that turn.</summary>
    public float cools = 0.2f;

    private GroundShape shape = null!;
    private Color color;
    private float radius;

    protected override void Created()
    {
        shape = Get<GroundShape>()!;
        (color, radius) = (shape.Color, shape.Radius);
    }

    protected override void Show()
    {
        float growth = grows > 0 ? grows : bursts ? MathF.Min(stays, Bursting) : stays;
        float grown = growth > 0 ? Math.Clamp(Age / growth, 0, 1) : 1;
        shape.Radius = radius * float.Lerp(begins, 1, bursts ? Ease.OutCubic.At(grown) : grown);
        var now = coolsTo is { } cool ? Color.Lerp(color, cool, Math.Clamp(Age / cools, 0, 1)) : color;
        float appeared = Age < 0 ? 0 : atOnce ? 1 : Age / Appearing;
        shape.Color = now.WithAlpha(now.A * Math.Clamp(MathF.Min(appeared, 1 - (Age - stays) / seconds), 0, 1));
    }
}
