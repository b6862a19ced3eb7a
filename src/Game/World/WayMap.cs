using System.Numerics;
using System.Runtime.InteropServices;

namespace Game;

/// <summary>Where one can walk in a world from one square to the next. Arrows lead along it, around cliffs and over bridges.</summary>
public sealed class WayMap(Texture sheet, Vector2 corner)
{
    /// <summary>The side of a square.</summary>
    public const float Square = 2;

    /// <summary>In a square's shade: the one to its right, and the one above it, can be walked to.</summary>
    internal const byte ToRight = 0x40, ToAbove = 0x80;

    /// <summary>So many bits lower: the same for whoever swims in ice water or lava.</summary>
    internal const int SwimShift = 2;

    /// <summary>Nearer goals are seen at once, whatever stands between.</summary>
    private const float InSight = 8;

    /// <summary>As a multiple of the straight way: who could climb, swim or ride is not sent around half the world.</summary>
    private const float LongestDetour = 8;

    /// <summary>What is so much higher or lower lies above or below something.</summary>
    private const float Storey = 3;

    private const float Sky = 200;

    /// <summary>Lengths of a step to the next square, straight and slanting. All distances from square to square are in this measure.</summary>
    private const int Straight = 5, Slanting = 7;

    private const int MostGoals = 8, Unknown = ushort.MaxValue;

    /// <summary>How far somebody can well swim at once through ice water.</summary>
    private const int LongestSwim = 75;

    /// <summary>As a multiple of a way on land: within that length, and beyond it.</summary>
    private const int SwimCost = 6, DeadlySwimCost = 160;

