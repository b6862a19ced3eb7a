using System.Numerics;
using System.Runtime.InteropServices;

namespace Game;

/// <summary>
/// Divides a world into squares and records which ones the hero can walk between. Arrows use this to lead him around cliffs and over bridges.
/// </summary>
public sealed class RouteMap(Texture sheet, Vector2 corner)
{
    /// <summary>Side length of each square in units.</summary>
    public const float Square = 2;

    /// <summary>Bits in the image that tell whether the hero can walk from a square to the one on its right, and to the one above it.</summary>
    internal const byte ToRight = 0x40, ToAbove = 0x80;

    /// <summary>
    /// Each pixel contains <see cref="ToRight"/> and <see cref="ToAbove"/> again, shifted right by this number, for a hero who also swims in ice water and
    /// lava.
    /// </summary>
    internal const int SwimShift = 2;

    /// <summary>Distance within which arrows point straight at the goal, even if something is in between.</summary>
    private const float InSight = 8;

    /// <summary>
    /// Maximum length of a detour, as a multiple of the direct distance. If the path is longer, the hero could probably climb, swim or ride instead.
    /// </summary>
    private const float MaxDetour = 8;

    /// <summary>Height difference beyond which one position counts as being above or below another.</summary>
    private const float LevelHeight = 3;

    private const float RayHeight = 200;

    /// <summary>Cost of a step to the next square, straight and diagonally. Distances between squares are measured in the same unit.</summary>
    private const int Straight = 5, Diagonal = 7;

    private const int MaxGoals = 16, Unknown = ushort.MaxValue;

    /// <summary>Extra cost of a path that crosses the start of a ride, which would carry the hero away.</summary>
    private const int RideStartCost = 250;

    /// <summary>Longest distance that the hero can easily swim in ice water without a break, in the unit of <see cref="Straight"/>.</summary>
    private const int MaxSwim = 75;

    /// <summary>Factors for the cost of swimming compared to walking: up to <see cref="MaxSwim"/>, and beyond it.</summary>
    private const int SwimCost = 6, DeadlySwimCost = 160;

