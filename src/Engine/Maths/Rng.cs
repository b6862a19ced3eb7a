using System.Numerics;

namespace Engine;

/// <summary>The one random source for everything that players need not share.</summary>
public static class Rng
{
    private const int Steps = 0xFFFFFF;
    private static Random source = new();

    /// <summary>For what is only seen: it must not draw from the game's numbers.</summary>
    public static Random Looks { get; } = new(7);

    /// <summary>Makes the sequence repeatable.</summary>
    public static void Seed(int seed) => source = new(seed);

    /// <summary>From 0 to 1, both possible.</summary>
    public static float Value => source.Next(Steps + 1) / (float)Steps;

    /// <summary>Between two bounds, both possible.</summary>
    public static float Between(float min, float max) => min + (max - min) * Value;

    /// <summary>A whole number from min up to, but without, max. Equal bounds give min.</summary>
    public static int Index(int min, int max) => min == max ? min : source.Next(Math.Min(min, max), Math.Max(min, max));

    /// <summary>A whole number below a count.</summary>
    public static int Index(int count) => Index(0, count);

    /// <summary>A whole number between two bounds, both possible.</summary>
    public static int Whole(int min, int max) => (int)source.NextInt64(min, (long)max + 1);

    /// <summary>One of the items.</summary>
    public static T Pick<T>(IReadOnlyList<T> items) => items[Index(items.Count)];

    public static Vector2 InDisc() => OnCircle() * MathF.Sqrt(Value);

    public static Vector2 OnCircle()
    {
        var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
        return new(cos, sin);
    }

    public static Vector3 InSphere() => OnSphere() * MathF.Cbrt(Value);

    public static Vector3 OnSphere()
    {
        float height = Between(-1, 1);
        var around = OnCircle() * MathF.Sqrt(1 - height * height);
        return new(around.X, height, around.Y);
    }

    public static Quaternion Rotation() => Quaternion.CreateFromAxisAngle(OnSphere(), Value * MathF.Tau);

    /// <summary>Puts the items in a random order, every order equally likely.</summary>
    public static void Shuffle<T>(IList<T> items)
    {
        for (int i = 0; i < items.Count - 1; i++)
        {
            int j = Index(i, items.Count);
            (items[i], items[j]) = (items[j], items[i]);
        }
    }
}
