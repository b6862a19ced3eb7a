using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>
/// A solver shape that belongs to a collider. The reference is cleared when the shape is removed, because the solver keeps removed shapes in memory for a
/// while.
/// </summary>
internal interface ISolverShape
{
    Collider Collider { get; set; }
}

/// <summary>The solver's copy of a collider's convex shape.</summary>
internal sealed class SolidShape(Collider collider, Solid solid) : RigidBodyShape, ISolverShape
{
    public Collider Collider { get; set; } = collider;

    /// <summary>The shape, relative to the position and rotation of the solver body.</summary>
    public Solid Solid = solid;

    public override void SupportMap(in JVector direction, out JVector result) => result = Solid.Center + Solid.Support(direction);

    public override void GetCenter(out JVector point) => point = Solid.Center;

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        Quaternion rotation = orientation;
        var rotated = Solid;
        rotated.X = Vector3.Transform(Solid.X, rotation);
        rotated.Y = Vector3.Transform(Solid.Y, rotation);
        rotated.Z = Vector3.Transform(Solid.Z, rotation);
        Vector3 center = position + Vector3.Transform(Solid.Center, rotation), halfSize = rotated.HalfSize();
        box = new(center - halfSize, center + halfSize);
    }

    /// <summary>Uses the volume of the bounding box as the mass.</summary>
    public override void CalculateMassInertia(out JSymmetricMatrix inertia, out JVector com, out float mass)
    {
        var size = Vector3.Max(Solid.HalfSize() * 2, new(0.01f));
        mass = size.X * size.Y * size.Z;
        var squares = size * size;
        com = Solid.Center;
        inertia = default;
        // The farther a shape is from the center, the harder it is to rotate.
        var off = Solid.Center * Solid.Center;
        inertia.M11 = mass * ((squares.Y + squares.Z) / 12 + off.Y + off.Z);
        inertia.M22 = mass * ((squares.X + squares.Z) / 12 + off.X + off.Z);
        inertia.M33 = mass * ((squares.X + squares.Y) / 12 + off.X + off.Y);
    }
}

/// <summary>One triangle of a mesh collider.</summary>
internal sealed class FaceShape(Collider collider, TriangleMesh mesh, int index) : TriangleShape(mesh, index), ISolverShape
{
    public Collider Collider { get; set; } = collider;
}

/// <summary>
/// Represents a solid collider in the solver. Its shapes belong to the solver body of its <see cref="Body"/> or, if it has none, to a separate solver body.
/// </summary>
internal sealed class RigidPart(Collider collider)
{
    /// <summary>Maximum speed, in units per second, at which a moving collider pushes others. Anything faster counts as a teleport.</summary>
    public const float MaxPushSpeed = 60;

    private const int StepsUntilStatic = 25;

    public static readonly Dictionary<ulong, Collider> ColliderOfShape = [];
    private readonly List<RigidBodyShape> shapes = [];
    private Vector3 facesScale, targetPosition;
    private Quaternion targetRotation;
    private int stepsWithoutMovement;

    public RigidBody? Host { get; private set; }

    private Body? carrier;

    public bool IsMover { get; private set; }

    /// <summary>Updates the solver with the collider's current position and shape.</summary>
    public void Update()
    {
        bool isNew = Host is null || !ReferenceEquals(carrier, collider.Carrier) || collider.Faces is not null && facesScale != collider.MeshPose.Scale;
        if (isNew)
        {
            Remove();
            carrier = collider.Carrier;
            Host = carrier?.Rigid ?? Physics.MakeRigid();
            if (carrier is null)
                MakeStatic();
        }
        if (carrier is not null)
        {
            var (carrierPosition, carrierRotation) = carrier.SolverFrame;
            Shape(collider.Solid.RelativeTo(carrierPosition, carrierRotation), isNew);
            return;
        }
        bool isMesh = collider.Faces is not null;
        var position = isMesh ? collider.MeshPose.Position : collider.Solid.Center;
        var rotation = collider.Transform.Rotation;
        // Set the position before adding shapes, because moving the solver body updates each of its shapes.
        if (isNew)
            Place(position, rotation);
        if (isNew && isMesh)
            AddFaces();
        else if (!isMesh)
            Shape(collider.Solid.RelativeTo(position, rotation), isNew);
        if (!isNew)
            Push(position, rotation);
    }

