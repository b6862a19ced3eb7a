using System.Globalization;

namespace Autopilot;

// Walking as players do: where the arrows lead, and around whatever is in the way.
internal sealed partial class Pilot
{
    /// <summary>Distance within which the player sees his goal and no longer needs an arrow, and distance at which he stops.</summary>
    private const float GoalInSight = 12, ArrivalDistance = 1.5f;

    /// <summary>Factor by which roads are longer than the direct distance.</summary>
    private const float RoadLength = 1.3f;

    /// <summary>Seconds without getting anywhere after which the hero tries to walk around an obstacle, counts as lost, and is moved to his goal.</summary>
    private const double AsideAfter = 8, LostAfter = 60, GiveUpAfter = 300;

    /// <summary>Seconds that the hero waits at his goal before he steps closer, and before he steps back and comes again.</summary>
    private const double PatienceSeconds = 3, ReturnAfter = 10;

    /// <summary>
    /// Seconds without progress in any task after which the hero counts as lost, even if he walks to new places and defeats enemies all the time. If he has
    /// already reached the place of his task, the autopilot skips the task.
    /// </summary>
    private const double MaxTaskSeconds = 900;

    /// <summary>Whether the hero dies after each task, to test the ways back.</summary>
    public bool IsMortal { get; init; }

    /// <summary>Where the hero should go, or null if he should stand still.</summary>
    private Vector3? goalPosition;

    /// <summary>Squares that the hero has walked through since he began his task or died. Reaching new ones counts as getting somewhere.</summary>
    private readonly HashSet<(int, int, int)> visitedSquares = [];

    private string currentTasks = "";
    private long currentAmount;
    private double lastTaskProgress, lastProgress, arrivalTime, asideUntil;
    private int asideCount;
    private Vector3 aside, earlierPosition;

    /// <summary>The goal that the hero was last steered to, or the ride to which the arrow led on the way there.</summary>
    private Vector3 lastGoal;

    /// <summary>Where the hero's current ride started, and the goal that he had then. Null if he isn't riding.</summary>
    private (Vector3 Start, Vector3 Goal)? ride;

    /// <summary>Where the hero got lost, or null if he isn't lost.</summary>
    private Vector3? lostPosition;

    /// <summary>
    /// Game time at which the hero last visited a pack or another place, or gave up on reaching it, by position. The objects themselves can't be the keys,
    /// because they are created again with their world.
    /// </summary>
    private readonly Dictionary<Vector3, double> visits = [];

    /// <summary>The place that the hero is approaching, and the game time at which he set out for it.</summary>
    private (Vector3 Position, double Since) destination;

    private void Steer()
    {
        if (goalPosition is not { } goal || !Hero.CanOperate || Hero.IsCarried)
        {
            Hold(default);
            return;
        }
        lastGoal = goal;
        bool isInWorld = Hub.gameMode == GameMode.OpenWorld;
        if (isInWorld && (IsTeleporting && TravelFar(goal) || GiveUp(goal)))
            return;
        if (Time.Now < asideUntil)
        {
            Hold(aside);
            return;
        }
        float distance = (goal - Here).Flat().Length();
        bool isThere = distance <= ArrivalDistance && MathF.Abs(goal.Y - Here.Y) <= HeightOfFloor;
        if (!isThere || opponent is not null || Hub.professionController.PerformingAction)
            arrivalTime = Time.Now;
        // Ropes, carts and prompts only react to a hero who comes to them, not to one who is already there.
        if (Time.Now - arrivalTime > ReturnAfter)
        {
            aside = -Hero.Transform.Forward;
            asideUntil = Time.Now + 1;
            arrivalTime = Time.Now;
        }
        // If nothing happens, the hero steps closer.
        if (isThere && (distance < 0.3f || opponent is null && Time.Now - arrivalTime < PatienceSeconds))
        {
            Hold(default);
            return;
        }
        var corner = isInWorld && opponent is null ? NextCorner(goal) : goal;
        if (RideStart.open.Exists(ride => (ride.Transform.Position - corner).Flat().Length() < 1))
            lastGoal = corner;
        var direction = (corner - Here).Flat();
        if (Time.Frame % (session.FramesPerSecond * 3 / 2) == 0 && opponent is null && direction != default)
            TryAside(direction.Unit());
        Hold(direction);
    }

    /// <summary>Returns the position of an object. Records the visit when the hero has arrived, or when he hasn't been able to get there in time.</summary>
    private Vector3 Approach(Component thing, double timeout, float range = 0)
    {
        var position = thing.Transform.Position;
        if (destination.Position != position)
            destination = (position, Time.Now);
        if (Vector3.Distance(position, Here) < range || Time.Now - destination.Since > timeout)
            visits[position] = Time.Now;
        return position;
    }

    /// <summary>Returns whether the hero has visited an object, or given up on reaching it, within the last seconds.</summary>
    private bool WasVisited(Component thing, double seconds) =>
        visits.TryGetValue(thing.Transform.Position, out double time) && Time.Now - time < seconds;

