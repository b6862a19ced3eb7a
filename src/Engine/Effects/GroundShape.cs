using System.Numerics;

namespace Engine;

public enum GroundShapeKind : byte
{
    /// <summary>A filled circle.</summary>
    Disc,

    /// <summary>A circle line, with <see cref="GroundShape.Dashes"/> if wanted.</summary>
    Ring,

    /// <summary>Grows forward from its near edge, at which the object stands.</summary>
    Rectangle,

    /// <summary>A stroke forward from the object: length by <see cref="GroundShape.Size"/>, width by <see cref="GroundShape.Thickness"/>.</summary>
    Line,
}

/// <summary>White paintings that lie on the ground as wide as a mark.</summary>
public enum GroundPicture : byte
{
    None,

    /// <summary>Many uneven teeth: the light of a blow.</summary>
    Star,
    Cracks,

    /// <summary>Burnt ground in three ragged tones.</summary>
    Scorch,
    Frost,
    Splat,

    /// <summary>Circles, rays and a star.</summary>
    Sun,

    /// <summary>Lightning that has run along the ground.</summary>
    Branches,

    /// <summary>Sickles of wind.</summary>
    Swirl,

    /// <summary>The light of a lamp: four faint discs in one another.</summary>
    Pool,
}

/// <summary>A flat mark on the ground: what will be struck, what is aimed at. At scale 1 a circle is 1 unit across.</summary>
public sealed class GroundShape : Component
{
    /// <summary>What an older painting keeps of itself under each younger one, and what it keeps at least.</summary>
    private const float KeptUnderYounger = 0.72f, KeptAtLeast = 0.3f;

    /// <summary>Seconds in which it gives way; what comes within them belongs together.</summary>
    private const float GivingWay = 0.1f;

    /// <summary>The oldest first.</summary>
    internal static readonly List<GroundShape> Active = [];

    /// <summary>Where it may be seen, on whatever slope it lies.</summary>
    internal Bounds Bounds
    {
        get
        {
            const float steepest = 1.2f;
            var scale = Vector3.Abs(Transform.Scale);
            // Rectangles and lines begin at the object.
            float reach = Picture == GroundPicture.None && Kind is GroundShapeKind.Rectangle or GroundShapeKind.Line
                ? Size.X / 2 * scale.X + Size.Y * scale.Z
                : Radius * MathF.Max(scale.X, scale.Z);
            reach += Thickness;
            return new(Transform.Position, 2 * new Vector3(reach, IsUpright ? reach : 1 + reach * steepest, reach));
        }
    }

    /// <summary>The share of its opacity that younger paintings leave: the newest blow has the ground.</summary>
    internal float Left = 1;

    private double born;

    public GroundShapeKind Kind { get; set; }

    /// <summary>Painted within <see cref="Radius"/> instead of the plain shape.</summary>
    public GroundPicture Picture { get; set; }
    public float Radius { get; set; } = 0.5f;
    public float Thickness { get; set; } = 0.05f;

    /// <summary>Width and length of a rectangle.</summary>
    public Vector2 Size { get; set; } = Vector2.One;
    public int Dashes { get; set; }

    /// <summary>Turns the dashes; 1 is one dash further.</summary>
    public float DashOffset { get; set; }
    public Color Color { get; set; } = new(1, 0.25f, 0.2f, 0.45f);

    [NotAuthored]
    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Strength of the brighter line around discs and rectangles, 0 to 1.</summary>
    public float Rim { get; set; }

    /// <summary>How much of the shape is filled, from the middle or the near edge.</summary>
    public float Filled { get; set; } = 1;

    /// <summary>Above the ground, so that it does not flicker.</summary>
    public float Lift { get; set; } = 0.04f;

    /// <summary>
    /// Above 0 it warns: it is seen over all effects, its rim has a dark line outside and a pale one inside, and it comes so many units out of what stands low.
    /// </summary>
    public float Over { get; set; }

    /// <summary>Stands in space as the object is turned, instead of lying flat.</summary>
    public bool IsUpright { get; set; }

    internal static void RunAll()
    {
        float step = Time.Step / GivingWay;
        for (int i = 0; i < Active.Count; i++)
        {
            var shape = Active[i];
            if (shape.Picture is GroundPicture.None or GroundPicture.Pool)
                continue;
            float wanted = 1;
            for (int j = i + 1; j < Active.Count; j++)
                if (Active[j].Covers(shape))
                    wanted *= KeptUnderYounger;
            wanted = MathF.Max(KeptAtLeast, wanted);
            shape.Left = shape.Left < wanted ? MathF.Min(wanted, shape.Left + step) : MathF.Max(wanted, shape.Left - step);
        }
    }

    private bool Covers(GroundShape older)
    {
        if (Picture is GroundPicture.None or GroundPicture.Pool || Alpha < 0.1f || born - older.born < GivingWay)
            return false;
        float reach = Radius * MathF.Abs(Transform.Scale.X) + older.Radius * MathF.Abs(older.Transform.Scale.X);
        return Vector3.DistanceSquared(Transform.Position, older.Transform.Position) < reach * reach * 0.6f;
    }

    protected override void Activated()
    {
        Active.Add(this);
        (born, Left) = (Time.Now, 1);
    }

    protected override void Deactivated() => Active.Remove(this);

    internal static void Reset() => Active.Clear();
}
