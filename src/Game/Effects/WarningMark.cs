namespace Game;

/// <summary>
/// Shows when a danger zone will be hit. A second area grows from its center and reaches its edge at that moment. Just before, the edge turns white.
/// </summary>
public sealed class WarningMark : Component
{
    /// <summary>Color of what is about to hurt the hero: danger zones, the rings around projectiles, and the lines around attackers.</summary>
    public static readonly Color Danger = new(1, 0.2f, 0.09f);

    /// <summary>
    /// Strength (0 to 1) of marks that are only needed in a crowd: the rings around projectiles and the lines around attackers. They are thinner in small
    /// crowds, so that they don't appear suddenly.
    /// </summary>
    public static float CrowdStrength => MathF.Min(1, 4 * CameraRig.Crowding);

    /// <summary>How many seconds before the hit the edge turns white.</summary>
    private const float LastMoment = 0.12f;

    /// <summary>Opacity of the growing area just before the hit.</summary>
    private const float LastAlpha = 0.32f;

    /// <summary>The area that grows.</summary>
    public GroundShape filling = null!;

    /// <summary>Seconds until the hit. Set by the code that creates the danger zone.</summary>
    public float seconds = 1;

    private GroundShape mark = null!;
    private Color rim, field;
    private float age;

    /// <summary>Sets the seconds until the hit, if the object is a danger zone that shows them.</summary>
    public static void SetSeconds(SceneObject? mark, float seconds)
    {
        if (mark?.Get<WarningMark>() is { } warning)
            warning.seconds = seconds;
    }

    protected override void Created()
    {
        mark = Get<GroundShape>()!;
        rim = mark.Color;
        field = filling.Color;
    }

    protected override void Activated()
    {
        age = 0;
        filling.Filled = 0;
        mark.Color = rim;
        filling.Color = field;
    }

    protected override void Frame()
    {
        age += Time.Step;
        filling.Filled = Maths.Clamp01(age / seconds);
        if (age < seconds - LastMoment)
            return;
        mark.Color = Color.White.WithAlpha(mark.Alpha);
        filling.Alpha = LastAlpha;
    }
}
