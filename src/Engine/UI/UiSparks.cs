using System.Numerics;

namespace Engine;

/// <summary>Small lights that rise, fall or fly about inside a rectangle; tinted by the colour. Runs on real time.</summary>
public sealed class UiSparks : Graphic
{
    internal struct Spark
    {
        public Vector2 Position, Speed;
        public float Age, Life, Size;
    }

    internal readonly List<Spark> Sparks = [];
    /// <summary>Own one: what is only seen must not draw from the game's numbers.</summary>
    private static readonly Random random = new();
    private float due, shown;

    /// <summary>New ones a second.</summary>
    public float Rate { get; set; } = 12;

    /// <summary>Shortest and longest life, in seconds.</summary>
    public Vector2 Life { get; set; } = new(1.5f, 3);

    /// <summary>Smallest and largest size, in units.</summary>
    public Vector2 Size { get; set; } = new(8, 26);

    /// <summary>Direction and speed, in units a second.</summary>
    public Vector2 Speed { get; set; } = new(0, 90);

    /// <summary>How much the speed differs from spark to spark.</summary>
    public float Scatter { get; set; } = 40;

    public Sprite Picture { get; set; } = Sprite.Panel("Spark");

    /// <summary>The colour of new text, which soon fades to the usual one.</summary>
    public Color? FreshColor { get; set; }

    public bool Additive { get; set; } = true;

    /// <summary>Emits; switched off, the living ones fade out.</summary>
    public bool Emitting { get; set; } = true;

    /// <summary>Emits so long whenever it is shown; 0 has no end.</summary>
    public float Seconds { get; set; }

    /// <summary>Sends out a number of sparks from the middle at once.</summary>
    public void Burst(int count)
    {
        for (int i = 0; i < count; i++)
            Add(Rect.Area.Center, Around() * (Speed.Length() + Between(0, Scatter)));
    }

    public void Clear() => Sparks.Clear();

    protected override void Activated() => (due, shown) = (0, 0);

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
        shown += step;
        if (!Emitting || Seconds > 0 && shown > Seconds)
            return;
        var area = Rect.Area;
        for (due = MathF.Min(due + Rate * step, 50); due >= 1; due--)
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
