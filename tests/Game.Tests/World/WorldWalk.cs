using System.Numerics;

namespace Game.Tests;

/// <summary>
/// Walks over a whole world at once: from the hero's first place to every neighbour that he could step, climb, swim or ride to.
/// The world is the real one, with its land, walls and gates; quests are done one after another.
/// </summary>
internal sealed class WorldWalk
{
    private const float Step = 2, Steepest = 50, Wading = 1.1f;

    /// <summary>So near to a place counts as there.</summary>
    private const float Arm = 3;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable), walls = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);
    private readonly Terrain land;
    private readonly int across, along;
    private readonly Vector2 corner;
    private readonly float[] heights;

    /// <summary>Where he swims, or the ground.</summary>
    private readonly float[] surfaces;
    private readonly bool[] isReached, isClimbed, isSteep, isDeadly;

    public WorldWalk(string world, Vector3 start, int heroLevel = 100)
    {
        Workbench.Open();
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var made = SceneObject.Create("Start");
        made.Active = false;
        made.Transform.Position = start;
        var game = made.Add<TestGround>();
        (game.opensWorld, game.withLanding, game.heroLevel, game.questsDone) = (world, false, heroLevel, -1);
        made.Active = true;
        // He has to find his gear.
        var saved = ST.SaveManager.playerWorldData;
        saved.climbUnlocked = saved.ropeSlideUnlocked = saved.swimUnlocked = false;
        GameLoop.Step(0.1);
        GameLoop.Step(0.1);
        Start = start;
        land = Scene.FindFirst<Terrain>()!;
        corner = land.Middle - land.Size / 2;
        (across, along) = ((int)(land.Size.X / Step), (int)(land.Size.Y / Step));
        (heights, surfaces) = (new float[across * along], new float[across * along]);
        (isReached, isClimbed, isSteep, isDeadly) = (new bool[across * along], new bool[across * along], new bool[across * along], new bool[across * along]);
        for (int i = 0; i < heights.Length; i++)
        {
            var place = PlaceOf(i);
            bool isHit = Physics.RayCast(place.WithY(58), -Vector3.UnitY, out var top, 120, ground, triggers: false);
            heights[i] = isHit ? top.Point.Y : float.NaN;
            surfaces[i] = Physics.RayCast(place.WithY(58), -Vector3.UnitY, out var water, 120, LayerMask.Of(Layer.Water))
                ? MathF.Max(heights[i], water.Point.Y - 0.5f)
                : heights[i];
            isClimbed[i] = isHit && top.Layer == Layer.Climbable;
            isSteep[i] = isHit && Vectors.Angle(top.Normal, Vector3.UnitY) > Steepest;
            if (Physics.CheckSphere(place.WithY(heights[i]), 0.1f, LayerMask.Of(Layer.FallToDeath)))
            {
                heights[i] = surfaces[i] = float.NaN;
                isDeadly[i] = true;
            }
        }
    }

    public Vector3 Start { get; }

    /// <summary>What the hero has found on his way.</summary>
    public bool CanClimb { get; set; }

    public bool CanRide { get; set; }

    public bool CanSwim { get; set; }

    /// <summary>How many places he has reached.</summary>
    public int Count => isReached.Count(static each => each);

    public Vector3 PlaceOf(int i) => new(corner.X + (i % across + 0.5f) * Step, 0, corner.Y + (i / across + 0.5f) * Step);

    /// <summary>Goes on from everywhere he has been, through whatever has opened since.</summary>
    public void GoOn()
    {
        var open = new Queue<int>(Enumerable.Range(0, isReached.Length).Where(i => isReached[i]));
        Reach(open, Start);
        int reached;
        do
        {
            reached = open.Count;
            while (open.TryDequeue(out int from))
                foreach (int side in (ReadOnlySpan<int>)[-1, 1, -across, across])
                    if (from + side is var to && to >= 0 && to < heights.Length && !isReached[to] && CanStep(from, to))
                    {
                        isReached[to] = true;
                        open.Enqueue(to);
                    }
            Ride(open);
        }
        while (open.Count > 0);
    }

    private void Reach(Queue<int> open, Vector3 place)
    {
        if (IndexOf(place) is { } i && !isReached[i])
        {
            isReached[i] = true;
            open.Enqueue(i);
        }
    }

    private int? IndexOf(Vector3 place)
    {
        int x = (int)MathF.Floor((place.X - corner.X) / Step), z = (int)MathF.Floor((place.Z - corner.Y) / Step);
        return x >= 0 && z >= 0 && x < across && z < along ? z * across + x : null;
    }

    private bool CanStep(int from, int to)
    {
        float rise = CanSwim ? surfaces[to] - surfaces[from] : heights[to] - heights[from];
        if (float.IsNaN(rise) || (rise > Step * MathF.Tan(Steepest * MathF.PI / 180) || rise > 0 && isSteep[to]) && !(CanClimb && isClimbed[to]))
            return false;
        var place = PlaceOf(to).WithY(CanSwim ? surfaces[to] : heights[to]);
        // A rail holds him, however deep it goes down behind it.
        if (Physics.CheckSphere(place.WithY(MathF.Max(surfaces[from], surfaces[to]) + 1), 0.45f, walls, triggers: false))
            return false;
        return CanSwim || !IsDeep(place);
    }

    /// <summary>Whoever stands there could not wade any more.</summary>
    private static bool IsDeep(Vector3 bed) => Physics.CheckSphere(bed + new Vector3(0, Wading + 0.1f, 0), 0.05f, LayerMask.Of(Layer.Water));

    /// <summary>Where he drowns who goes straight from one place to another.</summary>
    public static Vector3? DepthBetween(Vector3 from, Vector3 to)
    {
        for (float part = 0; part <= 1; part += 0.1f)
            if (Physics.RayCast(Vector3.Lerp(from, to, part) + Vector3.UnitY * 20, -Vector3.UnitY, out var bed, 60, ground, triggers: false) && IsDeep(bed.Point))
                return bed.Point;
        return null;
    }

    /// <summary>Ropes, rails, doors and launch pads that begin where he has been.</summary>
    private void Ride(Queue<int> open)
    {
        if (CanRide)
            foreach (var end in Scene.FindAll<ZiplineController>())
                if (Has(end.Transform.Position) && end.ziplineRope.path is [var first, .., var last])
                    Reach(open, (end.startingPositionOnZipline <= 0.5f ? first : last).Position);
        foreach (var cart in Scene.FindAll<CartPointerController>())
            if (Has(cart.Transform.Position) && cart.Transform.Parent?.Object.GetInParents<CartRailController>()?.railPoints is [var first, .., var last])
            {
                Reach(open, first.Position);
                Reach(open, last.Position);
            }
        foreach (var door in Scene.FindAll<WorldPortalController>())
            if (!door.isPortalBetweenWorlds && Has(door.Transform.Position))
                Reach(open, door.portalDestination.OrNull()?.Position ?? door.portalDestinationPosition);
        foreach (var pad in Scene.FindAll<BoxCollider>().Where(pad => pad.Object.Tag == "PlayerLauncher" && Has(pad.Transform.Position)))
            for (int i = 0; i < heights.Length; i++)
                if (heights[i] - pad.Transform.Position.Y is > 2 and < 13 && Vector3.Distance(PlaceOf(i), pad.Transform.Position.WithY(0)) < 12)
                    Reach(open, PlaceOf(i));
    }

    /// <summary>Whether he can come to a place.</summary>
    public bool Has(Vector3 place, float reach = Arm)
    {
        for (float x = -reach; x <= reach; x++)
            for (float z = -reach; z <= reach; z++)
                if (IndexOf(place + new Vector3(x, 0, z)) is { } i && isReached[i] && MathF.Abs(heights[i] - place.Y) < Arm)
                    return true;
        return false;
    }

    /// <summary>Places at the very end of the land that he has come to: there he would fall out of the world.</summary>
    public IEnumerable<Vector3> Ends() => Enumerable.Range(0, isReached.Length)
        .Where(i => isReached[i] && (i % across is var x && (x < 2 || x > across - 3) || i / across is var z && (z < 2 || z > along - 3))).Select(PlaceOf);

    /// <summary>Places from which the next step would be his last, and nothing holds him back.</summary>
    public IEnumerable<Vector3> Brinks() => Enumerable.Range(across, isReached.Length - 2 * across)
        .Where(i => isReached[i] && new[] { -1, 1, -across, across }.Any(side =>
            isDeadly[i + side] && !Physics.RayCast(PlaceOf(i).WithY(heights[i] + 1), PlaceOf(i + side) - PlaceOf(i), out _, Step, walls, triggers: false)))
        .Select(i => PlaceOf(i).WithY(heights[i]));

    /// <summary>Where somebody falls who squeezes through every gap around a place.</summary>
    public static Vector3? LeakAt(Vector3 place)
    {
        const float step = 0.5f, reach = 9, fall = 4;
        var seen = new HashSet<(int, int)> { default };
        var open = new Queue<(int X, int Z, float Y)>([(0, 0, place.Y)]);
        while (open.TryDequeue(out var at))
            foreach (var (x, z) in ((int, int)[])[(at.X + 1, at.Z), (at.X - 1, at.Z), (at.X, at.Z + 1), (at.X, at.Z - 1)])
            {
                var there = (place + new Vector3(x, 0, z) * step).WithY(at.Y);
                if (new Vector2(x, z).Length() * step > reach || !seen.Add((x, z)) || Physics.CheckSphere(there + Vector3.UnitY, 0.45f, walls, triggers: false))
                    continue;
                if (!Physics.RayCast(there + Vector3.UnitY * 2, -Vector3.UnitY, out var land, 2 + fall, ground, triggers: false)
                    || land.Point.Y < place.Y - fall)
                    return there;
                open.Enqueue((x, z, land.Point.Y));
            }
        return null;
    }

    /// <summary>Where a blow would push him in between three things that grow near him, and he would hardly get out again.</summary>
    public static IEnumerable<string> Traps()
    {
        // Half of how wide a gap must be for a blow to push him through, and so wide that he also walks out.
        const float narrowest = 0.2f, widest = 0.29f, spare = 0.01f;
        var things = Scene.FindAll<CapsuleCollider>().Where(static thing => thing.Transform.Parent?.Object.Name == "Growth")
            .Select(static thing => new Thing(thing.Object.Name, thing.Bounds.Center.Flat(), thing.Bounds.Size.X / 2)).ToArray();
        for (int i = 0; i < things.Length; i++)
        {
            var first = things[i];
            var near = things[(i + 1)..].Where(other => first.GapTo(other) < widest).ToArray();
            for (int k = 0; k < near.Length; k++)
                foreach (var third in near[(k + 1)..])
                {
                    var second = near[k];
                    float gap = MathF.Max(second.GapTo(third), MathF.Max(first.GapTo(second), first.GapTo(third)));
                    if (gap is < narrowest or > widest)
                        continue;
                    Thing[] around = [first, second, third];
                    var middle = (first.Place + second.Place + third.Place) / 3;
                    // To where he has most room.
                    for (float step = 0.1f; step > 0.001f; step *= 0.9f)
                        middle += (middle - around.MinBy(thing => thing.RoomAt(middle)).Place).Unit() * step;
                    if (around.Min(thing => thing.RoomAt(middle)) > gap + spare)
                        yield return $"He is caught between {first.Name}, {second.Name} and {third.Name} at {middle:N1}.";
                }
        }
    }

    /// <summary>Something solid, seen from above.</summary>
    private readonly record struct Thing(string Name, Vector3 Place, float Radius)
    {
        public float RoomAt(Vector3 place) => Vector3.Distance(Place, place) - Radius;

        public float GapTo(Thing other) => (RoomAt(other.Place) - other.Radius) / 2;
    }

    /// <summary>Picks up the gear that lies where he has been and goes on with it, and solves the puzzles whose keys he has.</summary>
    public void LookAround()
    {
        bool hasNew = false;
        foreach (var find in Scene.FindAll<WorldPickUpObjectController>())
            if (!find.disabled && Has(find.Transform.Position))
                hasNew |= find.OnPickUpMethodName switch
                {
                    "OnClimbingGearPickUp" when !CanClimb => CanClimb = true,
                    "OnZiplineGearPickUp" when !CanRide => CanRide = true,
                    "OnSwimGearPickUp" when !CanSwim => CanSwim = true,
                    _ => false,
                };
        if (hasNew)
            GoOn();
        foreach (var puzzle in Scene.FindAll<WorldPuzzleController>())
            if (Has(puzzle.Transform.Position)
                && Scene.FindAll<WorldPickUpObjectController>().Exists(key => key.uniqueID == puzzle.requiredKeyUniqueId && Has(key.Transform.Position)))
                puzzle.SetState(PuzzleState.Completed, triggerSave: false);
    }

    /// <summary>The quest has been taken: what it brings into the world is there.</summary>
    public void Take(Quest quest)
    {
        Saved.activeQuests.Add(quest);
        Listen();
    }

    /// <summary>The quest is done: what it bars opens.</summary>
    public static void Finish(Quest quest) => Complete(quest.id);

    /// <summary>Everything that the world does when a quest is done.</summary>
    public static void Complete(int quest)
    {
        Saved.activeQuests.RemoveAll(active => active.id == quest);
        ST.QuestManager.SetQuestCompleted(quest);
        foreach (var blocker in Scene.FindAll<ConditionalPathBlocker>())
            blocker.CheckCondition();
        foreach (var enabler in Scene.FindAll<ConditionalEnabler>())
            enabler.CheckCondition();
        Listen();
    }

    private static PlayerQuestSaveData Saved => ST.QuestManager.GetPlayerQuestSaveData();

    /// <summary>Turns the lever that an objective names, if it does, and goes on.</summary>
    public void Turn(QuestObjective objective)
    {
        if (objective.type != QuestObjectiveType.Interact
            || Scene.FindAll<WorldInteractableObjectController>().Find(lever => lever.uniqueID == objective.targetItemName) is not { } lever)
            return;
        foreach (var moved in lever.onInteractSettings.onInteractAnimations)
            moved.Play(true);
        for (int i = 0; i < 20; i++)
            GameLoop.Step(0.25);
        GoOn();
    }

    /// <summary>Lets all things look at the quests again.</summary>
    public static void Listen()
    {
        foreach (var listener in Scene.FindAll<QuestListener>())
        {
            listener.Enabled = false;
            listener.Enabled = true;
        }
        GameLoop.Step(0.1);
    }
}
