using System.Numerics;

namespace Engine;

/// <summary>The game's random numbers, for everything that doesn't have to be the same for all players.</summary>
public static class Rng
{
    private const int Steps = 0xFFFFFF;
    private static Random source = new();

    /// <summary>Random numbers for purely visual effects, so that these don't affect the game.</summary>
    public static Random Looks { get; } = new(7);

    /// <summary>Restarts the sequence of random numbers. The same seed always produces the same numbers.</summary>
    public static void Seed(int seed) => source = new(seed);

    /// <summary>A random number from 0 to 1, inclusive.</summary>
    public static float Value => source.Next(Steps + 1) / (float)Steps;

    /// <summary>Returns true with a chance given in percent: never at 0, always at 100.</summary>
    public static bool Percent(float chance) => Value * 100 <= chance && chance > 0;

    /// <summary>Returns a random number from min to max, inclusive.</summary>
    public static float Between(float min, float max) => min + (max - min) * Value;

    /// <summary>Returns a random whole number from min up to, but not including, max. If they are equal, returns min.</summary>
    public static int Index(int min, int max) => min == max ? min : source.Next(Math.Min(min, max), Math.Max(min, max));

    /// <summary>Returns a random whole number from 0 up to, but not including, the count.</summary>
    public static int Index(int count) => Index(0, count);

    /// <summary>Returns a random whole number from min to max, inclusive.</summary>
    public static int Whole(int min, int max) => (int)source.NextInt64(min, (long)max + 1);

    /// <summary>Returns a random item.</summary>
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

    /// <summary>Puts the items in a random order. Every order is equally likely.</summary>
    public static void Shuffle<T>(IList<T> items)
    {
        for (int i = 0; i < items.Count - 1; i++)
        {
            int j = Index(i, items.Count);
            (items[i], items[j]) = (items[j], items[i]);
        }
    }
}
