using System.Numerics;
using Jitter2.Dynamics;

namespace Engine;

/// <summary>
/// Axes along which forces and collisions can't move a body, or around which they can't rotate it. To make a character immovable, use <see cref="All"/>: if it
/// can still rise, the solver throws it high into the air when another immovable character presses against its side.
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
/// Moves its object by velocity, forces and collisions. If kinematic, it is moved by code instead and pushes others. Its shape consists of all colliders on its
/// object and the object's descendants, except those that have a separate body. A body whose rotation is frozen is a character: it slides without friction and
/// is carried along by moving floors.
/// </summary>
public sealed class Body : Component
{
    private Vector3 velocity, angularVelocity;

    // `before` and `now` are the positions after the last two steps, and `shownPosition` is the position that was last assigned to the object. Likewise for the
    // rotations.
    private Vector3 before, now, shownPosition;
    private Quaternion rotationBefore, rotationNow, rotationShown;
    private Quaternion? targetRotation;
    private Vector3 accumulatedVelocity;

    // Velocities in units per second. A path adds `pathVelocity` for one step; `addedVelocity` also includes the moving floor.
    private Vector3 nextPathVelocity, pathVelocity, addedVelocity, velocityBeforeStep;
    private Vector3 sampledPosition, sampledVelocity;
    private bool isMassOutdated = true;

    /// <summary>Offset from the object's position to the center of its shapes, around which the body rotates. Zero for characters.</summary>
    private Vector3 middle;

    internal RigidBody? Rigid { get; private set; }

    internal static readonly Vector3 Nowhere = new(1e9f);

    /// <summary>Position of the body when the ground around it was last added to the solver.</summary>
    internal Vector3 GroundLoadedAt = Nowhere;

    /// <summary>
    /// The floor that carries the body in the next step, or null. The body stood on it after the last step, or it was passed to <see cref="RideOn"/>.
    /// </summary>
    internal Collider? Floor;

