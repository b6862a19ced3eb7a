using System.Numerics;

namespace Game;

/// <summary>Where one can walk in a world from one square to the next. Arrows lead along it, around cliffs and over bridges.</summary>
public sealed class WayMap(Texture sheet, Vector2 corner)
{
    /// <summary>The side of a square.</summary>
    public const float Square = 2;

    /// <summary>In a square's shade: the one to its right, and the one above it, can be walked to.</summary>
    internal const byte ToRight = 0x40, ToAbove = 0x80;

    /// <summary>Nearer goals are seen at once, whatever stands between.</summary>
    private const float InSight = 8;

    /// <summary>As a multiple of the straight way: who could climb, swim or ride is not sent around half the world.</summary>
    private const float LongestDetour = 8;

    private const int Straight = 5, Slanting = 7, MostGoals = 8, Unknown = ushort.MaxValue;

    /// <summary>The ways to whoever runs about are counted anew after so many squares. Until that is done, those to where he was lead on, up to so far.</summary>
    private const int Roaming = 3, Farthest = 10;

    /// <summary>For each goal how far it is from everywhere, in parts of a square.</summary>
    private readonly Dictionary<int, Task<ushort[]>> distances = [];
    private (int From, int Goal, Vector2? Corner) last;

    private int Across => sheet.Width;

    /// <summary>Where to head for a place: the place itself if nothing stands between, or nobody knows a way.</summary>
    public Vector3 Toward(Vector3 hero, Vector3 place)
    {
        if (Vector3.Distance(hero, place) < InSight || IndexOf(hero) is not { } from || IndexOf(place) is not { } goal || IsStraight(from, goal)
            || IsBelow(hero, place))
            return place;
        int known = goal, off = Farthest * Straight, begun = off;
        foreach (var (other, counted) in distances)
            if (Fewest(other, goal) is var apart && apart < off && IsStraight(other, goal))
            {
                begun = Math.Min(begun, apart);
                if (counted.IsCompletedSuccessfully)
                    (known, off) = (other, apart);
            }
        if (begun > Roaming * Straight)
        {
            if (distances.Count >= MostGoals)
                foreach (int other in distances.Keys)
                    if (other != known)
                        distances.Remove(other);
            distances[goal] = Task.Run(() => CountFrom(goal));
        }
        if (!distances.TryGetValue(known, out var counting) || !counting.IsCompletedSuccessfully)
            return place;
        if (last.From != from || last.Goal != known)
            last = (from, known, FindCorner(counting.Result, from, known));
        return last.Corner is { } corner ? new(corner.X, hero.Y, corner.Y) : place;
    }

    /// <summary>Only the ways on top are known: who has come down beside a bridge would be sent back onto it for what lies under it.</summary>
    private static bool IsBelow(Vector3 hero, Vector3 place)
    {
        const float sky = 200, storey = 3, around = 90;
        float above = MathF.Max(hero.Y, place.Y) + storey;
        return Vector3.Distance(hero, place) < around
            && Physics.RayCast(place.WithY(above + sky), -Vector3.UnitY, sky, LayerMask.Of(Layer.Ground), triggers: false);
    }

    /// <summary>The ways to a place have been counted, or it is too near for that.</summary>
    internal bool Knows(Vector3 place) => IndexOf(place) is not { } goal || !distances.TryGetValue(goal, out var counting) || counting.IsCompleted;

    /// <summary>The farthest point of the way that he could walk to in a straight line.</summary>
    private Vector2? FindCorner(ushort[] counted, int from, int goal)
    {
        if (counted[from] == Unknown || counted[from] > LongestDetour * Fewest(from, goal))
            return null;
        int at = from, seen = from;
        for (int missed = 0; at != goal && missed < 6;)
        {
            int next = at;
            foreach (int side in (ReadOnlySpan<int>)[1, -1, Across, -Across, Across + 1, Across - 1, 1 - Across, -Across - 1])
                if (at + side >= 0 && at + side < counted.Length && counted[at + side] < counted[next] && IsStraight(at, at + side))
                    next = at + side;
            if (next == at)
                break;
            at = next;
            if (IsStraight(from, at))
                (seen, missed) = (at, 0);
            else
                missed++;
        }
        return seen == from || counted[seen] == 0 ? null : PlaceOf(seen);
    }

