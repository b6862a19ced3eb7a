using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>
/// A shape of the solver that belongs to a collider. The solver remembers shapes for a while after they
/// have gone; the collider must not stay with them.
/// </summary>
internal interface ISolverShape
{
    Collider Collider { get; set; }
}

/// <summary>A collider's convex shape as its solver body has it.</summary>
internal sealed class SolidShape(Collider collider, Solid solid) : RigidBodyShape, ISolverShape
{
    public Collider Collider { get; set; } = collider;

    /// <summary>Around the solver body's own place and turn.</summary>
    public Solid Solid = solid;

    public override void SupportMap(in JVector direction, out JVector result) => result = Solid.Center + Solid.Support(direction);

    public override void GetCenter(out JVector point) => point = Solid.Center;

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        Quaternion turn = orientation;
        var turned = Solid;
        turned.X = Vector3.Transform(Solid.X, turn);
        turned.Y = Vector3.Transform(Solid.Y, turn);
        turned.Z = Vector3.Transform(Solid.Z, turn);
        Vector3 center = position + Vector3.Transform(Solid.Center, turn), reach = turned.Reach();
        box = new(center - reach, center + reach);
    }

    /// <summary>As heavy as the box around it.</summary>
    public override void CalculateMassInertia(out JSymmetricMatrix inertia, out JVector com, out float mass)
    {
        var size = Vector3.Max(Solid.Reach() * 2, new(0.01f));
        mass = size.X * size.Y * size.Z;
        var squares = size * size;
        com = Solid.Center;
        inertia = default;
        // Off-centre shapes turn harder.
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

/// <summary>What stands in the solver for one solid collider: shapes on its carrier's solver body, or on one of its own.</summary>
internal sealed class RigidPart(Collider collider)
{
    /// <summary>Faster than this is a jump to another place, not a push.</summary>
    public const float FastestPush = 60;

    private const int StepsUntilStatic = 25;

    public static readonly Dictionary<ulong, Collider> ColliderOfShape = [];
    private readonly List<RigidBodyShape> shapes = [];
    private Vector3 facesScale, goal;
    private Quaternion goalTurn;
    private int stillFor;

    public RigidBody? Host { get; private set; }

    private Body? carrier;

    public bool IsMover { get; private set; }

    /// <summary>Brings the solver up to date with the collider's place and shape.</summary>
    public void Update()
    {
        bool isNew = Host is null || !ReferenceEquals(carrier, collider.Carrier) || collider.Faces is not null && facesScale != collider.MeshPose.Scale;
        if (isNew)
        {
            Remove();
            carrier = collider.Carrier;
            Host = carrier?.Rigid ?? Physics.MakeRigid();
            if (carrier is null)
                StandStill();
        }
        if (carrier is not null)
        {
            var (place, turn) = carrier.SolverFrame;
            Shape(collider.Solid.SeenFrom(place, turn), isNew);
            return;
        }
        bool isMesh = collider.Faces is not null;
        var position = isMesh ? collider.MeshPose.Position : collider.Solid.Center;
        var rotation = collider.Transform.Rotation;
        // First to its place, since every shape on it moves along by itself.
        if (isNew)
            Place(position, rotation);
        if (isNew && isMesh)
            AddFaces();
        else if (!isMesh)
            Shape(collider.Solid.SeenFrom(position, rotation), isNew);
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
            carrier?.WeighAnew();
        }
        else if (shapes[0] is SolidShape shape && !shape.Solid.IsNearly(solid))
        {
            shape.Solid = solid;
            Physics.Solver.DynamicTree.Update(shape);
            carrier?.WeighAnew();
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
        (goal, goalTurn) = (position, rotation);
        Host!.Position = position;
        Host.Orientation = rotation;
        if (!IsMover)
            return;
        Host.Velocity = default;
        Host.AngularVelocity = default;
    }

    /// <summary>What a tween moves pushes bodies aside and carries those that stand on it.</summary>
    private void Push(Vector3 position, Quaternion rotation)
    {
        if (position == goal && rotation == goalTurn)
            return;
        var velocity = (position - goal) / Time.FixedStep;
        if (velocity.LengthSquared() > FastestPush * FastestPush)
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
        stillFor = 0;
        Host!.Velocity = velocity;
        Host.AngularVelocity = Spin(goalTurn, rotation);
        (goal, goalTurn) = (position, rotation);
    }

    /// <summary>After the step: exactly where it should be. False once it has stood still for a while.</summary>
    public bool Settle()
    {
        if (Host is null || carrier is not null)
            return IsMover = false;
        if (stillFor++ == 0)
            Place(goal, goalTurn);
        if (stillFor <= StepsUntilStatic)
            return true;
        StandStill();
        return IsMover = false;
    }

    /// <summary>Asleep: what is awake costs in every step, each face of the ground by itself.</summary>
    private void StandStill()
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
            carrier.WeighAnew();
        }
        foreach (var shape in shapes)
            ((ISolverShape)shape).Collider = null!;
        shapes.Clear();
        Host = null;
        carrier = null;
    }

    /// <summary>The angular velocity that turns one rotation into another within a step.</summary>
    public static Vector3 Spin(Quaternion from, Quaternion to)
    {
        var turn = to * Quaternion.Conjugate(from);
        if (turn.W < 0)
            turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        float length = axis.Length();
        return length < 1e-6f ? Vector3.Zero : axis / length * (2 * MathF.Atan2(length, turn.W) / Time.FixedStep);
    }
}
