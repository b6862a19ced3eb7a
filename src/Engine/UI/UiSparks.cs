using System.Numerics;

namespace Engine;

/// <summary>Small lights that rise, fall or float inside a rectangle, tinted with its color. Uses real time.</summary>
public sealed class UiSparks : Graphic
{
    internal struct Spark
    {
        public Vector2 Position, Speed;
        public float Age, Life, Size;
    }

    internal readonly List<Spark> Sparks = [];

    /// <summary>Separate random numbers, so that purely visual effects don't affect the game.</summary>
    private static readonly Random random = new();
    private float pendingSparks, secondsActive;

    /// <summary>Number of new sparks per second.</summary>
    public float Rate { get; set; } = 12;

    /// <summary>Minimum and maximum lifetime of a spark in seconds.</summary>
    public Vector2 Life { get; set; } = new(1.5f, 3);

    /// <summary>Minimum and maximum size of a spark in units.</summary>
    public Vector2 Size { get; set; } = new(8, 26);

    /// <summary>Velocity in units per second.</summary>
    public Vector2 Speed { get; set; } = new(0, 90);

    /// <summary>Maximum random deviation from the velocity, in units per second.</summary>
    public float Scatter { get; set; } = 40;

    public Sprite Picture { get; set; } = Sprite.Panel("Spark");

    /// <summary>Initial color of the sparks, which soon fades to their normal color, or null to start with that.</summary>
    public Color? FreshColor { get; set; }

    public bool Additive { get; set; } = true;

    /// <summary>Whether new sparks appear. If not, the existing ones still fade out normally.</summary>
    public bool Emitting { get; set; } = true;

    /// <summary>How many seconds new sparks appear after the object has become active, or 0 for no limit.</summary>
    public float Seconds { get; set; }

    /// <summary>Immediately emits a number of sparks from the center.</summary>
    public void Burst(int count)
    {
        for (int i = 0; i < count; i++)
            Add(Rect.Area.Center, Around() * (Speed.Length() + Between(0, Scatter)));
    }

    public void Clear() => Sparks.Clear();

    protected override void Activated()
    {
        pendingSparks = 0;
        secondsActive = 0;
    }

    protected override void Deactivated() => Clear();

    protected override void LateFrame()
    {
        float step = Time.RealStep;
        for (int i = Sparks.Count - 1; i >= 0; i--)
        {
            var spark = Sparks[i];
            spark.Age += step;
            spark.Position += spark.Speed * step;
            if (spark.Age < spark.Life)
            {
                Sparks[i] = spark;
                continue;
            }
            Sparks[i] = Sparks[^1];
            Sparks.RemoveAt(Sparks.Count - 1);
        }
        secondsActive += step;
        if (!Emitting || Seconds > 0 && secondsActive > Seconds)
            return;
        var area = Rect.Area;
        for (pendingSparks = MathF.Min(pendingSparks + Rate * step, 50); pendingSparks >= 1; pendingSparks--)
            Add(area.Min + new Vector2(Between(0, area.Width), Between(0, area.Height)), Speed + Around() * Between(0, 1) * Scatter);
    }

    private void Add(Vector2 position, Vector2 speed) => Sparks.Add(new()
    {
        Position = position,
        Speed = speed,
        Life = Between(Life.X, Life.Y),
        Size = Between(Size.X, Size.Y),
    });

    private static float Between(float min, float max) => min + (max - min) * random.NextSingle();

    private static Vector2 Around()
    {
        var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        return new(cos, sin);
    }
}
