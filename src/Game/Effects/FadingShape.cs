namespace Game;

/// <summary>Lets a mark on the ground appear, grow, change its colour and fade. It begins anew whenever it is shown.</summary>
public sealed class FadingShape : Component
{
    private const float Appearing = 0.08f;

    /// <summary>Seconds in which a burst has opened, if nothing else is said.</summary>
    private const float Bursting = 0.25f;

    /// <summary>Seconds until it appears.</summary>
    public float delay;

    /// <summary>Seconds until it fades.</summary>
    public float stays = 0.2f;

    /// <summary>Of the fading.</summary>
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
    private float radius, age;

    protected override void Created()
    {
        shape = Get<GroundShape>()!;
        (color, radius) = (shape.Color, shape.Radius);
    }

    protected override void Activated()
    {
        age = -delay;
        Show();
    }

    protected override void Frame()
    {
        age += Time.Step;
        Show();
    }

    private void Show()
    {
        float growth = grows > 0 ? grows : bursts ? MathF.Min(stays, Bursting) : stays;
        float grown = growth > 0 ? Math.Clamp(age / growth, 0, 1) : 1;
        shape.Radius = radius * float.Lerp(begins, 1, bursts ? Ease.OutCubic.At(grown) : grown);
        var now = coolsTo is { } cool ? Color.Lerp(color, cool, Math.Clamp(age / cools, 0, 1)) : color;
        float appeared = age < 0 ? 0 : atOnce ? 1 : age / Appearing;
        shape.Color = now.WithAlpha(now.A * Math.Clamp(MathF.Min(appeared, 1 - (age - stays) / seconds), 0, 1));
    }
}
