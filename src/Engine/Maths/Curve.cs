using System.Globalization;

namespace Engine;

/// <summary>
/// A value over a course from 0 to 1, written as points: "0:1 0.5:3 1:0", or "1 3 0" for even steps.
/// Between points it runs smoothly unless it is straight.
/// </summary>
public sealed class Curve
{
    public static readonly Curve One = new((0, 1));
    private readonly (float At, float Value)[] points;

    public Curve(params (float At, float Value)[] points) => this.points = [.. points.OrderBy(p => p.At)];

    /// <summary>Straight from point to point.</summary>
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
                    float part = (at - a.At) / (b.At - a.At);
                    return float.Lerp(a.Value, b.Value, IsStraight ? part : part * part * (3 - 2 * part));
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

/// <summary>Colours over a course from 0 to 1, written "#ffffff #ffaa0000" (evenly) or "0:#fff 0.2:#fa0".</summary>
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
    /// <summary>One number, or one drawn between two.</summary>
    Numbers,

    /// <summary>A curve over a course of time.</summary>
    Curve,

    /// <summary>Drawn between two curves.</summary>
    TwoCurves,
}

/// <summary>
/// A number, or one drawn between two, written "3" or "2..5"; also a curve over a course from 0 to 1
/// ("0:0 1:5"), or between two ("0:0 1:5 | 0:1 1:8").
/// </summary>
public readonly record struct Spread(float Min, float Max)
{
    public Spread(Curve curve, float factor = 1) : this(0, 0) => (Mode, High, Factor) = (SpreadMode.Curve, curve, factor);

    public Spread(Curve low, Curve high, float factor = 1) : this(0, 0) => (Mode, Low, High, Factor) = (SpreadMode.TwoCurves, low, high, factor);

    public SpreadMode Mode { get; }

    public Curve? Low { get; }

    /// <summary>The upper curve, or the only one.</summary>
    public Curve? High { get; }

    /// <summary>What curves are multiplied with.</summary>
    public float Factor { get; init; } = 1;

    public bool IsConstant => Mode == SpreadMode.Numbers && Min == Max;

    public static implicit operator Spread(float value) => new(value, value);

    /// <param name="part">How far the course has come, for curves.</param>
    /// <param name="chance">0 to 1, between the two.</param>
    public float At(float part, float chance) => Mode switch
    {
        SpreadMode.Curve => High![part] * Factor,
        SpreadMode.TwoCurves => float.Lerp(Low![part], High![part], chance) * Factor,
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
