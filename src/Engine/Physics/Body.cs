using System.Numerics;
using Jitter2.Dynamics;

namespace Engine;

/// <summary>
/// What a body cannot do by itself. Who shall stand firm is frozen whole: if he can still rise, the solver shoots him into the sky
/// when somebody who does not yield either presses against his side.
/// </summary>
[Flags]
public enum Freeze
{
    None = 0,
    MoveX = 1,
    MoveY = 2,
    MoveZ = 4,
    TurnX = 8,
    TurnY = 16,
    TurnZ = 32,
    Move = MoveX | MoveY | MoveZ,
    Turn = TurnX | TurnY | TurnZ,
    All = Move | Turn,
}

/// <summary>
/// Moves its object by forces, or (kinematic) pushes others as code moves it. Its shape is that of all colliders on and below its object.
/// A body whose turning is frozen is a character: it slides without friction and is carried along by a moving floor.
/// </summary>
public sealed class Body : Component
{
    private Vector3 velocity, angularVelocity;

    // Where the last two steps have put it, and where the object shows it.
    private Vector3 before, now, shown;
    private Quaternion turnBefore, turnNow, turnShown;
    private Quaternion? goalTurn;
    private Vector3 gathered;

    // What a path and a moving floor add to the body's own speed during a step.
    private Vector3 drive, driven, ride, beforeRide;
    private Vector3 sampledAt, sampled;
    private bool weighAnew = true;

    /// <summary>From the object's place to the middle of its shapes, around which it turns.</summary>
    private Vector3 middle;

    internal RigidBody? Rigid { get; private set; }

    internal static readonly Vector3 Nowhere = new(1e9f);

    /// <summary>Where it was when the ground around it last came into the solver.</summary>
    internal Vector3 GroundSoughtAt = Nowhere;

    /// <summary>What the body stood on after the last step.</summary>
    internal Collider? Floor;

