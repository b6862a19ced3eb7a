using System.Numerics;

namespace Engine;

/// <summary>
/// Walks its object to a destination around what the grid marks as blocked; without a grid straight on.
/// Drives the object's body if it has one: knocks and falls go on beside the walk.
/// </summary>
public sealed class PathAgent : Component
{
    /// <summary>How long a path serves before the agent looks again, in seconds.</summary>
    private const float Patience = 0.4f;

    /// <summary>Walkable ground that must lie to the side before an agent leaves his path.</summary>
    private const float EdgeRoom = 1.2f;

    /// <summary>Who comes nowhere for so many seconds is caught at something.</summary>
    private const double Trying = 0.5;

    private const int MostDetours = 4;

    private static readonly LayerMask walls = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    private readonly List<Vector3> corners = new(16);
    private int next;
    private Body? body;
    private bool hasDestination;
    private Vector3 plannedFor;
    private int plannedIn = -1;
    private double planAgainAt;
    private Vector3 triedFrom, detour;
    private double triedSince, walkedAt;
    private int detours, detourLeft;
    private bool goesLeft;

    /// <summary>Stands still, with its destination, until all who hold it let go.</summary>
    public readonly Hold Standing = new();

    /// <summary>Whoever steers the agent sets it; others take hold of <see cref="Standing"/>, or they would undo each other's wish.</summary>
    public bool MayMove
    {
        get => !Standing.IsOn;
        set => Standing.Set(this, !value);
    }

    /// <summary>Units per second.</summary>
    public float MaxSpeed { get; set; } = 3;

    /// <summary>Degrees per second; 0 leaves the turn to others.</summary>
    public float TurnSpeed { get; set; } = 360;

    /// <summary>Counts as arrived this far from the end of the path.</summary>
    public float StopDistance { get; set; } = 0.5f;

    /// <summary>Room that others leave around it.</summary>
    public float Radius { get; set; } = 0.5f;

    /// <summary>Comes to its destination from a side that others leave free, so that a pack stands around it.</summary>
    [NotAuthored] public bool Surrounds { get; set; }

    /// <summary>Where to go. An agent that was never given one stays where it is.</summary>
    [NotAuthored]
    public Vector3 Destination
    {
        get;
        set
        {
            field = value;
            if (hasDestination && Vector3.DistanceSquared(value, plannedFor) < 0.25f)
                return;
            hasDestination = true;
            plannedIn = -1;
            plannedFor = PathEnd = value;
            Arrived = IsNear(value);
        }
    }

    /// <summary>True once the end of the present path is reached.</summary>
    public bool Arrived { get; private set; }

    /// <summary>Where the present path ends: the destination, or the nearest point that can be reached.</summary>
    public Vector3 PathEnd { get; private set; }

    /// <summary>Units per second in this step, on the ground.</summary>
    public Vector3 Velocity { get; private set; }

    /// <summary>Moves the object at once and forgets the path; the destination stays.</summary>
    public void Teleport(Vector3 position)
    {
        Transform.Position = position;
        corners.Clear();
        plannedIn = -1;
        planAgainAt = 0;
        Arrived = hasDestination && IsNear(Destination);
    }

    protected override void Activated()
    {
        body = Get<Body>();
        Navigation.Agents.Add(this);
    }

    protected override void Deactivated()
    {
        Navigation.Agents.Remove(this);
        Velocity = Vector3.Zero;
    }

    private bool IsNear(Vector3 place) => (place - Transform.Position).Flat().LengthSquared() <= StopDistance * StopDistance;

    /// <param name="index">Its place among the agents of this step.</param>
    internal void Step(int index)
    {
        Velocity = Vector3.Zero;
        if (body is null || body.IsDestroyed)
            body = Get<Body>();
        if (body is { IsKinematic: false })
            SlowDown(body);
        if (!hasDestination)
            return;
        Plan();
        Arrived = IsNear(PathEnd);
        if (!MayMove || Arrived || MaxSpeed <= 0)
            return;
        var way = Way();
        if (way == Vector3.Zero)
            return;
        if (Surrounds)
            way = Aside(way, index);
        if (body is { IsKinematic: false })
            way = Past(way);
        Velocity = way * MaxSpeed;
        if (Navigation.Avoidance)
            Velocity = (Velocity + Navigation.KeepApart(index, MaxSpeed)).Flat().ClampLength(MaxSpeed).WithY(Velocity.Y);
        if (body is null)
            Transform.Position = OnFloor(Transform.Position + Velocity * Time.FixedStep);
        else
            body.Drive(body.IsKinematic ? Velocity : Velocity.Flat());
        if (TurnSpeed > 0 && way.Flat().LengthSquared() > 0.0001f)
            Transform.Rotation = Rotations.Towards(Transform.Rotation, Rotations.Look(way.Flat()), TurnSpeed * Time.FixedStep);
    }

