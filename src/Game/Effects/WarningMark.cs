namespace Game;

/// <summary>Tells when a blow lands: a second field grows from the middle and meets the mark's rim at that moment. Just before, the rim turns white.</summary>
public sealed class WarningMark : Component
{
    private const float LastMoment = 0.12f;

    /// <summary>Opacity of the field in the last moment before the blow.</summary>
    private const float LastAlpha = 0.32f;

    /// <summary>The field that grows.</summary>
    public GroundShape filling = null!;

    /// <summary>Until the blow; whoever makes the mark tells it.</summary>
    public float seconds = 1;

    private GroundShape mark = null!;
    private Color rim, field;
    private float age;

    /// <summary>Tells a mark, if the object is one, when its blow lands.</summary>
    public static void Tell(SceneObject? mark, float seconds)
    {
        if (mark?.Get<WarningMark>() is { } warning)
            warning.seconds = seconds;
    }

    protected override void Created()
    {
        mark = Get<GroundShape>()!;
        (rim, field) = (mark.Color, filling.Color);
    }

    protected override void Activated() => (age, filling.Filled, mark.Color, filling.Color) = (0, 0, rim, field);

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