    private void Shape(in Solid solid, bool isNew)
    {
        if (isNew)
        {
            shapes.Add(new SolidShape(collider, solid));
            ColliderOfShape[shapes[0].ShapeId] = collider;
            Host!.AddShape(shapes[0], MassInertiaUpdateMode.Preserve);
            carrier?.InvalidateMass();
        }
        else if (shapes[0] is SolidShape shape && !shape.Solid.IsNearly(solid))
        {
            shape.Solid = solid;
            Physics.Solver.DynamicTree.Update(shape);
            carrier?.InvalidateMass();
        }
    }

    private void AddFaces()
    {
        facesScale = collider.MeshPose.Scale;
        var corners = collider.Faces!.Corners;
        var triangles = new List<JTriangle>(corners.Length / 3);
        for (int i = 0; i + 2 < corners.Length; i += 3)
        {
            Vector3 a = corners[i] * facesScale, b = corners[i + 1] * facesScale, c = corners[i + 2] * facesScale;
            if (Vector3.Cross(b - a, c - a).LengthSquared() > 1e-12f)
                triangles.Add(collider.MeshPose.IsMirrored ? new(a, c, b) : new(a, b, c));
        }
        if (triangles.Count == 0)
            return;
        var mesh = new TriangleMesh(triangles, true);
        for (int i = 0; i < mesh.Indices.Length; i++)
        {
            shapes.Add(new FaceShape(collider, mesh, i));
            ColliderOfShape[shapes[i].ShapeId] = collider;
        }
        Host!.AddShapes(shapes, MassInertiaUpdateMode.Preserve);
    }

    private void Place(Vector3 position, Quaternion rotation)
    {
        targetPosition = position;
        targetRotation = rotation;
        Host!.Position = position;
        Host.Orientation = rotation;
        if (!IsMover)
            return;
        Host.Velocity = default;
        Host.AngularVelocity = default;
    }

    /// <summary>
    /// Moves the solver body with a velocity instead of teleporting it, so that a collider moved by a tween pushes bodies aside and carries those standing on
    /// it.
    /// </summary>
    private void Push(Vector3 position, Quaternion rotation)
    {
        if (position == targetPosition && rotation == targetRotation)
            return;
        var velocity = (position - targetPosition) / Time.FixedStep;
        if (velocity.LengthSquared() > MaxPushSpeed * MaxPushSpeed)
        {
            Place(position, rotation);
            return;
        }
        if (!IsMover)
        {
            IsMover = true;
            Physics.Movers.Add(this);
            Host!.MotionType = MotionType.Kinematic;
            Host.DeactivationTime = TimeSpan.MaxValue;
        }
        stepsWithoutMovement = 0;
        Host!.Velocity = velocity;
        Host.AngularVelocity = Spin(targetRotation, rotation);
        targetPosition = position;
        targetRotation = rotation;
    }

    /// <summary>
    /// Sets the exact position after a step. Returns false if this is no longer necessary, usually because the collider has stood still for a while.
    /// </summary>
    public bool Settle()
    {
        if (Host is null || carrier is not null)
            return IsMover = false;
        if (stepsWithoutMovement++ == 0)
            Place(targetPosition, targetRotation);
        if (stepsWithoutMovement <= StepsUntilStatic)
            return true;
        MakeStatic();
        return IsMover = false;
    }

    /// <summary>Makes the solver body static and lets it sleep. Otherwise every triangle of the ground would take time in every step.</summary>
    private void MakeStatic()
    {
        Host!.MotionType = MotionType.Static;
        Host.DeactivationTime = TimeSpan.Zero;
    }

    public void Remove()
    {
        if (Host is null)
            return;
        foreach (var shape in shapes)
            ColliderOfShape.Remove(shape.ShapeId);
        if (carrier is null)
            Physics.Solver.Remove(Host);
        else if (ReferenceEquals(carrier.Rigid, Host))
        {
            foreach (var shape in shapes)
                Host.RemoveShape(shape, MassInertiaUpdateMode.Preserve);
            carrier.InvalidateMass();
        }
        foreach (var shape in shapes)
            ((ISolverShape)shape).Collider = null!;
        shapes.Clear();
        Host = null;
        carrier = null;
    }

    /// <summary>Returns the angular velocity that turns one rotation into another within one physics step.</summary>
    public static Vector3 Spin(Quaternion from, Quaternion to)
    {
        var rotation = to * Quaternion.Conjugate(from);
        if (rotation.W < 0)
            rotation = -rotation;
        var axis = new Vector3(rotation.X, rotation.Y, rotation.Z);
        float length = axis.Length();
        return length < 1e-6f ? Vector3.Zero : axis / length * (2 * MathF.Atan2(length, rotation.W) / Time.FixedStep);
    }
}