    /// <summary>Without a body nothing else keeps its feet on the ground between the corners.</summary>
    private static Vector3 OnFloor(Vector3 place)
    {
        const float knee = 0.6f, reach = 3;
        return Physics.RayCast(place + new Vector3(0, knee, 0), -Vector3.UnitY, out var hit, reach, GridGraph.Ground, triggers: false) ? hit.Point : place;
    }

    /// <summary>A knock fades on the ground: characters have no friction of their own.</summary>
    private static void SlowDown(Body body)
    {
        var own = body.OwnVelocity;
        if (body.Floor is null || own.X == 0 && own.Z == 0)
            return;
        var slower = own.Flat() * 0.9f;
        body.SetOwnVelocity(slower.LengthSquared() < 0.0001f ? new(0, own.Y, 0) : slower.WithY(own.Y));
    }

    private void Plan()
    {
        var grid = PathService.Active.OrNull()?.GridAt(Transform.Position);
        bool isStale = plannedIn < 0 || grid is not null && plannedIn != grid.Version;
        if (!isStale && Time.Now < planAgainAt || isStale && corners.Count > 0 && Time.Now < planAgainAt - Patience * 0.7)
            return;
        if (!Navigation.TakePlan())
            return;
        plannedFor = Destination;
        plannedIn = grid?.Version ?? 0;
        // Not all in the same step.
        planAgainAt = Time.Now + Patience * (0.75 + Serial % 16 / 32.0);
        next = 0;
        if (grid is null || !grid.FindPath(Transform.Position, Destination, corners, onFloor: body is null))
        {
            corners.Clear();
            corners.Add(Destination);
        }
        PathEnd = corners[^1];
    }

    /// <summary>On the last stretch it turns to the free side, but never over an edge.</summary>
    private Vector3 Aside(Vector3 way, int index)
    {
        var place = Transform.Position;
        if (next != corners.Count - 1 || (PathEnd - place).Flat().LengthSquared() > Navigation.SurroundFrom * Navigation.SurroundFrom)
            return way;
        var aside = (way + new Vector3(way.Z, 0, -way.X) * Navigation.FreeSide(index, PathEnd)).Unit();
        return PathService.Active.OrNull()?.GridAt(place)?.IsWalkable(place + aside * EdgeRoom) == false ? way : aside;
    }

    /// <summary>
    /// The grid knows nothing that is smaller than its cells, such as a cart. Who is caught there goes sideways, each time a little farther,
    /// and to the other side where that leads nowhere.
    /// </summary>
    private Vector3 Past(Vector3 way)
    {
        var place = Transform.Position;
        bool hasStood = Time.Now - walkedAt > Trying / 2;
        walkedAt = Time.Now;
        if (hasStood || Time.Now - triedSince >= Trying)
        {
            if (hasStood)
                detours = detourLeft = 0;
            else if ((place - triedFrom).Flat().Length() > MaxSpeed * Trying * 0.2 || !IsBlocked(place, detourLeft > 0 ? detour : way))
                detourLeft = Math.Max(0, detourLeft - 1);
            else
            {
                goesLeft ^= detourLeft > 0;
                detourLeft = detours = Math.Min(detours + 1, MostDetours);
                detour = (new Vector3(way.Z, 0, -way.X) * (goesLeft ? -1 : 1) - way.Flat() * 0.3f).Unit();
            }
            (triedFrom, triedSince) = (place, Time.Now);
        }
        return detourLeft > 0 && IsFirm(place + detour * EdgeRoom) ? detour : way;
    }

    private bool IsBlocked(Vector3 place, Vector3 way) =>
        Physics.CheckSphere(place + new Vector3(0, Radius + 0.3f, 0) + way.Flat() * 0.3f, Radius, walls, triggers: false);

    /// <summary>Neither water nor an abyss.</summary>
    private static bool IsFirm(Vector3 place) =>
        Physics.RayCast(place + Vector3.UnitY, -Vector3.UnitY, out var ground, 2.5f, GridGraph.Ground, triggers: false)
        && !Physics.CheckSphere(ground.Point, 0.5f, GridGraph.Deadly);

    /// <summary>The direction to the next corner; corners that are reached fall away.</summary>
    private Vector3 Way()
    {
        var position = Transform.Position;
        float near = MathF.Max(0.3f, MaxSpeed * Time.FixedStep * 1.5f);
        while (next < corners.Count - 1 && (corners[next] - position).Flat().LengthSquared() < near * near)
            next++;
        return next < corners.Count ? (corners[next] - position).Unit() : Vector3.Zero;
    }
}
