using System.Numerics;

namespace Engine;

/// <summary>What a body cannot do by itself.</summary>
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

/// <summary>Moves its object by forces, or (kinematic) pushes others as code moves it. Its shape is that of all colliders on and below its object.</summary>
public sealed class Body : Component
{
    private Vector3 velocity;

    /// <summary>Moved by code alone; forces do not count.</summary>
    public bool IsKinematic { get; set; }

    public float Mass { get; set; } = 1;

    public bool UsesGravity { get; set; } = true;

    /// <summary>Share of the speed lost per second.</summary>
    public float Drag { get; set; }

    public float AngularDrag { get; set; } = 0.05f;

    public Freeze Frozen { get; set; }

    /// <summary>Off: passes through everything and reports nothing.</summary>
    public bool DetectsCollisions { get; set; } = true;

    /// <summary>Shows the blend of its last two steps between steps.</summary>
    public bool Interpolates { get; set; }

    /// <summary>Units per second, true also while a tween or a path moves the object. Setting it on a kinematic body does nothing.</summary>
    [NotAuthored]
    public Vector3 Velocity
    {
        get => velocity;
        set
        {
            if (!IsKinematic)
                velocity = value;
        }
    }

    /// <summary>Radians per second around each axis.</summary>
    [NotAuthored] public Vector3 AngularVelocity { get; set; }

    /// <summary>The place in the simulation. Setting it moves the object at once.</summary>
    [NotAuthored]
    public Vector3 Position
    {
        get => Transform.Position;
        set => Transform.Position = value;
    }

    [NotAuthored]
    public Quaternion Rotation
    {
        get => Transform.Rotation;
        set => Transform.Rotation = value;
    }

    /// <summary>Goes there in the next step, pushing what stands in the way.</summary>
    public void MoveTo(Vector3 position) => Position = position;

    public void TurnTo(Quaternion rotation) => Rotation = rotation;

    /// <summary>Changes the velocity at once, whatever the mass.</summary>
    public void AddVelocity(Vector3 change) => Velocity += change;

    /// <summary>Units per second squared during the next step, whatever the mass.</summary>
    public void Accelerate(Vector3 acceleration) => Velocity += acceleration * Time.FixedStep;

    /// <summary>A force during the next step.</summary>
    public void AddForce(Vector3 force) => Accelerate(force / Mass);

    public void AddImpulse(Vector3 impulse) => AddVelocity(impulse / Mass);
}
