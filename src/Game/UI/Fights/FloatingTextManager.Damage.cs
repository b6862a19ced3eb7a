using System.Numerics;

namespace Game;

// If an attack hits many enemies, separate damage numbers would hide them. Simultaneous hits therefore share one number.
public partial class FloatingTextManager
{
    /// <summary>Seconds within which hits count as simultaneous. The time is longer for hits that the hero takes, because many enemies attack him.</summary>
    private const double GroupSeconds = 0.08, GroupSecondsForHero = 0.45;

    /// <summary>
    /// Maximum number of simultaneous hits on enemies for which separate numbers are shown. If there are more hits, one number shows their sum.
    /// </summary>
    private const int MaxSeparate = 3;

    /// <summary>Factor for the font size of a number that shows the sum of several hits.</summary>
    private const float SumSize = 1.25f;

    private readonly Dictionary<(FloatingTextType, bool), HitGroup> hitGroups = [];

    private sealed class HitGroup
    {
        public readonly List<FloatingText> Numbers = [];
        public double StartTime;
        public float Sum;
        public int Hits;
        public Vector3 PositionSum;
    }

    /// <inheritdoc cref="ShowFloatingText"/>
    public void ShowDamage(Vector3 pos, float amount, float duration, float fontSize, bool isCritical, bool isRandomOffset, FloatingTextType type)
    {
        bool isHero = type == FloatingTextType.PlayerGetHit;
        if (!hitGroups.TryGetValue((type, isCritical), out var group))
            hitGroups[(type, isCritical)] = group = new();
        // Start a new group if the last one is too old, or if its numbers faded while the game was paused.
        if (Time.Now - group.StartTime > (isHero ? GroupSecondsForHero : GroupSeconds) || group.Numbers.Count == 0)
        {
            group.Numbers.Clear();
            group.StartTime = Time.Now;
            group.Sum = 0;
            group.Hits = 0;
            group.PositionSum = default;
        }
        group.Sum += amount;
        group.PositionSum += pos;
        if (++group.Hits <= (isHero ? 1 : MaxSeparate))
        {
            if (Show(pos, ST.FormatNumber(amount, ignoreDecimalsBelow1k: true), duration, fontSize, isCritical, isRandomOffset, type: type) is { } number)
                group.Numbers.Add(number);
            return;
        }
        if (group.Numbers is not [var sum, ..])
            return;
        while (group.Numbers.Count > 1)
            Return(group.Numbers[^1]);
        var (_, prefix, factor) = Look(type, isCritical);
        sum.label.Text = prefix + ST.FormatNumber(group.Sum, ignoreDecimalsBelow1k: true);
        if (!isHero)
        {
            sum.Size = fontSize * UnitsPerSize * factor * SumSize;
            sum.StartFrom(group.PositionSum / group.Hits);
        }
        StopAvoiding(sum);
        AvoidOthers(sum);
    }
}