    /// <summary>
    /// `StaleAfter`: number of squares that a goal can move before the distances to it are calculated again. `UselessAfter`: up to this number, the old
    /// distances are used in the meantime.
    /// </summary>
    private const int StaleAfter = 3, UselessAfter = 10;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground);
    private readonly Dictionary<int, RoutesToGoal> knownGoals = [];
    private readonly NearbyObstacles nearbyObstacles = new();

    /// <summary>The pixels of the image, without the steps through <see cref="shutGates"/>.</summary>
    private byte[] passable = sheet.Pixels;

    private Transform[] shutGates = [];

    /// <summary>For each square, the number of the ride or portal that starts there, or 0. Paths to other places lead around these squares.</summary>
    private byte[] rideStarts = new byte[sheet.Pixels.Length];

    private RideStart[] knownRides = [];
    private WorldPortalController[] knownPortals = [];

    /// <summary>Used by <see cref="TryFindRide"/>.</summary>
    private readonly List<RoutesToGoal?> routesToRides = [];

    /// <summary>
    /// For each square, the number of the connected area it belongs to, or -1 for ledges and rocks. There is no path from one area to another. Calculated on
    /// first use.
    /// </summary>
    private Task<int[]>? areas;

    /// <summary>Differences between the index of a square and those of the eight squares around it.</summary>
    private readonly int[] neighbors = [1, -1, sheet.Width, -sheet.Width, sheet.Width + 1, sheet.Width - 1, 1 - sheet.Width, -sheet.Width - 1];

    /// <param name="byLand">For each square, the walking distance to the goal.</param>
    private sealed class RoutesToGoal(int[] ends, Task<ushort[]> byLand)
    {
        public readonly int[] ends = ends;
        public readonly Task<ushort[]> byLand = byLand;

        /// <summary>
        /// Like <see cref="byLand"/>, but for a hero who also swims in ice water and lava. Null until he has to, because there is no other path to the goal.
        /// </summary>
        public Task<ushort[]>? byWater;

        /// <summary>The last result of <see cref="FindCorner"/>, and the hero's square at that time, or -1 if the result isn't final.</summary>
        public (int From, Vector2? Corner) lastAnswer = (-1, null);

        /// <summary>Whether the hero has come to an obstacle on the direct path and is now led around it. He must not be sent back to the obstacle.</summary>
        public bool isLedAround;

        /// <summary>The last result of <see cref="TryFindRide"/>, and the hero's position at that time.</summary>
        public (RideStart? Ride, Vector3 Hero) lastRide;
    }

    private int Across => sheet.Width;

    /// <summary>Returns where the hero should go first to reach a position. This is the position itself if nothing is in between or no path is known.</summary>
    public Vector3 Toward(Vector3 hero, Vector3 position)
    {
        const float doorDistance = 2;
        UpdateObstacles();
        if (WayUp.Find(position, hero) is { } way)
        {
            position = way.Transform.Position;
            // The hero only has to go through the door.
            if (Vector3.Distance(hero, position) < doorDistance)
                return way.end;
        }
        return nearbyObstacles.LeadAround(hero, FindNextPosition(hero, position), position);
    }

    /// <summary>Returns the next corner of the path to a position, or the position itself if nothing is in between or no path is known.</summary>
    private Vector3 FindNextPosition(Vector3 hero, Vector3 position)
    {
        if (Vector3.Distance(hero, position) < InSight || StartAt(hero) is not { } from || GoalAt(position) is not { } goal || IsStraight(from, goal)
            || IsBelow(hero, position))
            return position;
        if (FindMeasuredGoal(goal, position) is not { } nearest)
            return position;
        var ways = knownGoals[nearest];
        if (ways.lastAnswer.From != from)
        {
            var found = FindCorner(ways, from, nearest, hero, position);
            ways.lastAnswer = (ways.byWater is { IsCompleted: false } ? -1 : from, found);
        }
        return ways.lastAnswer.Corner is { } corner ? new(corner.X, hero.Y, corner.Y) : position;
    }

    /// <summary>
    /// Finds the ride that the hero should take first to reach a position. Returns false if the walking distance isn't known, so that rides can't be compared
    /// with it.
    /// </summary>
    /// <param name="rides">The rides that the hero may take.</param>
    /// <param name="fastest">The ride, or null if the hero is about as fast on foot.</param>
    public bool TryFindRide(Vector3 hero, Vector3 position, List<RideStart> rides, out RideStart? fastest)
    {
        const float maxShareOfWalk = 0.92f, maxStep = 10;
        fastest = null;
        UpdateObstacles();
        if (FindRoutes(hero, position) is not { } routes || MeasureWalk(hero, routes, takesShortcuts: false) is var onFoot && float.IsInfinity(onFoot))
            return false;
        // For each ride, the distance from its start to the position.
        Span<float> distances = stackalloc float[rides.Count];
        routesToRides.Clear();
        for (int i = 0; i < rides.Count; i++)
        {
            routesToRides.Add(FindRoutes(hero, rides[i].Transform.Position));
            distances[i] = rides[i].WalkingLength + MeasureWalk(rides[i].End, routes);
        }
        // One ride may lead to the next.
        for (int i = 0; i < rides.Count; i++)
            for (int next = 0; next < rides.Count; next++)
                distances[i] = MathF.Min(distances[i], rides[i].WalkingLength + MeasureWalk(rides[i].End, routesToRides[next]) + distances[next]);
        float shortest = onFoot * maxShareOfWalk;
        for (int i = 0; i < rides.Count; i++)
        {
            float toStart = MeasureWalk(hero, routesToRides[i]);
            // If the hero is already on his way to this ride, ignore detours. Otherwise the arrow could flicker.
            if (rides[i] == routes.lastRide.Ride && Vector3.Distance(hero, routes.lastRide.Hero) < maxStep)
                toStart = MathF.Min(toStart, Vector3.Distance(hero, rides[i].Transform.Position));
            if (toStart + distances[i] >= shortest)
                continue;
            fastest = rides[i];
            shortest = toStart + distances[i];
        }
        routes.lastRide = (fastest, hero);
        return true;
    }

    /// <summary>Returns the distances to a position, or null if they aren't known yet.</summary>
    private RoutesToGoal? FindRoutes(Vector3 hero, Vector3 position)
    {
        position = WayUp.Find(position, hero)?.Transform.Position ?? position;
        return GoalAt(position) is { } goal && FindMeasuredGoal(goal, position) is { } measured ? knownGoals[measured] : null;
    }

    /// <summary>Returns how far the hero has to walk from a position to a goal, or infinity if there is no known path.</summary>
    /// <param name="takesShortcuts">
    /// Whether to return the direct distance if the path is so long that he could probably climb, jump or swim instead. Otherwise returns infinity.
    /// </param>
    private float MeasureWalk(Vector3 from, RoutesToGoal? routes, bool takesShortcuts = true)
    {
        if (routes is null || IndexOf(from) is not { } start || FindNearestWithPath(routes.byLand.Result, start, steps: 2) is not { } at)
            return float.PositiveInfinity;
        int goal = routes.ends[0], distance = DistanceFrom(routes.byLand.Result, at, goal), direct = Beeline(start, goal);
        if (distance <= MaxDetour * direct)
            return distance * Square / Straight;
        return takesShortcuts ? direct * Square / Straight : float.PositiveInfinity;
    }

    /// <summary>
    /// Returns a goal whose distances are known and good enough for another goal, or null if there is none yet. If necessary, starts to calculate better ones.
    /// </summary>
    private int? FindMeasuredGoal(int goal, Vector3 position)
    {
        int? measured = FindNearestKnownGoal(goal, mustBeMeasured: true);
        if (!IsUpToDate(measured) && !IsUpToDate(FindNearestKnownGoal(goal, mustBeMeasured: false)))
            StartMeasuring(goal, position, kept: measured);
        return measured;

        bool IsUpToDate(int? known) => known is { } other && Beeline(other, goal) <= StaleAfter * Straight;
    }

    /// <summary>
    /// Returns the known goal nearest to another goal, or null if there is none nearby. The distances to it are good enough for both.
    /// </summary>
    /// <param name="mustBeMeasured">Whether to ignore goals whose distances are still being calculated.</param>
    private int? FindNearestKnownGoal(int goal, bool mustBeMeasured)
    {
        int? nearest = null;
        int minDistance = UselessAfter * Straight;
        foreach (var (other, ways) in knownGoals)
            if (Beeline(other, goal) is var distance && distance < minDistance && (ways.byLand.IsCompletedSuccessfully || !mustBeMeasured)
                && rideStarts[other] == rideStarts[goal] && IsStraight(other, goal))
            {
                nearest = other;
                minDistance = distance;
            }
        return nearest;
    }

    /// <summary>Starts to calculate the distances to a goal. If there are too many goals, forgets all others except <paramref name="kept"/>.</summary>
    private void StartMeasuring(int goal, Vector3 position, int? kept)
    {
        if (knownGoals.Count >= MaxGoals)
            foreach (int other in knownGoals.Keys)
                if (other != kept)
                    knownGoals.Remove(other);
        int[] ends = FindEnds(goal, position);
        knownGoals[goal] = new(ends, Measure(ends, swims: false));
    }

    /// <summary>
    /// Returns the square of a position, or null if it is outside the map. The map only contains the topmost ground. For a position below a bridge or at its
    /// edge, returns an adjacent square at the same height if there is one.
    /// </summary>
    private int? GoalAt(Vector3 position) => FindLevelSquare(position, maxSteps: 1);

    /// <summary>
    /// Returns the hero's square. For a hero below a bridge, returns a square next to it. Otherwise the path would start on the bridge.
    /// </summary>
    private int? StartAt(Vector3 hero) => FindLevelSquare(hero, maxSteps: 3);

    private int? FindLevelSquare(Vector3 position, int maxSteps)
    {
        if (IndexOf(position) is not { } square || IsLevel(square, position))
            return IndexOf(position);
        for (int steps = 1; steps <= maxSteps; steps++)
            foreach (int side in neighbors)
                if (IsLevel(square + side * steps, position))
                    return square + side * steps;
        return square;
    }

    /// <summary>
    /// Returns the squares from which a position can be reached: its own square and the adjacent ones, but preferably only those at the same height. A bridge,
    /// for example, can't be reached from the ground below it.
    /// </summary>
    private int[] FindEnds(int goal, Vector3 position)
    {
        int[] ends = [goal, .. neighbors.Select(side => goal + side).Where(IsOnSheet)];
        return Array.FindAll(ends, end => IsLevel(end, position)) is { Length: > 0 } level ? level : ends;
    }

    /// <summary>Returns whether the topmost ground of a square is at about the same height as a position.</summary>
    private bool IsLevel(int square, Vector3 position)
    {
        var (x, z) = (PositionOf(square).X, PositionOf(square).Y);
        return IsOnSheet(square)
            && Physics.RayCast(new(x, position.Y + RayHeight, z), -Vector3.UnitY, out var top, RayHeight + LevelHeight, ground, triggers: false)
            && top.Point.Y < position.Y + LevelHeight;
    }

    private bool IsOnSheet(int square) => square >= 0 && square < sheet.Pixels.Length;

    private void UpdateObstacles()
    {
        UpdateGates();
        UpdateRides();
    }

    /// <summary>Finds the squares where rides and portals start. If one has opened or closed, discards all results.</summary>
    private void UpdateRides()
    {
        if (CollectionsMarshal.AsSpan(RideStart.open).SequenceEqual(knownRides)
            && CollectionsMarshal.AsSpan(WorldPortalController.open).SequenceEqual(knownPortals))
            return;
        var bodyRadius = new Vector3(0.4f);
        knownRides = [.. RideStart.open];
        knownPortals = [.. WorldPortalController.open];
        var starts = new byte[sheet.Pixels.Length];
        byte number = 0;
        foreach (var start in (Component[])[.. knownRides, .. knownPortals])
        {
            number++;
            if (start.Get<Collider>()?.Bounds is { } zone && IndexOf(zone.Min - bodyRadius) is { } first && IndexOf(zone.Max + bodyRadius) is { } last)
                for (int y = first / Across; y <= last / Across; y++)
                    for (int x = first % Across; x <= last % Across; x++)
                        starts[y * Across + x] = number;
        }
        rideStarts = starts;
        knownGoals.Clear();
    }

    /// <summary>Returns whether a ride starts at a square, but neither at the other one nor at the goal.</summary>
    private bool StartsOtherRide(int square, int other, int goal) =>
        rideStarts[square] is > 0 and var ride && ride != rideStarts[other] && ride != rideStarts[goal];

    /// <summary>Returns the walking distance from a square to the goal. A hero who is already at the start of a ride doesn't have to cross it.</summary>
    private int DistanceFrom(ushort[] distances, int square, int goal) =>
        distances[square] - (StartsOtherRide(square, goal, goal) ? RideStartCost : 0);

    /// <summary>Removes the steps through closed gates. If a gate has opened or closed, discards all results.</summary>
    private void UpdateGates()
    {
        const int gateRadius = 5;
        var gates = ConditionalPathBlocker.shut;
        if (CollectionsMarshal.AsSpan(gates).SequenceEqual(shutGates))
            return;
        var steps = (byte[])sheet.Pixels.Clone();
        foreach (var gate in gates)
            for (int y = -gateRadius; y <= gateRadius; y++)
                for (int x = -gateRadius; x <= gateRadius; x++)
                    if (IndexOf(gate.Position + new Vector3(x, 0, y) * Square) is { } at)
                        foreach (var (side, direction) in ((int, byte)[])[(1, ToRight), (Across, ToAbove)])
                            if (IsBetween(gate, PositionOf(at), PositionOf(at + side)))
                                steps[at] &= (byte)~BitsOf(direction, swims: true);
        passable = steps;
        shutGates = [.. gates];
        knownGoals.Clear();
        areas = null;
    }

    /// <summary>Finds the connected areas. Small ones are ledges and rocks.</summary>
    private int[] FindAreas()
    {
        const int minSquares = 300;
        var found = new int[sheet.Pixels.Length];
        var area = new List<int>();
        for (int first = 0; first < found.Length; first++)
        {
            area.Clear();
            Add(first);
            for (int i = 0; i < area.Count; i++)
                for (int side = -1; side <= 1; side += 2)
                {
                    if (CanStep(area[i] % Across, area[i] / Across, side, 0, swims: true))
                        Add(area[i] + side);
                    if (CanStep(area[i] % Across, area[i] / Across, 0, side, swims: true))
                        Add(area[i] + side * Across);
                }
            if (area.Count < minSquares)
                foreach (int square in area)
                    found[square] = -1;

            void Add(int square)
            {
                if (found[square] != 0)
                    return;
                found[square] = first + 1;
                area.Add(square);
            }
        }
        return found;
    }

    /// <summary>
    /// Returns whether there is no path from the hero to a position, because it is on an island or behind a closed gate. Returns false as long as this isn't
    /// known.
    /// </summary>
    public bool IsCutOff(Vector3 hero, Vector3 position)
    {
        UpdateGates();
        areas ??= Task.Run(FindAreas);
        return areas.IsCompletedSuccessfully && AreaAt(hero, areas.Result) is { } heroArea && AreaAt(position, areas.Result) != heroArea;
    }

    /// <summary>Returns the area that a position belongs to. For a position on a ledge, returns the area next to it, or null if there is none.</summary>
    private int? AreaAt(Vector3 position, int[] areas)
    {
        const int maxSteps = 6;
        if (IndexOf(position) is { } at)
            for (int steps = 0; steps < maxSteps; steps++)
                foreach (int side in neighbors)
                    if (IsOnSheet(at + side * steps) && areas[at + side * steps] is > 0 and var area)
                        return area;
        return null;
    }

    /// <summary>Returns whether the straight line between two points (x and z) leads through a gate.</summary>
    private static bool IsBetween(Transform gate, Vector2 a, Vector2 b)
    {
        const float halfGateWidth = 5;
        Vector3 from = gate.InversePoint(new(a.X, 0, a.Y)), to = gate.InversePoint(new(b.X, 0, b.Y));
        return from.Z * to.Z <= 0 && MathF.Abs(from.X + to.X) / 2 < halfGateWidth;
    }

    /// <summary>
    /// Returns whether a nearby position is below a bridge. Arrows must point straight at it, because the map would lead a hero who has already come down back
    /// onto the bridge.
    /// </summary>
    private static bool IsBelow(Vector3 hero, Vector3 position)
    {
        const float maxDistance = 90;
        float minHeight = MathF.Max(hero.Y, position.Y) + LevelHeight;
        return Vector3.Distance(hero, position) < maxDistance
            && Physics.RayCast(position.WithY(minHeight + RayHeight), -Vector3.UnitY, RayHeight, ground, triggers: false);
    }

    /// <summary>Returns whether the hero can jump down to a position, for example from the end of a broken bridge. He then doesn't have to turn back.</summary>
    private static bool IsLeap(Vector3 hero, Vector3 position)
    {
        const float minDrop = 15, maxDistance = 60;
        return hero.Y - position.Y > minDrop && (hero - position).Flat().Length() < maxDistance;
    }

    /// <summary>
    /// Returns whether the hero can't take the direct path because of a wall or a ridge, or because the position is high above him. Returns false if there is
    /// something to climb. The hero can jump down steep slopes and terraces.
    /// </summary>
    private static bool IsBarred(Vector3 hero, Vector3 position)
    {
        const float minDistance = 16, maxDropPerUnit = 0.16f, eyeHeight = 2, climbSearchRadius = 30, maxWallNormalY = 0.95f;
        float distance = Vector3.Distance(hero, position);
        bool isAbove = position.Y - hero.Y > (position - hero).Flat().Length();
        bool isBlocked = isAbove || distance > minDistance && hero.Y - position.Y < maxDropPerUnit * distance
            && Physics.RayCast(
                hero + eyeHeight * Vector3.UnitY, position - hero, out var hit, distance, LayerMask.Of(Layer.Ground, Layer.Obstacle), triggers: false)
            && hit.Normal.Y < maxWallNormalY;
        return isBlocked && !Physics.CheckSphere(hero, climbSearchRadius, LayerMask.Of(Layer.Climbable));
    }

    /// <summary>Returns false while the distances to a position are being calculated.</summary>
    internal bool Knows(Vector3 position) => GoalAt(position) is not { } goal || !knownGoals.TryGetValue(goal, out var ways)
        || ways is { byLand.IsCompleted: true, byWater: null or { IsCompleted: true } };

    /// <summary>Returns the farthest point on the path that the hero can reach in a straight line, or null if he should go straight to the position.</summary>
    private Vector2? FindCorner(RoutesToGoal ways, int from, int goal, Vector3 hero, Vector3 position)
    {
        ushort[] distances = ways.byLand.Result;
        if (distances[from] == Unknown)
            return FindWayOut(ways, from, goal, hero, position);
        bool isLong = DistanceFrom(distances, from, goal) > MaxDetour * Beeline(from, goal);
        bool isBarred = isLong && (ways.isLedAround || IsBarred(hero, position));
        ways.isLedAround = isBarred && (ways.isLedAround || ways.lastAnswer is { From: >= 0, Corner: null });
        if (isLong && !isBarred)
            return null;
        int at = from, farthestVisible = from;
        for (int hiddenSquares = 0; at != goal && hiddenSquares < 6;)
        {
            int next = at;
            foreach (int side in neighbors)
                if (at + side >= 0 && at + side < distances.Length && distances[at + side] < distances[next] && IsStraight(at, at + side))
                    next = at + side;
            if (next == at)
                break;
            at = next;
            if (IsStraight(from, at))
            {
                farthestVisible = at;
                hiddenSquares = 0;
            }
            else
                hiddenSquares++;
        }
        return farthestVisible == from || distances[farthestVisible] == 0 ? null : PositionOf(farthestVisible);
    }

    /// <summary>
    /// Returns where to lead a hero who can't walk to the goal from his square. Returns null if he should go straight to the position.
    /// </summary>
    private Vector2? FindWayOut(RoutesToGoal ways, int from, int goal, Vector3 hero, Vector3 position)
    {
        ushort[] distances = ways.byLand.Result;
        if (IsWet(from))
        {
            var nextToHero = IsDry(hero) ? FindWayBack(distances, from, hero, steps: 1) : null;
            return nextToHero ?? FindLanding(ways, from, hero);
        }
        if (FindWayBack(distances, from, hero) is { } back && IsOnLevel(hero, back))
            return back;
        if (FindRide(distances, from, goal, hero) is { } ride)
            return ride;
        return IsLeap(hero, position) ? null : FindLanding(ways, from, hero);
    }

    /// <summary>
    /// Returns a nearby point from which there is a path to the goal, for a hero who has strayed into water or onto a steep edge. Returns null if there is
    /// none.
    /// </summary>
    private Vector2? FindWayBack(ushort[] distances, int from, Vector3 hero, int steps = 4) =>
        FindNearestWithPath(distances, from, steps, hero) is { } at && at != from ? PositionOf(at) : null;

    /// <summary>Returns a nearby square from which there is a path to the goal, or null if there is none.</summary>
    /// <param name="hero">If given, squares that the hero can walk to are preferred to those on top of a cliff.</param>
    private int? FindNearestWithPath(ushort[] distances, int from, int steps, Vector3? hero = null)
    {
        const int detourWeight = 4, cliffCost = Unknown;
        if (distances[from] != Unknown)
            return from;
        int? best = null;
        int minCost = int.MaxValue;
        for (int y = -steps; y <= steps; y++)
            for (int x = -steps; x <= steps; x++)
            {
                int at = from + y * Across + x;
                if (!IsOnSheet(at) || distances[at] == Unknown)
                    continue;
                int cost = distances[at] + detourWeight * Beeline(from, at);
                if (cost < minCost && hero is { } start && PositionOf(at) is var end && NearbyObstacles.HasLedge(start, new(end.X, 0, end.Y), out _))
                    cost += cliffCost;
                if (cost < minCost)
                {
                    best = at;
                    minCost = cost;
                }
            }
        return best;
    }

    /// <summary>
    /// Returns the next point on a path through ice water: where the hero should enter the water or get back to the shore. Returns null if none is known.
    /// </summary>
    private Vector2? FindLanding(RoutesToGoal ways, int from, Vector3 hero)
    {
        const int minWalkDistance = 2 * Diagonal;
        ways.byWater ??= Measure(ways.ends, swims: true);
        if (!ways.byWater.IsCompletedSuccessfully)
            return null;
        ushort[] distances = ways.byWater.Result;
        // There is no path from a bank that is too steep to stand on. Lead the hero to the nearest point that has one.
        if (distances[from] == Unknown)
            return FindWayBack(distances, from, hero) is { } back && IsOnLevel(hero, back) ? back : null;
        int at = from, farthestVisible = from;
        for (bool isAshore = !IsWet(from); distances[at] > 0;)
        {
            int next = at;
            foreach (int side in neighbors)
                if (IsOnSheet(at + side) && distances[at + side] < distances[next] && IsStraight(at, at + side, swims: true))
                    next = at + side;
            if (next == at)
                break;
            at = next;
            bool isWet = IsWet(at);
            if (!isAshore && !isWet)
                return PositionOf(at);
            if (isAshore && !isWet && IsStraight(from, at))
                farthestVisible = at;
            else if (Beeline(from, farthestVisible) > minWalkDistance)
                break;
            else
                isAshore = false;
        }
        return farthestVisible == from ? null : PositionOf(farthestVisible);
    }

    /// <summary>Returns whether a square is in or right next to ice water or lava.</summary>
    private bool IsWet(int square)
    {
        int x = square % Across, y = square / Across;
        return IsShore(1, 0) || IsShore(-1, 0) || IsShore(0, 1) || IsShore(0, -1);

        bool IsShore(int sideX, int sideY) => CanStep(x, y, sideX, sideY, swims: true) && !CanStep(x, y, sideX, sideY, swims: false);
    }

    /// <summary>Returns whether the hero is on a bridge or next to the water, not in it.</summary>
    private static bool IsDry(Vector3 hero)
    {
        const float headHeight = 2.2f, depthBelowFeet = 0.5f;
        var layers = LayerMask.Of(Layer.Ground, Layer.Water);
        return Physics.RayCast(hero + Vector3.UnitY * headHeight, -Vector3.UnitY, out var top, headHeight + depthBelowFeet, layers)
            && top.Layer == Layer.Ground;
    }

    /// <summary>
    /// Returns the start of a nearby ride for a hero who is on an island. Returns null if there is none, or if the path after the ride is so long that he
    /// should swim instead.
    /// </summary>
    private Vector2? FindRide(ushort[] distances, int from, int goal, Vector3 hero)
    {
        const float maxRideDistance = 40, maxRideDetour = 2;
        Vector2? nearest = null;
        float minDistance = maxRideDistance;
        foreach (var ride in RideStart.open)
        {
            if (!ride.MayRide)
                continue;
            var start = ride.Transform.Position;
            float distance = Vector3.Distance(hero, start);
            if (distance >= minDistance)
                continue;
            if (IndexOf(ride.End) is not { } end || distances[end] == Unknown
                || DistanceFrom(distances, end, goal) >= maxRideDetour * Beeline(from, goal))
                continue;
            nearest = new(start.X, start.Z);
            minDistance = distance;
        }
        return nearest;
    }

    /// <summary>Returns whether the ground at a point is about as high as the hero. Otherwise he would be led off a bridge to the ground below.</summary>
    private static bool IsOnLevel(Vector3 hero, Vector2 position)
    {
        const float maxHeightDifference = 10;
        return Physics.RayCast(new(position.X, hero.Y + maxHeightDifference, position.Y), -Vector3.UnitY, maxHeightDifference * 2, ground, triggers: false);
    }

    // This is a separate method, so that the lambda's captured variables are only allocated when a task is started.
    private Task<ushort[]> Measure(int[] ends, bool swims) => Task.Run(() => MeasureFrom(ends, swims));

    // Dijkstra's algorithm. Squares with the same distance wait in the same queue.
    private ushort[] MeasureFrom(int[] ends, bool swims)
    {
        var swimLengths = new ushort[swims ? Across * sheet.Height : 0];
        var distances = new ushort[Across * sheet.Height];
        Array.Fill(distances, (ushort)Unknown);
        byte[] starts = rideStarts;
        var queues = new Queue<int>[Diagonal * (swims ? DeadlySwimCost : 1) + RideStartCost + 1];
        for (int i = 0; i < queues.Length; i++)
            queues[i] = new();
        foreach (int end in ends)
        {
            distances[end] = 0;
            queues[0].Enqueue(end);
        }
        for (int distance = 0, idle = 0; idle < queues.Length && distance < Unknown - queues.Length; distance++, idle++)
            while (queues[distance % queues.Length].TryDequeue(out int at))
            {
                idle = 0;
                if (distances[at] != distance)
                    continue;
                for (int y = -1; y <= 1; y++)
                    for (int x = -1; x <= 1; x++)
                    {
                        int next = at + y * Across + x, step = x == 0 || y == 0 ? Straight : Diagonal;
                        if (next < 0 || next >= distances.Length || distances[next] <= distance + step || !CanGo(at % Across, at / Across, x, y, swims))
                            continue;
                        int swimLength = swims && IsWet(next) ? swimLengths[at] + step : 0;
                        int newDistance = distance + step * (swimLength == 0 ? 1 : swimLength <= MaxSwim ? SwimCost : DeadlySwimCost);
                        if (starts[next] > 0 && StartsOtherRide(next, at, ends[0]))
                            newDistance += RideStartCost;
                        if (distances[next] <= newDistance)
                            continue;
                        distances[next] = (ushort)newDistance;
                        if (swims)
                            swimLengths[next] = (ushort)swimLength;
                        queues[newDistance % queues.Length].Enqueue(next);
                    }
            }
        return distances;
    }

    /// <summary>Returns the distance between two squares if nothing were in between.</summary>
    private int Beeline(int from, int to)
    {
        int x = Math.Abs(from % Across - to % Across), y = Math.Abs(from / Across - to / Across);
        return Straight * Math.Abs(x - y) + Diagonal * Math.Min(x, y);
    }

    /// <summary>Returns whether the hero can walk in a straight line from one square to another.</summary>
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
            int previous = y * Across + x;
            if (isAcross || isCorner)
            {
                x += sideX;
                doneX++;
            }
            if (!isAcross)
            {
                y += sideY;
                doneY++;
            }
            if (StartsOtherRide(y * Across + x, previous, to))
                return false;
        }
        return true;
    }

    /// <summary>
    /// Returns whether the hero can go to one of the eight squares around him. For a diagonal step, one of the two squares at the corner must be free.
    /// </summary>
    private bool CanGo(int x, int y, int sideX, int sideY, bool swims) => sideX == 0 || sideY == 0
        ? CanStep(x, y, sideX, sideY, swims)
        : CanStep(x, y, 0, sideY, swims) && CanStep(x, y + sideY, sideX, 0, swims)
            || CanStep(x, y, sideX, 0, swims) && CanStep(x + sideX, y, 0, sideY, swims);

    private bool CanStep(int x, int y, int sideX, int sideY, bool swims)
    {
        if (sideX < 0 || sideY < 0)
            (x, y) = (x + sideX, y + sideY);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height && (passable[y * Across + x] & BitsOf(sideX != 0 ? ToRight : ToAbove, swims)) != 0;
    }

    private static int BitsOf(byte side, bool swims) => swims ? side | side >> SwimShift : side;

    private int? IndexOf(Vector3 position)
    {
        int x = (int)MathF.Floor((position.X - corner.X) / Square), y = (int)MathF.Floor((position.Z - corner.Y) / Square);
        return x >= 0 && y >= 0 && x < Across && y < sheet.Height ? y * Across + x : null;
    }

    private Vector2 PositionOf(int i) => corner + new Vector2(i % Across + 0.5f, i / Across + 0.5f) * Square;
}
