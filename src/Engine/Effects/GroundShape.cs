using System.Numerics;

namespace Engine;

public enum GroundShapeKind : byte
{
    /// <summary>A filled circle.</summary>
    Disc,

    /// <summary>The outline of a circle, dashed if <see cref="GroundShape.Dashes"/> is above 0.</summary>
    Ring,

    /// <summary>A rectangle that starts at the object and extends forward.</summary>
    Rectangle,

    /// <summary>
    /// A line that starts at the object and extends forward. <see cref="GroundShape.Size"/> sets its length and <see cref="GroundShape.Thickness"/> its width.
    /// </summary>
    Line,
}

/// <summary>White images that a <see cref="GroundShape"/> can show instead of its plain shape.</summary>
public enum GroundPicture : byte
{
    None,

    /// <summary>A star with many uneven points, for the flash of a hit.</summary>
    Star,
    Cracks,

    /// <summary>Burnt ground in three tones with ragged edges.</summary>
    Scorch,
    Frost,
    Splat,

    /// <summary>Circles, rays and a star.</summary>
    Sun,

    /// <summary>Branching marks that lightning leaves on the ground.</summary>
    Branches,

    /// <summary>Curved streaks of wind.</summary>
    Swirl,

    /// <summary>Light of a lamp: four faint concentric discs.</summary>
    Pool,
}

/// <summary>A flat shape on the ground, such as a danger zone or the target area of an ability. By default, a circle has a diameter of 1 unit.</summary>
public sealed class GroundShape : Component
{
    /// <summary>Each newer image multiplies the opacity of the older ones below it by `OpacityUnderNewer`, down to `MinOpacity`.</summary>
    private const float OpacityUnderNewer = 0.72f, MinOpacity = 0.3f;

    /// <summary>
    /// How long an image takes to fade below a newer one, in seconds. Images that appear within this time of each other belong together, so neither fades.
    /// </summary>
    private const float FadeSeconds = 0.1f;

    /// <summary>Oldest first.</summary>
    internal static readonly List<GroundShape> Active = [];

    /// <summary>Bounding box, used to skip shapes that are out of view. Includes space for slopes.</summary>
    internal Bounds Bounds
    {
        get
        {
            const float maxSlope = 1.2f;
            var scale = Vector3.Abs(Transform.Scale);
            // Rectangles and lines start at the object instead of being centered on it.
            float radius = Picture == GroundPicture.None && Kind is GroundShapeKind.Rectangle or GroundShapeKind.Line
                ? Size.X / 2 * scale.X + Size.Y * scale.Z
                : Radius * MathF.Max(scale.X, scale.Z);
            radius += Thickness;
            return new(Transform.Position, 2 * new Vector3(radius, IsUpright ? radius : 1 + radius * maxSlope, radius));
        }
    }

    /// <summary>Radius in units of the circle that the shape fills, or 0 for rings, lines and rectangles.</summary>
    internal float CoveredRadius => Picture != GroundPicture.None || Kind == GroundShapeKind.Disc ? Radius * Transform.Scale.X : 0;

    /// <summary>Fraction (0 to 1) of the opacity that remains below newer images. Makes the latest hit stand out.</summary>
    internal float Remaining = 1;

    private double activatedAt;

    public GroundShapeKind Kind { get; set; }

    /// <summary>An image with the given <see cref="Radius"/> that replaces the plain shape.</summary>
    public GroundPicture Picture { get; set; }
    public float Radius { get; set; } = 0.5f;
    public float Thickness { get; set; } = 0.05f;

    /// <summary>Width and length of a rectangle. Lines use only the length.</summary>
    public Vector2 Size { get; set; } = Vector2.One;
    public int Dashes { get; set; }

    /// <summary>Moves the dashes along the circle. 1 is the distance from one dash to the next.</summary>
    public float DashOffset { get; set; }
    public Color Color { get; set; } = new(1, 0.25f, 0.2f, 0.45f);

    [NotAuthored]
    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Strength (0 to 1) of the brighter line around discs and rectangles.</summary>
    public float Rim { get; set; }

    /// <summary>Fraction (0 to 1) of the shape that is filled, starting from the center of a disc or the near edge of a rectangle.</summary>
    public float Filled { get; set; } = 1;

    /// <summary>Height above the ground in units. Prevents flickering.</summary>
    public float Lift { get; set; } = 0.04f;

    /// <summary>
    /// If above 0, the shape is a warning: it is drawn over all effects, and its edge has a dark outer and a pale inner line. The value is how many units the
    /// shape is moved toward the camera, so that low objects on the ground don't hide it.
    /// </summary>
    public float Over { get; set; }

    /// <summary>Whether overlapping shapes look like one area with one edge. Only for discs and rectangles.</summary>
    public bool Merges { get; set; }

    /// <summary>Whether the shape follows the rotation of its object instead of lying flat on the ground.</summary>
    public bool IsUpright { get; set; }

    internal static void RunAll()
    {
        float step = Time.Step / FadeSeconds;
        for (int i = 0; i < Active.Count; i++)
        {
            var shape = Active[i];
            if (shape.Picture is GroundPicture.None or GroundPicture.Pool)
                continue;
            float target = 1;
            for (int j = i + 1; j < Active.Count; j++)
                if (Active[j].Covers(shape))
                    target *= OpacityUnderNewer;
            target = MathF.Max(MinOpacity, target);
            shape.Remaining = shape.Remaining < target ? MathF.Min(target, shape.Remaining + step) : MathF.Max(target, shape.Remaining - step);
        }
    }

    private bool Covers(GroundShape older)
    {
        if (Picture is GroundPicture.None or GroundPicture.Pool || Alpha < 0.1f || activatedAt - older.activatedAt < FadeSeconds)
            return false;
        float radius = Radius * MathF.Abs(Transform.Scale.X) + older.Radius * MathF.Abs(older.Transform.Scale.X);
        return Vector3.DistanceSquared(Transform.Position, older.Transform.Position) < radius * radius * 0.6f;
    }

    protected internal override List<GroundShape> ActiveList => Active;

    protected override void Activated()
    {
        activatedAt = Time.Now;
        Remaining = 1;
    }
}
