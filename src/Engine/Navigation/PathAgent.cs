using System.Numerics;

namespace Engine;

/// <summary>
/// Walks its object to a destination, along a path on the grid or, if there is none, in a straight line. If the object has a body, the agent adds its velocity
/// to the body's own, so the object can still fall and be knocked back.
/// </summary>
public sealed class PathAgent : Component
{
    /// <summary>Approximate number of seconds between path searches.</summary>
    private const float PlanInterval = 0.4f;

    /// <summary>Distance in units to the side that must be walkable before the agent leaves its path.</summary>
    private const float EdgeDistance = 1.2f;

    /// <summary>Seconds without progress after which an agent counts as stuck.</summary>
    private const double StuckSeconds = 0.5;

    private const int MaxDetours = 4;

    /// <summary>
    /// Distance in units to the end of the path at which an agent of a pack has arrived, if the path stops short of its destination. Paths end some steps away
    /// from a hero in a corner, and with a larger distance, nobody could hit him there.
    /// </summary>
    private const float EndDistance = 0.5f;

    /// <summary>Seconds over which an agent averages how much room it has.</summary>
    private const float RoomSeconds = 0.08f;

    private static readonly LayerMask walls = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    private readonly List<Vector3> corners = new(16);
    private int next;
    private Body? body;
    private bool hasDestination;
    private Vector3 plannedFor;
    private int plannedIn = -1;
    private double planAgainAt;
    private Vector3 progressFrom, detour;
    private double progressSince, walkedAt;
    private int detours, remainingDetours;
    private bool goesLeft;

    /// <summary>Average share (0 to 1) of its maximum speed at which the agent can walk without pushing others.</summary>
    private float room = 1;

    /// <summary>Stops the agent while held, whatever <see cref="MayMove"/> says. The agent keeps its destination.</summary>
    public readonly Hold Standing = new();

    /// <summary>
    /// Whether the code that controls the agent lets it move. Other code holds <see cref="Standing"/> instead, so that neither overrides the other.
    /// </summary>
    public bool MayMove { get; set; } = true;

    public bool CanMove => MayMove && !Standing.IsOn;

    /// <summary>Maximum speed in units per second.</summary>
    public float MaxSpeed { get; set; } = 3;

    /// <summary>Rotation speed in degrees per second. 0 leaves the rotation to other code.</summary>
    public float TurnSpeed { get; set; } = 360;

    /// <summary>
    /// Maximum distance in units to the end of the path at which the agent counts as having arrived. Packs walk up to the end of a path that stops short of
    /// their destination.
    /// </summary>
    public float StopDistance { get; set; } = 0.5f;

    /// <summary>Radius in units that other agents keep free.</summary>
    public float Radius { get; set; } = 0.5f;

    /// <summary>Radius in units of the visible body, which others of its pack keep free around their destination.</summary>
    [NotAuthored] public float BodyRadius { get; set; }

    /// <summary>
    /// Whether the agent belongs to a pack that surrounds its destination. It approaches from a side without other agents, and waits behind them if there is no
    /// free place.
    /// </summary>
    [NotAuthored] public bool Surrounds { get; set; }

    /// <summary>Whether other agents of its pack are in the agent's way. It then stands still until there is room. Also applies while it is stopped.</summary>
    public bool IsWaiting { get => field && Surrounds; private set; }

    /// <summary>The position to walk to. An agent doesn't move until this has been set once.</summary>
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

    /// <summary>Whether the agent has reached the end of its current path.</summary>
    public bool Arrived { get; private set; }

    /// <summary>End of the current path: the destination or, if that can't be reached, the nearest point that can.</summary>
    public Vector3 PathEnd { get; private set; }

    /// <summary>Velocity at which the agent walks in this step, in units per second.</summary>
    public Vector3 Velocity { get; private set; }

    /// <summary>Moves the object immediately and discards the path, but keeps the destination.</summary>
    public void Teleport(Vector3 position)
    {
        Transform.Position = position;
        corners.Clear();
        plannedIn = -1;
        planAgainAt = 0;
        Arrived = hasDestination && IsNear(Destination);
    }

    protected internal override List<PathAgent> ActiveList => Navigation.Agents;

    protected override void Activated() => body = Get<Body>();

    protected override void Deactivated()
    {
        Velocity = Vector3.Zero;
        IsWaiting = false;
        room = 1;
    }

    private bool IsNear(Vector3 position) => IsNear(position, StopDistance);

    private bool IsNear(Vector3 position, float distance) => (position - Transform.Position).Flat().LengthSquared() <= distance * distance;