    /// <summary>Squares by which a goal may have moved before the ways to it are measured anew, and up to which the old ones lead on meanwhile.</summary>
    private const int StaleAfter = 3, UselessAfter = 10;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground);
    private readonly Dictionary<int, WaysTo> known = [];

    /// <summary>The sheet without the ways through <see cref="shutGates"/>.</summary>
    private byte[] passable = sheet.Pixels;

    private Transform[] shutGates = [];

    /// <summary>To which land each square belongs, once somebody has asked: from one to another no way leads. Ledges and rocks are none.</summary>
    private Task<int[]>? lands;

    /// <summary>From a square to the eight beside it.</summary>
    private readonly int[] neighbours = [1, -1, sheet.Width, -sheet.Width, sheet.Width + 1, sheet.Width - 1, 1 - sheet.Width, -sheet.Width - 1];

    /// <param name="byLand">How far the goal is from each square.</param>
    private sealed class WaysTo(int[] ends, Task<ushort[]> byLand)
    {
        public readonly int[] ends = ends;
        public readonly Task<ushort[]> byLand = byLand;

        /// <summary>The same through ice water, once somebody is where no other way leads.</summary>
        public Task<ushort[]>? byWater;

        /// <summary>Where he stood when he was last told, and what.</summary>
        public (int From, Vector2? Corner) lastAnswer = (-1, null);

        /// <summary>He was sent straight on, came to a wall, and is led around it: he is not sent there again.</summary>
        public bool isAround;
    }

    private int Across => sheet.Width;

    /// <summary>Where to head for a place: the place itself if nothing stands between, or nobody knows a way.</summary>
    public Vector3 Toward(Vector3 hero, Vector3 place)
    {
        HeedGates();
        place = WayUp.FootOf(place, hero);
        if (Vector3.Distance(hero, place) < InSight || IndexOf(hero) is not { } from || GoalAt(place) is not { } goal || IsStraight(from, goal)
            || IsBelow(hero, place))
            return place;
        int nearest = goal, off = UselessAfter * Straight, begun = off;
        foreach (var (other, otherWays) in known)
            if (Beeline(other, goal) is var apart && apart < off && IsStraight(other, goal))
            {
                begun = Math.Min(begun, apart);
                if (otherWays.byLand.IsCompletedSuccessfully)
                    (nearest, off) = (other, apart);
            }
        if (begun > StaleAfter * Straight)
        {
            if (known.Count >= MostGoals)
                foreach (int other in known.Keys)
                    if (other != nearest)
                        known.Remove(other);
            int[] ends = FindEnds(goal, place);
            known[goal] = new(ends, Measure(ends, swims: false));
        }
        if (!known.TryGetValue(nearest, out var ways) || !ways.byLand.IsCompletedSuccessfully)
            return place;
        if (ways.lastAnswer.From != from)
        {
            var found = FindCorner(ways, from, nearest, hero, place);
            ways.lastAnswer = (ways.byWater is { IsCompleted: false } ? -1 : from, found);
        }
        return ways.lastAnswer.Corner is { } corner ? new(corner.X, hero.Y, corner.Y) : place;
    }

    /// <summary>Only the ways on top are known. For what lies below a bridge, or at its rail, the next square that is as high counts.</summary>
    private int? GoalAt(Vector3 place)
    {
        if (IndexOf(place) is not { } own || IsLevel(own, place))
            return IndexOf(place);
        foreach (int side in neighbours)
            if (IsLevel(own + side, place))
                return own + side;
        return own;
    }

    /// <summary>What lies on a rock or in a wall is reached from beside it, but what lies on a bridge not from the land below.</summary>
    private int[] FindEnds(int goal, Vector3 place)
    {
        int[] ends = [goal, .. neighbours.Select(side => goal + side).Where(IsOnSheet)];
        return Array.FindAll(ends, end => IsLevel(end, place)) is { Length: > 0 } level ? level : ends;
    }

    private bool IsLevel(int square, Vector3 place)
    {
        var (x, z) = (PlaceOf(square).X, PlaceOf(square).Y);
        return IsOnSheet(square) && Physics.RayCast(new(x, place.Y + Sky, z), -Vector3.UnitY, out var top, Sky + Storey, ground, triggers: false)
            && top.Point.Y < place.Y + Storey;
    }

    private bool IsOnSheet(int square) => square >= 0 && square < sheet.Pixels.Length;

    /// <summary>Nobody is sent through a gate that is still shut.</summary>
    private void HeedGates()
    {
        const int reach = 5;
        var gates = ConditionalPathBlocker.shut;
        if (CollectionsMarshal.AsSpan(gates).SequenceEqual(shutGates))
            return;
        var steps = (byte[])sheet.Pixels.Clone();
        foreach (var gate in gates)
            for (int y = -reach; y <= reach; y++)
                for (int x = -reach; x <= reach; x++)
                    if (IndexOf(gate.Position + new Vector3(x, 0, y) * Square) is { } at)
                        foreach (var (side, way) in ((int, byte)[])[(1, ToRight), (Across, ToAbove)])
                            if (IsBetween(gate, PlaceOf(at), PlaceOf(at + side)))
                                steps[at] &= (byte)~WayOf(way, swims: true);
        (passable, shutGates) = (steps, [.. gates]);
        known.Clear();
        lands = null;
    }

    private int[] FindLands()
    {
        const int ledge = 300;
        var found = new int[sheet.Pixels.Length];
        var land = new List<int>();
        for (int first = 0; first < found.Length; first++)
        {
            land.Clear();
            Add(first);
            for (int i = 0; i < land.Count; i++)
                for (int side = -1; side <= 1; side += 2)
                {
                    if (CanStep(land[i] % Across, land[i] / Across, side, 0, swims: true))
                        Add(land[i] + side);
                    if (CanStep(land[i] % Across, land[i] / Across, 0, side, swims: true))
                        Add(land[i] + side * Across);
                }
            if (land.Count < ledge)
                foreach (int square in land)
                    found[square] = -1;

            void Add(int square)
            {
                if (found[square] != 0)
                    return;
                found[square] = first + 1;
                land.Add(square);
            }
        }
        return found;
    }

    /// <summary>It lies behind a gate that is still shut, or on an island.</summary>
    public bool IsCutOff(Vector3 hero, Vector3 place)
    {
        HeedGates();
        lands ??= Task.Run(FindLands);
        return lands.IsCompletedSuccessfully && LandAt(hero, lands.Result) is { } here && LandAt(place, lands.Result) != here;
    }

    /// <summary>Where somebody stands, or beside him if he is on a ledge.</summary>
    private int? LandAt(Vector3 place, int[] lands)
    {
        const int beside = 6;
        if (IndexOf(place) is { } at)
            for (int steps = 0; steps < beside; steps++)
                foreach (int side in neighbours)
                    if (IsOnSheet(at + side * steps) && lands[at + side * steps] is > 0 and var land)
                        return land;
        return null;
    }

    /// <summary>Whoever goes straight from one place x z to the other comes through the gate.</summary>
    private static bool IsBetween(Transform gate, Vector2 a, Vector2 b)
    {
        const float half = 5;
        Vector3 from = gate.InversePoint(new(a.X, 0, a.Y)), to = gate.InversePoint(new(b.X, 0, b.Y));
        return from.Z * to.Z <= 0 && MathF.Abs(from.X + to.X) / 2 < half;
    }

    /// <summary>Who has come down beside a bridge would be sent back onto it for what lies under it.</summary>
    private static bool IsBelow(Vector3 hero, Vector3 place)
    {
        const float around = 90;
        float above = MathF.Max(hero.Y, place.Y) + Storey;
        return Vector3.Distance(hero, place) < around && Physics.RayCast(place.WithY(above + Sky), -Vector3.UnitY, Sky, ground, triggers: false);
    }

    /// <summary>From the end of a broken bridge he jumps, and does not turn back.</summary>
    private static bool IsLeap(Vector3 hero, Vector3 place)
    {
        const float deep = 15, far = 60;
        return hero.Y - place.Y > deep && (hero - place).Flat().Length() < far;
    }

    /// <summary>Whoever goes straight on ends at a wall or a ridge, and has nothing to climb. Down a steep slope or from a terrace he would jump.</summary>
    private static bool IsBarred(Vector3 hero, Vector3 place)
    {
        const float atHand = 16, steep = 0.16f, eyes = 2, beside = 30, floor = 0.95f;
        float distance = Vector3.Distance(hero, place);
        return distance > atHand && hero.Y - place.Y < steep * distance
            && Physics.RayCast(hero + eyes * Vector3.UnitY, place - hero, out var hit, distance, LayerMask.Of(Layer.Ground, Layer.Obstacle), triggers: false)
            && hit.Normal.Y < floor && !Physics.CheckSphere(hero, beside, LayerMask.Of(Layer.Climbable));
    }

    /// <summary>The ways to a place have been measured, or it is too near for that.</summary>
    internal bool Knows(Vector3 place) => GoalAt(place) is not { } goal || !known.TryGetValue(goal, out var ways)
        || ways is { byLand.IsCompleted: true, byWater: null or { IsCompleted: true } };

    /// <summary>The farthest point of the way that he could walk to in a straight line.</summary>
    private Vector2? FindCorner(WaysTo ways, int from, int goal, Vector3 hero, Vector3 place)
    {
        ushort[] distances = ways.byLand.Result;
        if (distances[from] == Unknown)
            return IsWet(from) ? (IsDry(hero) ? FindWayBack(distances, from, steps: 1) : null) ?? FindLanding(ways, from, hero)
                : FindWayBack(distances, from) is { } back && IsOnLevel(hero, back) ? back
                : FindRide(distances, from, goal, hero) ?? (IsLeap(hero, place) ? null : FindLanding(ways, from, hero));
        bool isLong = distances[from] > LongestDetour * Beeline(from, goal);
        bool isBarred = isLong && (ways.isAround || IsBarred(hero, place));
        ways.isAround = isBarred && (ways.isAround || ways.lastAnswer is { From: >= 0, Corner: null });
        if (isLong && !isBarred)
            return null;
        int at = from, seen = from;
        for (int missed = 0; at != goal && missed < 6;)
        {
            int next = at;
            foreach (int side in neighbours)
                if (at + side >= 0 && at + side < distances.Length && distances[at + side] < distances[next] && IsStraight(at, at + side))
                    next = at + side;
            if (next == at)
                break;
            at = next;
            if (IsStraight(from, at))
                (seen, missed) = (at, 0);
            else
                missed++;
        }
        return seen == from || distances[seen] == 0 ? null : PlaceOf(seen);
    }

    /// <summary>Who has strayed a few steps, into water or onto a steep edge, is led back first.</summary>
    private Vector2? FindWayBack(ushort[] distances, int from, int steps = 4)
    {
        const int nearer = 4;
        int back = from, least = int.MaxValue;
        for (int y = -steps; y <= steps; y++)
            for (int x = -steps; x <= steps; x++)
                if (from + y * Across + x is var at && at >= 0 && at < distances.Length && distances[at] != Unknown
                    && distances[at] + nearer * Beeline(from, at) is var way && way < least)
                    (back, least) = (at, way);
        return back == from ? null : PlaceOf(back);
    }

    /// <summary>Through ice water he goes from shore to shore: to where the next leg begins, and from there to where it ends.</summary>
    private Vector2? FindLanding(WaysTo ways, int from, Vector3 hero)
    {
        const int beside = 2 * Slanting;
        ways.byWater ??= Measure(ways.ends, swims: true);
        if (!ways.byWater.IsCompletedSuccessfully)
            return null;
        ushort[] distances = ways.byWater.Result;
        // Beside a bank that is too steep.
        if (distances[from] == Unknown)
            return FindWayBack(distances, from) is { } back && IsOnLevel(hero, back) ? back : null;
        int at = from, seen = from;
        for (bool isAshore = !IsWet(from); distances[at] > 0;)
        {
            int next = at;
            foreach (int side in neighbours)
                if (IsOnSheet(at + side) && distances[at + side] < distances[next] && IsStraight(at, at + side, swims: true))
                    next = at + side;
            if (next == at)
                break;
            at = next;
            bool isWet = IsWet(at);
            if (!isAshore && !isWet)
                return PlaceOf(at);
            if (isAshore && !isWet && IsStraight(from, at))
                seen = at;
            else if (Beeline(from, seen) > beside)
                break;
            else
                isAshore = false;
        }
        return seen == from ? null : PlaceOf(seen);
    }

    /// <summary>Of ice water, or at its very edge.</summary>
    private bool IsWet(int square)
    {
        int x = square % Across, y = square / Across;
        return IsShore(1, 0) || IsShore(-1, 0) || IsShore(0, 1) || IsShore(0, -1);

        bool IsShore(int sideX, int sideY) => CanStep(x, y, sideX, sideY, swims: true) && !CanStep(x, y, sideX, sideY, swims: false);
    }

    /// <summary>On a bridge, or beside the water.</summary>
    private static bool IsDry(Vector3 hero)
    {
        const float head = 2.2f, soles = 0.5f;
        return Physics.RayCast(hero + Vector3.UnitY * head, -Vector3.UnitY, out var top, head + soles, LayerMask.Of(Layer.Ground, Layer.Water))
            && top.Layer == Layer.Ground;
    }

    /// <summary>Where he gets on if no way leads off the island on which he is, but a rope or a cart. He would rather swim than go far around.</summary>
    private Vector2? FindRide(ushort[] distances, int from, int goal, Vector3 hero)
    {
        const float inSight = 40, worthIt = 2;
        Vector2? nearest = null;
        float least = inSight;
        foreach (var ride in RideStart.open)
            if (ride.MayRide && ride.Transform.Position is var start && Vector3.Distance(hero, start) is var distance && distance < least
                && IndexOf(ride.End) is { } end && distances[end] != Unknown && distances[end] < worthIt * Beeline(from, goal))
                (nearest, least) = (new(start.X, start.Z), distance);
        return nearest;
    }

    /// <summary>On a bridge that ends in the air nobody is led through the rail, to the land below.</summary>
    private static bool IsOnLevel(Vector3 hero, Vector2 place)
    {
        const float drop = 10;
        return Physics.RayCast(new(place.X, hero.Y + drop, place.Y), -Vector3.UnitY, drop * 2, ground, triggers: false);
    }

    /// <summary>A method of its own: where the task is begun, each look at the map would make room for what it needs.</summary>
    private Task<ushort[]> Measure(int[] ends, bool swims) => Task.Run(() => MeasureFrom(ends, swims));

    private ushort[] MeasureFrom(int[] ends, bool swims)
    {
        var legs = new ushort[swims ? Across * sheet.Height : 0];
        var distances = new ushort[Across * sheet.Height];
        Array.Fill(distances, (ushort)Unknown);
        var waves = new Queue<int>[Slanting * (swims ? DeadlySwimCost : 1) + 1];
        for (int i = 0; i < waves.Length; i++)
            waves[i] = new();
        foreach (int end in ends)
        {
            distances[end] = 0;
            waves[0].Enqueue(end);
        }
        for (int distance = 0, idle = 0; idle < waves.Length && distance < Unknown - waves.Length; distance++, idle++)
            while (waves[distance % waves.Length].TryDequeue(out int at))
            {
                idle = 0;
                if (distances[at] != distance)
                    continue;
                for (int y = -1; y <= 1; y++)
                    for (int x = -1; x <= 1; x++)
                    {
                        int next = at + y * Across + x, step = x == 0 || y == 0 ? Straight : Slanting;
                        if (next < 0 || next >= distances.Length || distances[next] <= distance + step || !CanGo(at % Across, at / Across, x, y, swims))
                            continue;
                        int leg = swims && IsWet(next) ? legs[at] + step : 0;
                        int there = distance + step * (leg == 0 ? 1 : leg <= LongestSwim ? SwimCost : DeadlySwimCost);
                        if (distances[next] <= there)
                            continue;
                        distances[next] = (ushort)there;
                        if (swims)
                            legs[next] = (ushort)leg;
                        waves[there % waves.Length].Enqueue(next);
                    }
            }
        return distances;
    }

    /// <summary>What the way would be if nothing stood there.</summary>
    private int Beeline(int from, int to)
    {
        int x = Math.Abs(from % Across - to % Across), y = Math.Abs(from / Across - to / Across);
        return Straight * Math.Abs(x - y) + Slanting * Math.Min(x, y);
    }

    /// <summary>Nothing bars the squares between two.</summary>
    private bool IsStraight(int from, int to, bool swims = false)
    {
        int x = from % Across, y = from / Across, toX = to % Across, toY = to / Across;
        int stepsX = Math.Abs(toX - x), stepsY = Math.Abs(toY - y), sideX = Math.Sign(toX - x), sideY = Math.Sign(toY - y);
        for (int doneX = 0, doneY = 0; doneX < stepsX || doneY < stepsY;)
        {
            bool isAcross = (2 * doneX + 1) * stepsY < (2 * doneY + 1) * stepsX;
            bool isCorner = (2 * doneX + 1) * stepsY == (2 * doneY + 1) * stepsX;
            if (!CanGo(x, y, isAcross || isCorner ? sideX : 0, isAcross ? 0 : sideY, swims))
                return false;
            if (isAcross || isCorner)
                (x, doneX) = (x + sideX, doneX + 1);
            if (!isAcross)
                (y, doneY) = (y + sideY, doneY + 1);
        }
        return true;
    }

    /// <summary>To any of the eight squares around; a corner must be free on one side.</summary>
    private bool CanGo(int x, int y, int sideX, int sideY, bool swims) => sideX == 0 || sideY == 0
        ? CanStep(x, y, sideX, sideY, swims)
        : CanStep(x, y, 0, sideY, swims) && CanStep(x, y + sideY, sideX, 0, swims)
            || CanStep(x, y, sideX, 0, swims) && CanStep(x + sideX, y, 0, sideY, swims);

    private bool CanStep(int x, int y, int sideX, int sideY, bool swims)
    {
        if (sideX < 0 || sideY < 0)
            (x, y) = (x + sideX, y + sideY);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height && (passable[y * Across + x] & WayOf(sideX != 0 ? ToRight : ToAbove, swims)) != 0;
    }

    private static int WayOf(byte side, bool swims) => swims ? side | side >> SwimShift : side;

    private int? IndexOf(Vector3 place)
    {
        int x = (int)MathF.Floor((place.X - corner.X) / Square), y = (int)MathF.Floor((place.Z - corner.Y) / Square);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height ? y * Across + x : null;
    }

    private Vector2 PlaceOf(int i) => corner + new Vector2(i % Across + 0.5f, i / Across + 0.5f) * Square;
}
