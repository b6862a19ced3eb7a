using System.Numerics;

namespace Game.Tests;

/// <summary>
/// Finds everything that the hero can reach in a world. Starting at his first position, it adds all neighboring squares to which he can walk, climb, swim or
/// ride. It uses the real world with its terrain, walls and gates. Quests are completed one after the other.
/// </summary>
internal sealed class WorldWalk
{
    /// <summary>Side length of a square, maximum slope in degrees that the hero can walk up, and maximum depth of water in which he can wade.</summary>
    private const float Step = 2, MaxSlope = 50, MaxWadingDepth = 1.1f;

    /// <summary>Distance and height difference within which the hero has reached a place.</summary>
    private const float DefaultRange = 3;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable), walls = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);
    private readonly Terrain terrain;
    private readonly int columns, rows;
    private readonly Vector2 corner;
    private readonly float[] heights;

    /// <summary>For each square: the height at which the hero swims, or the height of the ground if there is no deep water.</summary>
    private readonly float[] surfaces;
    private readonly bool[] isReached, isClimbed, isSteep, isDeadly;

    public WorldWalk(string world, Vector3 start, int heroLevel = 100)
    {
        TestGame.Reset();
        Log.Clear();
        Rng.Seed(3);
        var created = SceneObject.Create("Start");
        created.Active = false;
        created.Transform.Position = start;
        var game = created.Add<TestGround>();
        game.opensWorld = world;
        game.withLanding = false;
        game.heroLevel = heroLevel;
        game.questsDone = -1;
        created.Active = true;
        GameLoop.Step(0.1);
        GameLoop.Step(0.1);
        Start = start;
        terrain = Scene.FindFirst<Terrain>()!;
        corner = terrain.Middle - terrain.Size / 2;
        columns = (int)(terrain.Size.X / Step);
        rows = (int)(terrain.Size.Y / Step);
        heights = new float[columns * rows];
        surfaces = new float[columns * rows];
        isReached = new bool[columns * rows];
        isClimbed = new bool[columns * rows];
        isSteep = new bool[columns * rows];
        isDeadly = new bool[columns * rows];
        for (int i = 0; i < heights.Length; i++)
        {
            var position = PositionOf(i);
            bool isHit = Physics.RayCast(position.WithY(58), -Vector3.UnitY, out var top, 120, ground, triggers: false);
            heights[i] = isHit ? top.Point.Y : float.NaN;
            surfaces[i] = Physics.RayCast(position.WithY(58), -Vector3.UnitY, out var water, 120, LayerMask.Of(Layer.Water))
                ? MathF.Max(heights[i], water.Point.Y - 0.5f)
                : heights[i];
            isClimbed[i] = isHit && top.Layer == Layer.Climbable;
            isSteep[i] = isHit && Vectors.Angle(top.Normal, Vector3.UnitY) > MaxSlope;
            if (Physics.CheckSphere(position.WithY(heights[i]), 0.1f, LayerMask.Of(Layer.FallToDeath)))
            {
                heights[i] = surfaces[i] = float.NaN;
                isDeadly[i] = true;
            }
        }
    }

    public Vector3 Start { get; }

    // Which gear the hero has found.
    public bool CanClimb { get; set; }

    public bool CanRide { get; set; }

    public bool CanSwim { get; set; }

    /// <summary>Number of squares that the hero has reached.</summary>
    public int Count => isReached.Count(static each => each);

    public Vector3 PositionOf(int i) => new(corner.X + (i % columns + 0.5f) * Step, 0, corner.Y + (i / columns + 0.5f) * Step);

    /// <summary>Continues from all squares that the hero has reached. Call this again when a new path has opened.</summary>
    public void Explore()
    {
        var open = new Queue<int>(Enumerable.Range(0, isReached.Length).Where(i => isReached[i]));
        AddReached(open, Start);
        int reached;
        do
        {
            reached = open.Count;
            while (open.TryDequeue(out int from))
                foreach (int side in (ReadOnlySpan<int>)[-1, 1, -columns, columns])
                    if (from + side is var to && to >= 0 && to < heights.Length && !isReached[to] && CanStep(from, to))
                    {
                        isReached[to] = true;
                        open.Enqueue(to);
                    }
            Ride(open);
        }
        while (open.Count > 0);
    }

    private void AddReached(Queue<int> open, Vector3 position)
    {
        if (IndexOf(position) is { } i && !isReached[i])
        {
            isReached[i] = true;
            open.Enqueue(i);
        }
    }

    private int? IndexOf(Vector3 position)
    {
        int x = (int)MathF.Floor((position.X - corner.X) / Step), z = (int)MathF.Floor((position.Z - corner.Y) / Step);
        return x >= 0 && z >= 0 && x < columns && z < rows ? z * columns + x : null;
    }

    private bool CanStep(int from, int to)
    {
        float rise = CanSwim ? surfaces[to] - surfaces[from] : heights[to] - heights[from];
        if (float.IsNaN(rise) || (rise > Step * MathF.Tan(MaxSlope * MathF.PI / 180) || rise > 0 && isSteep[to]) && !(CanClimb && isClimbed[to]))
            return false;
        var position = PositionOf(to).WithY(CanSwim ? surfaces[to] : heights[to]);
        // Check at the height of the higher square. Otherwise a railing wouldn't stop the hero if the ground behind it is much lower.
        if (Physics.CheckSphere(position.WithY(MathF.Max(surfaces[from], surfaces[to]) + 1), 0.45f, walls, triggers: false))
            return false;
        return CanSwim || !IsDeep(position);
    }

    /// <summary>Returns whether the water above a point on the ground is too deep for wading.</summary>
    private static bool IsDeep(Vector3 bed) => Physics.CheckSphere(bed + new Vector3(0, MaxWadingDepth + 0.1f, 0), 0.05f, LayerMask.Of(Layer.Water));

    /// <summary>Returns the first point at which the hero would drown on the straight line between two places, or null if there is none.</summary>
    public static Vector3? FindDeepWaterBetween(Vector3 from, Vector3 to)
    {
        for (float progress = 0; progress <= 1; progress += 0.1f)
            if (Physics.RayCast(Vector3.Lerp(from, to, progress) + Vector3.UnitY * 20, -Vector3.UnitY, out var bed, 60, ground, triggers: false)
                && IsDeep(bed.Point))
                return bed.Point;
        return null;
    }

    /// <summary>Adds the ends of all ropes, rails, portals and launch pads that start at places the hero has reached.</summary>
    private void Ride(Queue<int> open)
    {
        if (CanRide)
            foreach (var end in Scene.FindAll<ZiplineController>())
                if (CanReach(end.Transform.Position) && end.ziplineRope.path is [var first, .., var last])
                    AddReached(open, (end.startingPositionOnZipline <= 0.5f ? first : last).Position);
        foreach (var cart in Scene.FindAll<CartPointerController>())
            if (CanReach(cart.Transform.Position) && cart.Transform.Parent?.Object.GetInParents<CartRailController>()?.railPoints is [var first, .., var last])
            {
                AddReached(open, first.Position);
                AddReached(open, last.Position);
            }
        foreach (var door in Scene.FindAll<WorldPortalController>())
            if (!door.isPortalBetweenWorlds && CanReach(door.Transform.Position))
                AddReached(open, door.portalDestination.OrNull()?.Position ?? door.portalDestinationPosition);
        foreach (var pad in Scene.FindAll<BoxCollider>().Where(pad => pad.Object.Tag == "PlayerLauncher" && CanReach(pad.Transform.Position)))
            for (int i = 0; i < heights.Length; i++)
                if (heights[i] - pad.Transform.Position.Y is > 2 and < 13 && Vector3.Distance(PositionOf(i), pad.Transform.Position.WithY(0)) < 12)
                    AddReached(open, PositionOf(i));
    }

    /// <summary>Returns whether the hero can reach a place.</summary>
    public bool CanReach(Vector3 position, float range = DefaultRange)
    {
        for (float x = -range; x <= range; x++)
            for (float z = -range; z <= range; z++)
                if (IndexOf(position + new Vector3(x, 0, z)) is { } i && isReached[i] && MathF.Abs(heights[i] - position.Y) < DefaultRange)
                    return true;
        return false;
    }

    /// <summary>Returns the places at the edge of the terrain that the hero can reach. He would fall out of the world there.</summary>
    public IEnumerable<Vector3> FindReachedMapEdges() => Enumerable.Range(0, isReached.Length)
        .Where(i => isReached[i] && (i % columns is var x && (x < 2 || x > columns - 3) || i / columns is var z && (z < 2 || z > rows - 3))).Select(PositionOf);

    /// <summary>Returns the places that the hero can reach next to a deadly drop, without a wall in between.</summary>
    public IEnumerable<Vector3> FindReachedDrops() => Enumerable.Range(columns, isReached.Length - 2 * columns)
        .Where(i => isReached[i] && new[] { -1, 1, -columns, columns }.Any(side =>
            isDeadly[i + side]
            && !Physics.RayCast(PositionOf(i).WithY(heights[i] + 1), PositionOf(i + side) - PositionOf(i), out _, Step, walls, triggers: false)))
        .Select(i => PositionOf(i).WithY(heights[i]));

    /// <summary>Returns where the hero would fall if he went through a gap near a place, or null if there is no such gap.</summary>
    public static Vector3? FindFallBehindGap(Vector3 position)
    {
        const float step = 0.5f, range = 9, minFall = 4;
        var seen = new HashSet<(int, int)> { default };
        var open = new Queue<(int X, int Z, float Y)>([(0, 0, position.Y)]);
        while (open.TryDequeue(out var at))
            foreach (var (x, z) in ((int, int)[])[(at.X + 1, at.Z), (at.X - 1, at.Z), (at.X, at.Z + 1), (at.X, at.Z - 1)])
            {
                var there = (position + new Vector3(x, 0, z) * step).WithY(at.Y);
                if (new Vector2(x, z).Length() * step > range || !seen.Add((x, z)) || Physics.CheckSphere(there + Vector3.UnitY, 0.45f, walls, triggers: false))
                    continue;
                if (!Physics.RayCast(there + Vector3.UnitY * 2, -Vector3.UnitY, out var hit, 2 + minFall, ground, triggers: false)
                    || hit.Point.Y < position.Y - minFall)
                    return there;
                open.Enqueue((x, z, hit.Point.Y));
            }
        return null;
    }

    /// <summary>Finds places between three plants or rocks into which a hit can push the hero, but which he can hardly leave again.</summary>
    public static IEnumerable<string> FindTightSpots()
    {
        // Half the width of the narrowest gap through which a hit can push the hero, and of the narrowest gap through which he can also walk.
        const float halfPushGap = 0.2f, halfWalkGap = 0.29f, spare = 0.01f;
        var things = Scene.FindAll<CapsuleCollider>().Where(static thing => thing.Transform.Parent?.Object.Name == "Growth")
            .Select(static thing => new Thing(thing.Object.Name, thing.Bounds.Center.Flat(), thing.Bounds.Size.X / 2)).ToArray();
        for (int i = 0; i < things.Length; i++)
        {
            var first = things[i];
            var near = things[(i + 1)..].Where(other => first.GapTo(other) < halfWalkGap).ToArray();
            for (int k = 0; k < near.Length; k++)
                foreach (var third in near[(k + 1)..])
                {
                    var second = near[k];
                    float gap = MathF.Max(second.GapTo(third), MathF.Max(first.GapTo(second), first.GapTo(third)));
                    if (gap is < halfPushGap or > halfWalkGap)
                        continue;
                    Thing[] around = [first, second, third];
                    var middle = (first.Position + second.Position + third.Position) / 3;
                    // Move to the point with the most space.
                    for (float step = 0.1f; step > 0.001f; step *= 0.9f)
                        middle += (middle - around.MinBy(thing => thing.SpaceAt(middle)).Position).Unit() * step;
                    if (around.Min(thing => thing.SpaceAt(middle)) > gap + spare)
                        yield return $"The hero can get stuck between {first.Name}, {second.Name} and {third.Name} at {middle:N1}.";
                }
        }
    }

    /// <summary>A solid object, seen from above.</summary>
    private readonly record struct Thing(string Name, Vector3 Position, float Radius)
    {
        public float SpaceAt(Vector3 position) => Vector3.Distance(Position, position) - Radius;

        public float GapTo(Thing other) => (SpaceAt(other.Position) - other.Radius) / 2;
    }

    /// <summary>Picks up all gear that the hero can reach, explores further with it, and solves the puzzles whose keys he can reach.</summary>
    public void CollectGear()
    {
        bool hasNew = false;
        foreach (var pickUp in Scene.FindAll<WorldPickUpObjectController>())
            if (!pickUp.disabled && CanReach(pickUp.Transform.Position))
                hasNew |= pickUp.OnPickUpMethodName switch
                {
                    "OnClimbingGearPickUp" when !CanClimb => CanClimb = true,
                    "OnZiplineGearPickUp" when !CanRide => CanRide = true,
                    "OnSwimGearPickUp" when !CanSwim => CanSwim = true,
                    _ => false,
                };
        if (hasNew)
            Explore();
        foreach (var puzzle in Scene.FindAll<WorldPuzzleController>())
            if (CanReach(puzzle.Transform.Position)
                && Scene.FindAll<WorldPickUpObjectController>().Exists(key => key.uniqueID == puzzle.requiredKeyUniqueId && CanReach(key.Transform.Position)))
                puzzle.SetState(PuzzleState.Completed, triggerSave: false);
    }

    /// <summary>Starts a quest, so that its objects appear in the world.</summary>
    public void StartQuest(Quest quest)
    {
        Saved.activeQuests.Add(quest);
        RefreshListeners();
    }

    /// <summary>Completes a quest, which opens the paths that it blocks.</summary>
    public static void CompleteQuest(Quest quest) => CompleteQuest(quest.id);

    /// <summary>Completes a quest and updates everything in the world that depends on it.</summary>
    public static void CompleteQuest(int quest)
    {
        Saved.activeQuests.RemoveAll(active => active.id == quest);
        ST.QuestManager.SetQuestCompleted(quest);
        foreach (var blocker in Scene.FindAll<ConditionalPathBlocker>())
            blocker.CheckCondition();
        foreach (var enabler in Scene.FindAll<ConditionalEnabler>())
            enabler.CheckCondition();
        RefreshListeners();
    }

    private static PlayerQuestSaveData Saved => ST.QuestManager.GetPlayerQuestSaveData();

    /// <summary>Pulls the lever that an objective requires, if there is one, and explores the places that this opens.</summary>
    public void PullLever(QuestObjective objective)
    {
        if (objective.type != QuestObjectiveType.Interact
            || Scene.FindAll<WorldInteractableObjectController>().Find(lever => lever.uniqueID == objective.targetItemName) is not { } lever)
            return;
        foreach (var moved in lever.onInteractSettings.onInteractAnimations)
            moved.Play(true);
        for (int i = 0; i < 20; i++)
            GameLoop.Step(0.25);
        Explore();
    }

    /// <summary>Lets all objects check the state of their quests again.</summary>
    public static void RefreshListeners()
    {
        foreach (var listener in Scene.FindAll<QuestListener>())
        {
            listener.Enabled = false;
            listener.Enabled = true;
        }
        GameLoop.Step(0.1);
    }
}