    /// <param name="index">Index of the agent in <see cref="Navigation.Agents"/>.</param>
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
        // The range of a pack's attacks includes the vertical distance. Otherwise enemies would stop too far below a hero on a steep slope.
        bool isInRange = Surrounds ? Vector3.DistanceSquared(Destination, Transform.Position) <= StopDistance * StopDistance : IsNear(PathEnd);
        Arrived = isInRange || IsNear(PathEnd, MathF.Min(StopDistance, EndDistance));
        if (!CanMove || Arrived || MaxSpeed <= 0)
            return;
        var direction = NextDirection();
        if (direction == Vector3.Zero)
            return;
        if (Surrounds)
            direction = TowardFreeSide(direction, index);
        if (body is { IsKinematic: false })
            direction = AroundObstacles(direction);
        Velocity = direction * MaxSpeed;
        if (Navigation.Avoidance)
            Velocity = (Velocity + Navigation.KeepApart(index, MaxSpeed)).Flat().ClampLength(MaxSpeed).WithY(Velocity.Y);
        WaitForRoom(index);
        if (body is null)
            Transform.Position = OnFloor(Transform.Position + Velocity * Time.FixedStep);
        else
            body.Drive(body.IsKinematic ? Velocity : Velocity.Flat());
        if (IsWaiting)
            direction = Destination - Transform.Position;
        if (TurnSpeed > 0 && direction.Flat().LengthSquared() > 0.0001f)
            Transform.Rotation = Rotations.Towards(Transform.Rotation, Rotations.Look(direction.Flat()), TurnSpeed * Time.FixedStep);
    }

    /// <summary>Keeps the agent from pushing others of its pack, and stops it if it could hardly move.</summary>
    private void WaitForRoom(int index)
    {
        if (!Surrounds || !Navigation.Avoidance)
        {
            IsWaiting = false;
            return;
        }
        var free = Navigation.WithoutPushing(index, Velocity, MaxSpeed, PathEnd).ClampLength(MaxSpeed);
        // Average over a moment, and start again only if there is much more room. Otherwise the agent would start and stop all the time.
        room += (free.Length() / MaxSpeed - room) * Time.FixedStep / RoomSeconds;
        IsWaiting = room < (IsWaiting ? 0.6f : 0.25f);
        Velocity = IsWaiting ? Vector3.Zero : free.WithY(Velocity.Y);
    }

    /// <summary>Returns the position on the floor. Agents without a body would otherwise leave the ground between two corners.</summary>
    private static Vector3 OnFloor(Vector3 position)
    {
        const float kneeHeight = 0.6f, rayLength = 3;
        return Physics.RayCast(position + new Vector3(0, kneeHeight, 0), -Vector3.UnitY, out var hit, rayLength, GridGraph.Ground, triggers: false)
            ? hit.Point : position;
    }

    /// <summary>Slows down a knockback on the ground, because characters have no friction.</summary>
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
        if (!isStale && Time.Now < planAgainAt || isStale && corners.Count > 0 && Time.Now < planAgainAt - PlanInterval * 0.7)
            return;
        if (!Navigation.TakePlan())
            return;
        plannedFor = Destination;
        plannedIn = grid?.Version ?? 0;
        // Vary the time, so that the agents don't all search in the same step.
        planAgainAt = Time.Now + PlanInterval * (0.75 + Serial % 16 / 32.0);
        next = 0;
        if (grid is null || !grid.FindPath(Transform.Position, Destination, corners, onFloor: body is null))
        {
            corners.Clear();
            corners.Add(Destination);
        }
        PathEnd = corners[^1];
    }

    /// <summary>On the last part of the path, turns the direction toward a free side of the destination, but never over an edge.</summary>
    private Vector3 TowardFreeSide(Vector3 direction, int index)
    {
        var position = Transform.Position;
        if (next != corners.Count - 1 || (PathEnd - position).Flat().LengthSquared() > Navigation.SurroundFrom * Navigation.SurroundFrom)
            return direction;
        var sideways = (direction + new Vector3(direction.Z, 0, -direction.X) * Navigation.FreeSide(index, PathEnd)).Unit();
        return PathService.Active.OrNull()?.GridAt(position)?.IsWalkable(position + sideways * EdgeDistance) == false ? direction : sideways;
    }

    /// <summary>
    /// Leads the agent around obstacles that are smaller than the cells of the grid, such as a cart. A stuck agent moves sideways, a little farther each time,
    /// and to the other side if that doesn't help.
    /// </summary>
    private Vector3 AroundObstacles(Vector3 direction)
    {
        var position = Transform.Position;
        bool wasStanding = Time.Now - walkedAt > StuckSeconds / 2;
        walkedAt = Time.Now;
        if (wasStanding || Time.Now - progressSince >= StuckSeconds)
        {
            if (wasStanding)
                detours = remainingDetours = 0;
            else if ((position - progressFrom).Flat().Length() > MaxSpeed * StuckSeconds * 0.2
                || !IsBlocked(position, remainingDetours > 0 ? detour : direction))
                remainingDetours = Math.Max(0, remainingDetours - 1);
            else
            {
                goesLeft ^= remainingDetours > 0;
                remainingDetours = detours = Math.Min(detours + 1, MaxDetours);
                detour = (new Vector3(direction.Z, 0, -direction.X) * (goesLeft ? -1 : 1) - direction.Flat() * 0.3f).Unit();
            }
            progressFrom = position;
            progressSince = Time.Now;
        }
        return remainingDetours > 0 && IsSafe(position + detour * EdgeDistance) ? detour : direction;
    }

    private bool IsBlocked(Vector3 position, Vector3 direction) =>
        Physics.CheckSphere(position + new Vector3(0, Radius + 0.3f, 0) + direction.Flat() * 0.3f, Radius, walls, triggers: false);

    /// <summary>Returns whether a position has ground without water or an abyss.</summary>
    private static bool IsSafe(Vector3 position) =>
        Physics.RayCast(position + Vector3.UnitY, -Vector3.UnitY, out var ground, 2.5f, GridGraph.Ground, triggers: false)
        && !Physics.CheckSphere(ground.Point, 0.5f, GridGraph.Deadly);

    /// <summary>Returns the direction to the next corner. Skips corners that have been reached.</summary>
    private Vector3 NextDirection()
    {
        var position = Transform.Position;
        float cornerRadius = MathF.Max(0.3f, MaxSpeed * Time.FixedStep * 1.5f);
        while (next < corners.Count - 1 && (corners[next] - position).Flat().LengthSquared() < cornerRadius * cornerRadius)
            next++;
        return next < corners.Count ? (corners[next] - position).Unit() : Vector3.Zero;
    }
}