    /// <summary>A player who doesn't get past an obstacle tries left and right, each time a little farther back and for longer.</summary>
    private void TryAside(Vector3 direction)
    {
        bool stands = Vector3.Distance(Here, earlierPosition) < 1.5f,
            circles = Hub.gameMode == GameMode.OpenWorld && !Hero.inCombat && Time.Now - lastProgress > AsideAfter;
        // A hero who gathers resources stands still, but isn't stuck.
        earlierPosition = Hub.professionController.PerformingAction ? default : Here;
        if (!stands && !circles || Time.Now < asideUntil + 1.5)
            return;
        float angle = Math.Min(90 + asideCount++ / 2 * 30, 150);
        aside = Vector3.Transform(direction, Rotations.Yaw(asideCount % 2 == 1 ? -angle : angle));
        asideUntil = Time.Now + Math.Min(0.5 + asideCount / 2, 12);
    }

    private void Hold(Vector3 direction)
    {
        const float step = MathF.PI / 4;
        var camera = GameCamera.World!.Transform;
        Vector2 stick = direction == default
            ? default
            : new(Vector3.Dot(direction, camera.Right.Flat().Unit()), Vector3.Dot(direction, camera.Forward.Flat().Unit()));
        if (HasKeyboard && stick != default)
        {
            var (sin, cos) = MathF.SinCos(MathF.Round(MathF.Atan2(stick.Y, stick.X) / step) * step);
            stick = new(cos, sin);
        }
        TestInput.HoldStick(stick);
    }

    /// <summary>Returns the first corner on the way to a place, which is where an arrow to this place points.</summary>
    private static Vector3 NextCorner(Vector3 position)
    {
        if (ST.MapManager.OrNull()?.GetActiveMapData().OrNull()?.ways is not { } ways)
            return position;
        // The game calculates ways in the background. It runs so fast here that the hero would otherwise walk far in the wrong direction.
        for (int i = 0; i < 2000; i++)
        {
            var corner = ways.Toward(Here, position);
            if (ways.Knows(position))
                return corner;
            Thread.Sleep(1);
        }
        return position;
    }

    /// <summary>Notes where the hero gets lost and for how long. Call this for each decision.</summary>
    private void WatchProgress()
    {
        const int square = 4;
        string now = DescribeTasks();
        long amount = Quests.GetPlayerQuestSaveData().activeQuests.Sum(static quest => quest.objectives.Sum(static task => (long)task.activeAmount));
        if (now != currentTasks || amount != currentAmount)
        {
            bool dies = IsMortal && now != currentTasks && currentTasks.Length > 0;
            currentTasks = now;
            currentAmount = amount;
            lastTaskProgress = Time.Now;
            CountAsProgress();
            visitedSquares.Clear();
            if (dies)
                Hero.InstantDeath();
            return;
        }
        WatchRides();
        bool isBusy = Hub.gameMode != GameMode.OpenWorld || Hero.IsCarried || opponent is not null || Hub.professionController.PerformingAction;
        bool isNew = visitedSquares.Add(((int)MathF.Floor(Here.X / square), (int)MathF.Floor(Here.Y / square), (int)MathF.Floor(Here.Z / square)));
        if ((isBusy || isNew) && Time.Now - lastTaskProgress < MaxTaskSeconds)
            CountAsProgress();
        else if (Time.Now - lastProgress > LostAfter && lostPosition is null)
        {
            lostPosition = Here;
            if (ReportInterval > 0)
                Console.WriteLine("Lost: " + Describe());
        }
    }

    /// <summary>Notes ropes and carts that take the hero away from his goal, because he came too close to them.</summary>
    private void WatchRides()
    {
        if (Hero.IsCarried)
            ride ??= (Here, lastGoal);
        else if (ride is var (start, goal))
        {
            // If the arrow has led the hero to the ride, he wanted it.
            if (Vector3.Distance(start, goal) > GoalInSight && Vector3.Distance(Here, goal) > Vector3.Distance(start, goal))
                AddProblem(string.Create(CultureInfo.InvariantCulture, $"carried away from ({start.X:N0}, {start.Z:N0})"));
            ride = null;
        }
    }

    /// <summary>Call this whenever the hero gets somewhere. If he was lost, notes where and for how long.</summary>
    private void CountAsProgress()
    {
        if (lostPosition is { } position)
            AddProblem(string.Create(CultureInfo.InvariantCulture, $"lost at ({position.X:N0}, {position.Z:N0}) for {Time.Now - lastProgress:N0} s"));
        lostPosition = null;
        lastProgress = Time.Now;
        asideCount = 0;
        asideUntil = 0;
    }

    /// <summary>Moves the hero to his goal if he has been lost for too long. Returns whether it did.</summary>
    private bool GiveUp(Vector3 goal)
    {
        if (Time.Now - lastProgress < GiveUpAfter)
            return false;
        AddProblem(string.Create(CultureInfo.InvariantCulture, $"moved to ({goal.X:N0}, {goal.Z:N0})"));
        lastTaskProgress = Time.Now;
        Travel(goal);
        return true;
    }

    /// <summary>Returns a text that changes when the hero has completed a task or begins a new one.</summary>
    private static string DescribeTasks() => string.Join("; ", Quests.GetPlayerQuestSaveData().activeQuests
        .Select(static quest => $"{quest.id} {quest.state} {quest.objectives.Count(static task => task.activeAmount >= task.targetAmount)}")
        .DefaultIfEmpty($"level {Hub.playerLevelController.playerLevel}"));
}