    /// <summary>Whether only code moves the body. Forces and collisions then don't affect it.</summary>
    public bool IsKinematic
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            sampledVelocity = Vector3.Zero;
            if (Rigid is null)
                return;
            sampledPosition = Transform.Position;
            Rigid.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic;
            Rigid.Velocity = default;
            Rigid.AngularVelocity = default;
            accumulatedVelocity = default;
            InvalidateMass();
        }
    }

    public float Mass
    {
        get;
        set
        {
            field = value;
            InvalidateMass();
        }
    } = 1;

    public bool UsesGravity { get; set; } = true;

    /// <summary>Rate per second at which the velocity decays. 0 for no drag.</summary>
    public float Drag { get; set; }

    public float AngularDrag { get; set; } = 0.05f;

    public Freeze Frozen { get; set; }

    /// <summary>Whether the body collides with others and reports contacts and triggers. Otherwise it passes through everything.</summary>
    public bool DetectsCollisions { get; set; } = true;

    /// <summary>Whether the object's position is interpolated between physics steps. This makes it move smoothly at any frame rate.</summary>
    public bool Interpolates { get; set; }

    internal bool IsCharacter => (Frozen & Freeze.Turn) == Freeze.Turn;

    /// <summary>
    /// Velocity in units per second. For a kinematic body, this is the measured speed at which tweens, paths or other code move the object, and setting it has
    /// no effect.
    /// </summary>
    [NotAuthored]
    public Vector3 Velocity
    {
        get => IsKinematic ? sampledVelocity : Rigid is null ? velocity : Rigid.Velocity + pathVelocity;
        set
        {
            if (IsKinematic)
                return;
            velocity = value;
            if (Rigid is not null)
                Rigid.Velocity = value;
        }
    }

    /// <summary>Position of the object. Setting it teleports the body.</summary>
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
            targetRotation = null;
        }
    }

    public void TurnTo(Quaternion rotation) => targetRotation = rotation;

    /// <summary>
    /// Lets a moving floor carry the character in the next step. Only needed if code keeps the character slightly above the floor; floors that it touches carry
    /// it anyway.
    /// </summary>
    public void RideOn(Collider floor) => Floor = floor;

    /// <summary>Changes the velocity immediately, regardless of the mass.</summary>
    public void AddVelocity(Vector3 change) => Velocity = OwnVelocity + change;

    /// <summary>Velocity without the part that a path adds.</summary>
    internal Vector3 OwnVelocity => Rigid is null || IsKinematic ? velocity : Rigid.Velocity;

    internal void SetOwnVelocity(Vector3 value) => Rigid?.Velocity = value;

    /// <summary>Accelerates the body during the next physics step, regardless of its mass. In units per second squared.</summary>
    public void Accelerate(Vector3 acceleration) => accumulatedVelocity += acceleration * Time.FixedStep;

    public void AddImpulse(Vector3 impulse) => AddVelocity(impulse / Mass);

    protected override void Activated() => Physics.Admit(this);

    protected override void Deactivated() => Physics.Dismiss(this);

    internal void Enter()
    {
        Rigid = Physics.MakeRigid();
        Rigid.MotionType = IsKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        Rigid.Velocity = IsKinematic ? default : velocity;
        Rigid.AngularVelocity = IsKinematic ? default : angularVelocity;
        now = before = shownPosition = sampledPosition = Transform.Position;
        rotationNow = rotationBefore = rotationShown = Transform.Rotation;
        // The ground here may have been removed from the solver while the body was inactive.
        GroundLoadedAt = Nowhere;
        middle = IsCharacter ? Vector3.Zero : CenterOfShapes();
        Rigid.Position = now + Vector3.Transform(middle, rotationNow);
        Rigid.Orientation = rotationNow;
        isMassOutdated = true;
    }

    internal void Leave()
    {
        if (Rigid is null)
            return;
        (velocity, angularVelocity) = (Rigid.Velocity, Rigid.AngularVelocity);
        Physics.Solver.Remove(Rigid);
        Rigid = null;
        Floor = null;
        targetRotation = null;
        accumulatedVelocity = default;
        nextPathVelocity = pathVelocity = default;
    }

    internal void InvalidateMass() => isMassOutdated = true;

    /// <summary>Position and rotation of the solver body. The solver stores the body's shapes relative to them.</summary>
    internal (Vector3 Position, Quaternion Rotation) SolverFrame => (Transform.Position + Vector3.Transform(middle, Transform.Rotation), Transform.Rotation);

    private Vector3 CenterOfShapes()
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var collider in GetAllInChildren<Collider>(includeInactive: false))
        {
            if (collider.IsTrigger)
                continue;
            collider.Measure();
            var halfSize = collider.Solid.HalfSize();
            (min, max) = (Vector3.Min(min, collider.Solid.Center - halfSize), Vector3.Max(max, collider.Solid.Center + halfSize));
        }
        return min.X > max.X ? Vector3.Zero : Transform.InverseDirection((min + max) / 2 - Transform.Position);
    }

    /// <summary>Adopts the object's position and rotation if other code has changed them.</summary>
    private void FollowObject()
    {
        var position = Transform.Position;
        if (position != shownPosition)
            now = before = shownPosition = position;
        var rotation = Transform.Rotation;
        if (rotation != rotationShown)
            rotationNow = rotationBefore = rotationShown = rotation;
    }

    private void Show(Vector3 position, Quaternion rotation)
    {
        if (position == shownPosition && rotation == rotationShown)
            return;
        if (position != shownPosition)
            Transform.Position = position;
        if (rotation != rotationShown)
            Transform.Rotation = rotation;
        // Read the values back: converting them to the parent's space and back rounds them.
        (shownPosition, rotationShown) = (Transform.Position, Transform.Rotation);
    }

    /// <summary>Moves the object to its simulated position, so that the hooks of physics steps don't see the interpolated one.</summary>
    internal void ShowSimulated()
    {
        FollowObject();
        Show(now, rotationNow);
    }

    internal void ShowBlend(float share)
    {
        FollowObject();
        if (Interpolates && (before != now || rotationBefore != rotationNow))
            Show(Vector3.Lerp(before, now, share), Quaternion.Slerp(rotationBefore, rotationNow, share));
    }

    /// <summary>Measures how fast code moves a kinematic body. Called every frame.</summary>
    internal void Sample(float seconds)
    {
        if (!IsKinematic)
            return;
        sampledVelocity = pathVelocity != Vector3.Zero ? pathVelocity : (now - sampledPosition) / seconds;
        if (sampledVelocity.LengthSquared() > 100 * 100)
            sampledVelocity = Vector3.Zero;
        sampledPosition = now;
    }

    /// <summary>Adds a velocity during the next physics step only. The body keeps its own velocity, so hits can still knock back a walking character.</summary>
    internal void Drive(Vector3 speed) => nextPathVelocity = speed;

    internal void BeforeStep()
    {
        FollowObject();
        var rigid = Rigid!;
        pathVelocity = nextPathVelocity;
        nextPathVelocity = Vector3.Zero;
        var position = IsKinematic ? now + pathVelocity * Time.FixedStep : now;
        var rotation = targetRotation ?? rotationNow;
        targetRotation = null;
        if (IsKinematic)
        {
            var speed = (position + Vector3.Transform(middle, rotation) - rigid.Position) / Time.FixedStep;
            if (speed.LengthSquared() > RigidPart.MaxPushSpeed * RigidPart.MaxPushSpeed)
            {
                rigid.Position = position + Vector3.Transform(middle, rotation);
                speed = Vector3.Zero;
            }
            rigid.Velocity = speed;
            rigid.AngularVelocity = RigidPart.Spin(rigid.Orientation, rotation);
            before = now;
            rotationBefore = rotationNow;
            now = position;
            rotationNow = rotation;
            addedVelocity = Vector3.Zero;
            return;
        }
        before = now;
        rotationBefore = rotationNow;
        rotationNow = rotation;
        var center = position + Vector3.Transform(middle, rotation);
        if (Vector3.DistanceSquared(center, rigid.Position) > 1e-9f)
            rigid.Position = center;
        if (rotation != (Quaternion)rigid.Orientation)
            rigid.Orientation = rotation;
        rigid.AffectedByGravity = UsesGravity;
        rigid.Damping = (Math.Clamp(Drag * Time.FixedStep, 0, 1), Math.Clamp(AngularDrag * Time.FixedStep, 0, 1));
        rigid.AllowedMotion = (MotionAxes)(int)~Frozen & MotionAxes.All;
        rigid.Friction = IsCharacter ? 0 : 0.5f;
        if (isMassOutdated)
        {
            isMassOutdated = false;
            if (rigid.Shapes.Count > 0)
                rigid.SetMassInertia(MathF.Max(Mass, 0.0001f));
            else
                rigid.SetMassInertia(Jitter2.LinearMath.JSymmetricMatrix.Identity, MathF.Max(Mass, 0.0001f), false);
        }
        if (accumulatedVelocity != Vector3.Zero)
            rigid.Velocity += accumulatedVelocity;
        accumulatedVelocity = Vector3.Zero;
        addedVelocity = pathVelocity;
        if (IsCharacter && FloorVelocity() is { } floorVelocity)
            addedVelocity += floorVelocity;
        rigid.Velocity += addedVelocity;
        velocityBeforeStep = rigid.Velocity;
    }

    /// <summary>Returns the horizontal velocity at which the floor carries the character, or null if it doesn't.</summary>
    private Vector3? FloorVelocity()
    {
        if (Floor is not { IsInScene: true } floor || floor.Part?.Host is not { MotionType: MotionType.Kinematic } host)
            return null;
        var fromRotation = Vector3.Cross(host.AngularVelocity, now - (Vector3)host.Position);
        var velocity = ((Vector3)host.Velocity + fromRotation).Flat();
        // Ignore implausible speeds: the character has just been moved far away from a rotating floor.
        return velocity.Length() < RigidPart.MaxPushSpeed ? velocity : null;
    }

    /// <summary>Subtracts the velocity that a path and a moving floor added for this step, except for the part that was lost in a collision.</summary>
    private void RemoveAddedVelocity(RigidBody rigid)
    {
        float speed = addedVelocity.Length();
        var direction = addedVelocity / speed;
        float lostSpeed = Math.Clamp(Vector3.Dot(velocityBeforeStep - (Vector3)rigid.Velocity, direction), 0, speed);
        rigid.Velocity -= direction * (speed - lostSpeed);
        pathVelocity *= 1 - lostSpeed / speed;
    }

    /// <summary>
    /// Restores the last valid position if the solver has produced an infinite or undefined one, which would crash the game in the next step.
    /// </summary>
    private void RestoreIfInvalid(RigidBody rigid)
    {
        if (float.IsFinite(((Vector3)rigid.Position).Length() + ((Vector3)rigid.Velocity).Length() + ((Vector3)rigid.AngularVelocity).Length()))
            return;
        Log.Warning($"{Name} had an invalid position or speed, so it was moved back to its last valid position.");
        rigid.Position = now + Vector3.Transform(middle, rotationNow);
        rigid.Orientation = rotationNow;
        rigid.Velocity = rigid.AngularVelocity = default;
        addedVelocity = pathVelocity = Vector3.Zero;
    }

    /// <summary>
    /// Puts a character back on the ground if it is deep below because something has pressed it down, such as a boss that lands on it, or because it has fallen
    /// very fast. Otherwise it could fall through.
    /// </summary>
    private void StayAboveGround(RigidBody rigid)
    {
        // From a smaller depth, the solver lifts the character again.
        const float maxDepth = 0.25f, tolerance = 0.02f, waistHeight = 1, maxOrdinaryFall = 0.3f;
        float fall = before.Y - now.Y, ownFall = MathF.Max(0, -velocityBeforeStep.Y * Time.FixedStep);
        if (fall < MathF.Min(ownFall + tolerance, maxOrdinaryFall)
            || !Physics.RayCast(
                now.WithY(before.Y + waistHeight), -Vector3.UnitY, out var ground, waistHeight + fall - maxDepth, GridGraph.Ground, triggers: false))
            return;
        now = ground.Point;
        rigid.Velocity = ((Vector3)rigid.Velocity).WithY(0);
    }

    internal void AfterStep()
    {
        var rigid = Rigid!;
        RestoreIfInvalid(rigid);
        if (addedVelocity != Vector3.Zero)
            RemoveAddedVelocity(rigid);
        if (IsKinematic)
        {
            rigid.Position = now + Vector3.Transform(middle, rotationNow);
            rigid.Orientation = rotationNow;
        }
        else
        {
            rotationNow = IsCharacter ? rotationNow : rigid.Orientation;
            now = rigid.Position - Vector3.Transform(middle, rotationNow);
            if (IsCharacter)
                StayAboveGround(rigid);
        }
        Show(now, rotationNow);
    }
}