    /// <summary>Moved by code alone; forces do not count.</summary>
    public bool IsKinematic
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            sampled = Vector3.Zero;
            if (Rigid is null)
                return;
            sampledAt = Transform.Position;
            Rigid.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic;
            Rigid.Velocity = default;
            Rigid.AngularVelocity = default;
            gathered = default;
            WeighAnew();
        }
    }

    public float Mass
    {
        get;
        set
        {
            field = value;
            WeighAnew();
        }
    } = 1;

    public bool UsesGravity { get; set; } = true;

    /// <summary>Share of the speed lost per second.</summary>
    public float Drag { get; set; }

    public float AngularDrag { get; set; } = 0.05f;

    public Freeze Frozen { get; set; }

    /// <summary>Off: passes through everything and reports nothing.</summary>
    public bool DetectsCollisions { get; set; } = true;

    /// <summary>Shows the blend of its last two steps between steps.</summary>
    public bool Interpolates { get; set; }

    internal bool IsCharacter => (Frozen & Freeze.Turn) == Freeze.Turn;

    /// <summary>Units per second. A kinematic body reports how tweens, paths and other code move it; setting it does nothing there.</summary>
    [NotAuthored]
    public Vector3 Velocity
    {
        get => IsKinematic ? sampled : Rigid is null ? velocity : Rigid.Velocity + driven;
        set
        {
            if (IsKinematic)
                return;
            velocity = value;
            if (Rigid is not null)
                Rigid.Velocity = value;
        }
    }

    /// <summary>The object's place; setting it moves object and body at once.</summary>
    [NotAuthored]
    public Vector3 Position
    {
        get => Transform.Position;
        set
        {
            Transform.Position = value;
        }
    }

    [NotAuthored]
    public Quaternion Rotation
    {
        get => Transform.Rotation;
        set
        {
            Transform.Rotation = value;
            goalTurn = null;
        }
    }

    public void TurnTo(Quaternion rotation) => goalTurn = rotation;

    /// <summary>A moving floor carries a character along that touches it; for the next step also one that code keeps just above it.</summary>
    public void RideOn(Collider floor) => Floor = floor;

    /// <summary>Changes the velocity at once, whatever the mass.</summary>
    public void AddVelocity(Vector3 change) => Velocity = OwnVelocity + change;

    /// <summary>Without what a path adds.</summary>
    internal Vector3 OwnVelocity => Rigid is null || IsKinematic ? velocity : Rigid.Velocity;

    internal void SetOwnVelocity(Vector3 value) => Rigid?.Velocity = value;

    /// <summary>Units per second squared during the next step, whatever the mass.</summary>
    public void Accelerate(Vector3 acceleration) => gathered += acceleration * Time.FixedStep;

    public void AddImpulse(Vector3 impulse) => AddVelocity(impulse / Mass);

    protected override void Activated() => Physics.Admit(this);

    protected override void Deactivated() => Physics.Dismiss(this);

    internal void Enter()
    {
        Rigid = Physics.MakeRigid();
        Rigid.MotionType = IsKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        Rigid.Velocity = IsKinematic ? default : velocity;
        Rigid.AngularVelocity = IsKinematic ? default : angularVelocity;
        now = before = shown = sampledAt = Transform.Position;
        turnNow = turnBefore = turnShown = Transform.Rotation;
        // While it was away the ground may have left the solver.
        GroundSoughtAt = Nowhere;
        middle = IsCharacter ? Vector3.Zero : MiddleOfShapes();
        Rigid.Position = now + Vector3.Transform(middle, turnNow);
        Rigid.Orientation = turnNow;
        weighAnew = true;
    }

    internal void Leave()
    {
        if (Rigid is null)
            return;
        (velocity, angularVelocity) = (Rigid.Velocity, Rigid.AngularVelocity);
        Physics.Solver.Remove(Rigid);
        Rigid = null;
        Floor = null;
        goalTurn = null;
        gathered = default;
        drive = driven = default;
    }

    internal void WeighAnew() => weighAnew = true;

    /// <summary>Where the solver has its origin for this body's shapes.</summary>
    internal (Vector3 Place, Quaternion Turn) SolverFrame => (Transform.Position + Vector3.Transform(middle, Transform.Rotation), Transform.Rotation);

    private Vector3 MiddleOfShapes()
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var collider in GetAllInChildren<Collider>(false))
        {
            if (collider.IsTrigger)
                continue;
            collider.Measure();
            var reach = collider.Solid.Reach();
            (min, max) = (Vector3.Min(min, collider.Solid.Center - reach), Vector3.Max(max, collider.Solid.Center + reach));
        }
        return min.X > max.X ? Vector3.Zero : Transform.InverseDirection((min + max) / 2 - Transform.Position);
    }

    /// <summary>Code that has moved the object since it was last shown has the last word on its place.</summary>
    private void FollowObject()
    {
        var position = Transform.Position;
        if (position != shown)
            now = before = shown = position;
        var rotation = Transform.Rotation;
        if (rotation != turnShown)
            turnNow = turnBefore = turnShown = rotation;
    }

    private void Show(Vector3 position, Quaternion rotation)
    {
        if (position == shown && rotation == turnShown)
            return;
        if (position != shown)
            Transform.Position = position;
        if (rotation != turnShown)
            Transform.Rotation = rotation;
        // Read back: below a parent the last digits differ.
        (shown, turnShown) = (Transform.Position, Transform.Rotation);
    }

    /// <summary>Hooks of fixed steps see the simulated place, not the blend.</summary>
    internal void ShowSimulated()
    {
        FollowObject();
        Show(now, turnNow);
    }

    internal void ShowBlend(float part)
    {
        FollowObject();
        if (Interpolates && (before != now || turnBefore != turnNow))
            Show(Vector3.Lerp(before, now, part), Quaternion.Slerp(turnBefore, turnNow, part));
    }

    /// <summary>How fast code moves a kinematic body, frame by frame.</summary>
    internal void Sample(float seconds)
    {
        if (!IsKinematic)
            return;
        sampled = driven != Vector3.Zero ? driven : (now - sampledAt) / seconds;
        if (sampled.LengthSquared() > 100 * 100)
            sampled = Vector3.Zero;
        sampledAt = now;
    }

    /// <summary>Moves at this speed during the next step, on top of the body's own: a knock still throws a walker back.</summary>
    internal void Drive(Vector3 speed) => drive = speed;

    internal void BeforeStep()
    {
        FollowObject();
        var rigid = Rigid!;
        (driven, drive) = (drive, Vector3.Zero);
        var place = IsKinematic ? now + driven * Time.FixedStep : now;
        var turn = goalTurn ?? turnNow;
        goalTurn = null;
        if (IsKinematic)
        {
            var speed = (place + Vector3.Transform(middle, turn) - rigid.Position) / Time.FixedStep;
            if (speed.LengthSquared() > RigidPart.FastestPush * RigidPart.FastestPush)
            {
                rigid.Position = place + Vector3.Transform(middle, turn);
                speed = Vector3.Zero;
            }
            rigid.Velocity = speed;
            rigid.AngularVelocity = RigidPart.Spin(rigid.Orientation, turn);
            (before, turnBefore) = (now, turnNow);
            (now, turnNow) = (place, turn);
            ride = Vector3.Zero;
            return;
        }
        (before, turnBefore) = (now, turnNow);
        turnNow = turn;
        var center = place + Vector3.Transform(middle, turn);
        if (Vector3.DistanceSquared(center, rigid.Position) > 1e-9f)
            rigid.Position = center;
        if (turn != (Quaternion)rigid.Orientation)
            rigid.Orientation = turn;
        rigid.AffectedByGravity = UsesGravity;
        rigid.Damping = (Math.Clamp(Drag * Time.FixedStep, 0, 1), Math.Clamp(AngularDrag * Time.FixedStep, 0, 1));
        rigid.AllowedMotion = (MotionAxes)(int)~Frozen & MotionAxes.All;
        rigid.Friction = IsCharacter ? 0 : 0.5f;
        if (weighAnew)
        {
            weighAnew = false;
            if (rigid.Shapes.Count > 0)
                rigid.SetMassInertia(MathF.Max(Mass, 0.0001f));
            else
                rigid.SetMassInertia(Jitter2.LinearMath.JSymmetricMatrix.Identity, MathF.Max(Mass, 0.0001f), false);
        }
        if (gathered != Vector3.Zero)
            rigid.Velocity += gathered;
        gathered = Vector3.Zero;
        ride = driven;
        // Faster than a push is no ride: he has just gone far away from a floor that turns.
        if (IsCharacter && Floor is { IsInScene: true } floor && floor.Part?.Host is { MotionType: MotionType.Kinematic } host
            && ((Vector3)host.Velocity + Vector3.Cross(host.AngularVelocity, place - (Vector3)host.Position)).Flat() is var carried
            && carried.Length() < RigidPart.FastestPush)
            ride += carried;
        rigid.Velocity += ride;
        beforeRide = rigid.Velocity;
    }

    /// <summary>Only the rest is the body's own speed. What a wall has stopped is taken from the ride first.</summary>
    private void GetOff(RigidBody rigid)
    {
        float speed = ride.Length();
        var way = ride / speed;
        float lost = Math.Clamp(Vector3.Dot(beforeRide - (Vector3)rigid.Velocity, way), 0, speed);
        rigid.Velocity -= way * (speed - lost);
        driven *= 1 - lost / speed;
    }

    /// <summary>Whom the solver has lost stays where he was: one body at no place at all would end the game in the next step.</summary>
    private void PutBack(RigidBody rigid)
    {
        if (float.IsFinite(((Vector3)rigid.Position).Length() + ((Vector3)rigid.Velocity).Length() + ((Vector3)rigid.AngularVelocity).Length()))
            return;
        Log.Warning($"{Name} was thrown to no place at all, and is put back.");
        rigid.Position = now + Vector3.Transform(middle, turnNow);
        rigid.Orientation = turnNow;
        rigid.Velocity = rigid.AngularVelocity = default;
        ride = driven = Vector3.Zero;
    }

    internal void AfterStep()
    {
        var rigid = Rigid!;
        PutBack(rigid);
        if (ride != Vector3.Zero)
            GetOff(rigid);
        if (IsKinematic)
        {
            rigid.Position = now + Vector3.Transform(middle, turnNow);
            rigid.Orientation = turnNow;
        }
        else
        {
            turnNow = IsCharacter ? turnNow : rigid.Orientation;
            now = rigid.Position - Vector3.Transform(middle, turnNow);
        }
        Show(now, turnNow);
    }
}
