using System.Numerics;

namespace Game;

// A blow into a crowd would bury it under numbers: what it does to many gathers in one.
public partial class FloatingTextManager
{
    /// <summary>Hits within so many seconds are one blow; for the hero, whom many strike, it is longer.</summary>
    private const double AtOnce = 0.08, AtOnceForHero = 0.45;

    /// <summary>This many get numbers of their own; the others are added up.</summary>
    private const int MostApart = 3;

    /// <summary>The gathered number is larger.</summary>
    private const float SumSize = 1.25f;

    private readonly Dictionary<(FloatingTextType, bool), Blow> blows = [];

    private sealed class Blow
    {
        public readonly List<FloatingText> Numbers = [];
        public double Began;
        public float Sum;
        public int Hits;
        public Vector3 Places;
    }

    /// <inheritdoc cref="ShowFloatingText"/>
    public void ShowDamage(Vector3 pos, float amount, float duration, float fontSize, bool isCritical, bool isRandomOffset, FloatingTextType type)
    {
        bool isHero = type == FloatingTextType.PlayerGetHit;
        if (!blows.TryGetValue((type, isCritical), out var blow))
            blows[(type, isCritical)] = blow = new();
        // Its numbers may have faded while the game stood still.
        if (Time.Now - blow.Began > (isHero ? AtOnceForHero : AtOnce) || blow.Numbers.Count == 0)
        {
            blow.Numbers.Clear();
            (blow.Began, blow.Sum, blow.Hits, blow.Places) = (Time.Now, 0, 0, default);
        }
        blow.Sum += amount;
        blow.Places += pos;
        if (++blow.Hits <= (isHero ? 1 : MostApart))
        {
            if (Show(pos, ST.FormatNumber(amount, true), duration, fontSize, isCritical, isRandomOffset, type: type) is { } number)
                blow.Numbers.Add(number);
            return;
        }
        if (blow.Numbers is not [var sum, ..])
            return;
        while (blow.Numbers.Count > 1)
            Return(blow.Numbers[^1]);
        var (_, prefix, factor) = Look(type, isCritical);
        sum.label.Text = prefix + ST.FormatNumber(blow.Sum, true);
        if (!isHero)
        {
            sum.Size = fontSize * UnitsPerSize * factor * SumSize;
            sum.StartFrom(blow.Places / blow.Hits);
        }
        GiveUpRoom(sum);
        MakeRoom(sum);
    }
}
