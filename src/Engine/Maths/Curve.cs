using System.Globalization;

namespace Engine;

/// <summary>
/// A curve over the range from 0 to 1, for example over the lifetime of a particle.
/// Written as points ("0:1 0.5:3 1:0") or as evenly spaced values ("1 3 0").
/// </summary>
public sealed class Curve
{
    public static readonly Curve One = new((0, 1));
    private readonly (float At, float Value)[] points;

    public Curve(params (float At, float Value)[] points) => this.points = [.. points.OrderBy(p => p.At)];

    /// <summary>Whether values between the points are interpolated linearly instead of smoothly.</summary>
    public bool IsStraight { get; init; }

    public IReadOnlyList<(float At, float Value)> Points => points;

    public float this[float at]
    {
        get
        {
            if (points.Length == 0)
                return 0;
            if (at <= points[0].At)
                return points[0].Value;
            for (int i = 1; i < points.Length; i++)
                if (at < points[i].At)
                {
                    var (a, b) = (points[i - 1], points[i]);
                    float progress = (at - a.At) / (b.At - a.At);
                    return float.Lerp(a.Value, b.Value, IsStraight ? progress : progress * progress * (3 - 2 * progress));
                }
            return points[^1].Value;
        }
    }

    public static Curve Parse(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new([.. parts.Select(Point)]);

        (float, float) Point(string part, int i)
        {
            int colon = part.IndexOf(':');
            return colon < 0
                ? (parts.Length == 1 ? 0 : i / (parts.Length - 1f), float.Parse(part, CultureInfo.InvariantCulture))
                : (float.Parse(part[..colon], CultureInfo.InvariantCulture), float.Parse(part[(colon + 1)..], CultureInfo.InvariantCulture));
        }
    }
}

/// <summary>
/// A color gradient over the range from 0 to 1. Written as evenly spaced colors ("#ffffff #ffaa0000") or as points ("0:#ffffff 0.2:#ffaa00").
/// </summary>
public sealed class Gradient
{
    private readonly (float At, Color Color)[] points;

    public Gradient(params (float At, Color Color)[] points) => this.points = [.. points.OrderBy(p => p.At)];

    public Color this[float at]
    {
        get
        {
            if (points.Length == 0)
                return Color.White;
            for (int i = 1; i < points.Length; i++)
                if (at < points[i].At)
                    return at <= points[i - 1].At
                        ? points[i - 1].Color
                        : Color.Lerp(points[i - 1].Color, points[i].Color, (at - points[i - 1].At) / (points[i].At - points[i - 1].At));
            return points[^1].Color;
        }
    }

    public static Gradient Parse(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new([.. parts.Select((part, i) => part.IndexOf(':') is > 0 and var colon
            ? (float.Parse(part[..colon], CultureInfo.InvariantCulture), Color.Parse(part[(colon + 1)..]))
            : (parts.Length == 1 ? 0 : i / (parts.Length - 1f), Color.Parse(part)))]);
    }
}

public enum SpreadMode : byte
{
    /// <summary>A number, or a random number between two others.</summary>
    Numbers,

    /// <summary>A value that follows a curve.</summary>
    Curve,

    /// <summary>A random value between two curves.</summary>
    TwoCurves,
}

/// <summary>
/// A number ("3") or a random number between two others ("2..5").
/// It can also follow a <see cref="Curve"/> ("0:0 1:5") or be random between two curves ("0:0 1:5 | 0:1 1:8").
/// </summary>
public readonly record struct Spread(float Min, float Max)
{
    public Spread(Curve curve, float factor = 1) : this(0, 0)
    {
        Mode = SpreadMode.Curve;
        High = curve;
        Factor = factor;
    }

    public Spread(Curve low, Curve high, float factor = 1) : this(0, 0)
    {
        Mode = SpreadMode.TwoCurves;
        Low = low;
        High = high;
        Factor = factor;
    }

    public SpreadMode Mode { get; }

    public Curve? Low { get; }

    /// <summary>The upper curve, or the only one. Null if there are no curves.</summary>
    public Curve? High { get; }

    /// <summary>Factor for the values of the curves.</summary>
    public float Factor { get; init; } = 1;

    public bool IsConstant => Mode == SpreadMode.Numbers && Min == Max;

    public static implicit operator Spread(float value) => new(value, value);

    /// <param name="progress">Position on the curves, from 0 to 1.</param>
    /// <param name="chance">Random number from 0 to 1. Selects a value between the two numbers or curves.</param>
    public float At(float progress, float chance) => Mode switch
    {
        SpreadMode.Curve => High![progress] * Factor,
        SpreadMode.TwoCurves => float.Lerp(Low![progress], High![progress], chance) * Factor,
        _ => Min + (Max - Min) * chance,
    };

    public static Spread operator *(Spread a, float factor) =>
        a.Mode == SpreadMode.Numbers ? new(a.Min * factor, a.Max * factor) : a with { Factor = a.Factor * factor };

    public static Spread Parse(string text)
    {
        if (text.Contains(':'))
            return text.Split('|') is [var low, var high] ? new(Curve.Parse(low), Curve.Parse(high)) : new(Curve.Parse(text));
        int dots = text.IndexOf("..", StringComparison.Ordinal);
        return dots < 0
            ? float.Parse(text, CultureInfo.InvariantCulture)
            : new Spread(float.Parse(text[..dots], CultureInfo.InvariantCulture), float.Parse(text[(dots + 2)..], CultureInfo.InvariantCulture));
    }
}