    private ushort[] CountFrom(int goal)
    {
        var counted = new ushort[Across * sheet.Height];
        Array.Fill(counted, (ushort)Unknown);
        var waves = new Queue<int>[Slanting + 1];
        for (int i = 0; i < waves.Length; i++)
            waves[i] = new();
        // What lies on a rock or in a wall is reached from beside it.
        for (int y = -1; y <= 1; y++)
            for (int x = -1; x <= 1; x++)
                if (goal + y * Across + x is var near && near >= 0 && near < counted.Length)
                {
                    counted[near] = 0;
                    waves[0].Enqueue(near);
                }
        for (int distance = 0, idle = 0; idle < waves.Length && distance < Unknown - Slanting; distance++, idle++)
            while (waves[distance % waves.Length].TryDequeue(out int at))
            {
                idle = 0;
                if (counted[at] != distance)
                    continue;
                for (int y = -1; y <= 1; y++)
                    for (int x = -1; x <= 1; x++)
                    {
                        int next = at + y * Across + x, there = distance + (x == 0 || y == 0 ? Straight : Slanting);
                        if (next < 0 || next >= counted.Length || counted[next] <= there || !CanGo(at % Across, at / Across, x, y))
                            continue;
                        counted[next] = (ushort)there;
                        waves[there % waves.Length].Enqueue(next);
                    }
            }
        return counted;
    }

    /// <summary>What the way would be if nothing stood there.</summary>
    private int Fewest(int from, int to)
    {
        int x = Math.Abs(from % Across - to % Across), y = Math.Abs(from / Across - to / Across);
        return Straight * Math.Abs(x - y) + Slanting * Math.Min(x, y);
    }

    /// <summary>Nothing bars the squares between two.</summary>
    private bool IsStraight(int from, int to)
    {
        int x = from % Across, y = from / Across, toX = to % Across, toY = to / Across;
        int stepsX = Math.Abs(toX - x), stepsY = Math.Abs(toY - y), sideX = Math.Sign(toX - x), sideY = Math.Sign(toY - y);
        for (int doneX = 0, doneY = 0; doneX < stepsX || doneY < stepsY;)
        {
            bool isAcross = (2 * doneX + 1) * stepsY < (2 * doneY + 1) * stepsX;
            bool isCorner = (2 * doneX + 1) * stepsY == (2 * doneY + 1) * stepsX;
            if (!CanGo(x, y, isAcross || isCorner ? sideX : 0, isAcross ? 0 : sideY))
                return false;
            if (isAcross || isCorner)
                (x, doneX) = (x + sideX, doneX + 1);
            if (!isAcross)
                (y, doneY) = (y + sideY, doneY + 1);
        }
        return true;
    }

    /// <summary>To any of the eight squares around; a corner must be free on one side.</summary>
    private bool CanGo(int x, int y, int sideX, int sideY) => sideX == 0 || sideY == 0
        ? CanStep(x, y, sideX, sideY)
        : CanStep(x, y, 0, sideY) && CanStep(x, y + sideY, sideX, 0) || CanStep(x, y, sideX, 0) && CanStep(x + sideX, y, 0, sideY);

    private bool CanStep(int x, int y, int sideX, int sideY)
    {
        if (sideX < 0 || sideY < 0)
            (x, y) = (x + sideX, y + sideY);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height && (sheet.Pixels[y * Across + x] & (sideX != 0 ? ToRight : ToAbove)) != 0;
    }

    private int? IndexOf(Vector3 place)
    {
        int x = (int)MathF.Floor((place.X - corner.X) / Square), y = (int)MathF.Floor((place.Z - corner.Y) / Square);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height ? y * Across + x : null;
    }

    private Vector2 PlaceOf(int i) => corner + new Vector2(i % Across + 0.5f, i / Across + 0.5f) * Square;
}
