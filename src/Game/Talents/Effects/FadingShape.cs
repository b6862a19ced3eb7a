namespace Game;

/// <summary>Lets a mark on the ground appear, and fade when its time is over.</summary>
public sealed class FadingShape : Component
{
    private const float Appearing = 0.08f;

    /// <summary>Seconds until it fades.</summary>
    public float stays = 0.2f;

    /// <summary>Of the fading.</summary>
    public float seconds = 0.4f;

    /// <summary>It begins at this share of its size and is full when it starts to fade.</summary>
    public float begins = 1;

    private GroundShape shape = null!;
    private float alpha, radius, age;

    protected override void Created()
    {
        shape = Get<GroundShape>()!;
        alpha = shape.Alpha;
        radius = shape.Radius;
        shape.Alpha = 0;
    }

    protected override void Frame()
    {
        age += Time.Step;
        shape.Radius = radius * float.Lerp(begins, 1, MathF.Min(1, age / stays));
        shape.Alpha = alpha * Math.Clamp(MathF.Min(age / Appearing, 1 - (age - stays) / seconds), 0, 1);
    }
}
