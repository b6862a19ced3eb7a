using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Engine;

/// <summary>
/// Simulates bodies, answers queries about colliders, and reports contacts and triggers. Queries see all colliders at their current positions. They include all
/// layers unless a mask is given, and triggers unless these are excluded. A cast ignores colliders that it starts in or on.
/// </summary>
public static partial class Physics
{
    private static readonly List<Followers> movedObjects = [];
    private static readonly List<Collider> movedColliders = [];
    private static readonly List<Component> addedEarly = [];
    private static readonly List<Body> bodies = [];
    private static ColliderTree tree = new();
    private static World? solver;
    private static long lastOrder;

    internal static readonly List<RigidPart> Movers = [];

    /// <summary>Acceleration of all bodies that use gravity, in units per second squared.</summary>
    public static Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    internal static World Solver => solver ??= MakeSolver();

    private static World MakeSolver()
    {
        var world = new World
        {
            SubstepCount = 2,
            BroadPhaseFilter = new Pairs(),
            NarrowPhaseFilter = new TriangleEdgeCollisionFilter(),
        };
        // Ignore pairs of static shapes: the ground alone has thousands of adjacent triangles.
        world.DynamicTree.Filter = static (one, two) => World.DefaultDynamicTreeFilter(one, two)
            && (one is not RigidBodyShape { RigidBody.MotionType: MotionType.Static } || two is not RigidBodyShape { RigidBody.MotionType: MotionType.Static });
        return world;
    }

    internal static RigidBody MakeRigid()
    {
        var rigid = Solver.CreateRigidBody();
        rigid.Friction = 0;
        // Only static bodies may sleep, because code can move the others at any time.
        rigid.DeactivationTime = TimeSpan.MaxValue;
        return rigid;
    }

    /// <summary>
    /// Adds all colliders and bodies of an object and its descendants before their first hooks run, so that queries in those hooks see the complete object.
    /// </summary>
    internal static void Admit(SceneObject root)
    {
        if (!root.ActiveInHierarchy)
            return;
        foreach (var component in root.ComponentList)
            if (component is Collider or Engine.Body && component.Enabled)
            {
                if (component is Collider collider)
                    Admit(collider);
                else
                    Admit((Body)component);
                if (!component.IsActivated)
                    addedEarly.Add(component);
            }
        foreach (var child in root.Transform.ChildList)
            Admit(child.Object);
    }

    internal static void Admit(Collider collider)
    {
        if (collider.IsInScene)
            return;
        if (collider.Order == 0)
            collider.Order = ++lastOrder;
        collider.ActivationCount++;
        collider.Measure();
        var halfSize = collider.HalfSizeWithMargin;
        collider.Leaf = tree.Add(collider, collider.Solid.Center - halfSize, collider.Solid.Center + halfSize);
        var followers = FollowersOf(collider.Transform);
        followers.Colliders.Add(collider);
        followers.Moved();
    }

    internal static void Dismiss(Collider collider)
    {
        if (!collider.IsInScene)
            return;
        tree.Remove(collider.Leaf);
        collider.Leaf = -1;
        collider.Part?.Remove();
        collider.Part = null;
        groundUsed.Remove(collider);
        collider.Carrier = null;
        collider.Transform.Followers?.Colliders.Remove(collider);
    }

    internal static void Admit(Body body)
    {
        if (body.Rigid is not null)
            return;
        body.Enter();
        bodies.Add(body);
        FollowersOf(body.Transform).Moved();
        EnqueueTree(body.Object);
    }

    internal static void Dismiss(Body body)
    {
        if (body.Rigid is null)
            return;
        body.Leave();
        bodies.Remove(body);
        EnqueueTree(body.Object);
    }

    /// <summary>Schedules an update of all colliders on an object and its descendants, because they now belong to a different solver body.</summary>
    private static void EnqueueTree(SceneObject o)
    {
        o.Transform.Followers?.Moved();
        foreach (var child in o.Transform.ChildList)
            EnqueueTree(child.Object);
    }

    private static Followers FollowersOf(Transform transform) => transform.Followers ??= new(transform);

    internal static void Enqueue(Collider collider) => collider.Transform.Followers?.Moved();

    internal static void Enqueue(Followers followers) => movedObjects.Add(followers);

    /// <summary>Updates the tree for everything that has moved since the last query.</summary>
    private static void Refresh()
    {
        for (int i = 0; i < movedObjects.Count; i++)
        {
            var followers = movedObjects[i];
            followers.IsWaiting = false;
            // The transform only reports its next movement after its position has been read.
            _ = followers.Transform.Position;
            foreach (var collider in followers.Colliders)
            {
                collider.Measure();
                var halfSize = collider.HalfSizeWithMargin;
                tree.Move(collider.Leaf, collider.Solid.Center - halfSize, collider.Solid.Center + halfSize);
                if (collider.HasMoved)
                    continue;
                collider.HasMoved = true;
                movedColliders.Add(collider);
            }
        }
        movedObjects.Clear();
    }

    /// <summary>Moves all bodies to their simulated positions. Called before the hooks of a frame's first physics step.</summary>
    internal static void BeginSteps()
    {
        foreach (var body in bodies)
            body.ShowSimulated();
    }

    /// <summary>Number of physics steps since the program started.</summary>
    internal static int StepCount { get; private set; }

    /// <summary>Share (0 to 1) of the next physics step that has already passed.</summary>
    internal static float StepShare { get; private set; }

    /// <summary>Simulates <see cref="Time.FixedStep"/> seconds, then reports contacts and triggers.</summary>
    internal static void Step()
    {
        StepCount++;
        RemoveInactive();
        Refresh();
        foreach (var collider in movedColliders)
            if (collider.IsInScene)
                UpdatePart(collider);
        bool anythingMoves = false;
        foreach (var body in bodies)
        {
            body.BeforeStep();
            anythingMoves |= !body.IsKinematic;
        }
        // Must follow `BeforeStep`, which moves the bodies to where code has put their objects.
        FindGround();
        if (anythingMoves)
        {
            Solver.Gravity = Gravity;
            Solver.Step(Time.FixedStep, false);
        }
        foreach (var body in bodies)
            body.AfterStep();
        for (int i = Movers.Count - 1; i >= 0; i--)
            if (!Movers[i].Settle())
                Movers.RemoveAt(i);
        Refresh();
        FindTouches();
        Report();
    }

    /// <summary>Moves interpolated bodies to a position between their last two steps, and measures the velocity of kinematic ones.</summary>
    internal static void Interpolate(float share)
    {
        StepShare = share;
        if (Time.Step <= 0)
            return;
        foreach (var body in bodies)
        {
            body.ShowBlend(share);
            body.Sample(Time.Step);
        }
    }

    internal static void Reset()
    {
        foreach (var body in bodies.ToArray())
            Dismiss(body);
        movedObjects.Clear();
        movedColliders.Clear();
        addedEarly.Clear();
        Movers.Clear();
        ForgetTouches();
        RigidPart.ColliderOfShape.Clear();
        tree = new();
        groundUsed.Clear();
        solver?.Dispose();
        solver = null;
        lastOrder = 0;
        Gravity = new(0, -9.81f, 0);
    }

    /// <summary>Removes colliders and bodies that were added before their hooks ran but never became active.</summary>
    private static void RemoveInactive()
    {
        foreach (var component in addedEarly)
            if (!component.IsActivated)
            {
                if (component is Collider collider)
                    Dismiss(collider);
                else if (component is Body body)
                    Dismiss(body);
            }
        addedEarly.Clear();
    }

    private static void UpdatePart(Collider collider)
    {
        collider.Carrier = null;
        for (var t = collider.Transform; t is not null && collider.Carrier is null; t = t.Parent)
            if (t.Followers is not null && t.Object.Get<Body>() is { Rigid: not null } body)
                collider.Carrier = body;
        if (collider.IsTrigger)
        {
            collider.Part?.Remove();
            collider.Part = null;
        }
        else if (collider.Part is not null || !collider.IsGround)
            (collider.Part ??= new(collider)).Update();
    }

    /// <summary>Returns whether two colliders may interact. Colliders of the same body don't.</summary>
    private static bool MayTouch(Collider a, Collider b) =>
        (a.Carrier is null || !ReferenceEquals(a.Carrier, b.Carrier))
        && a.Carrier is not { DetectsCollisions: false } && b.Carrier is not { DetectsCollisions: false }
        && a.Meets(b);

    private sealed class Pairs : IBroadPhaseFilter
    {
        public bool Filter(IDynamicTreeProxy one, IDynamicTreeProxy two) =>
            one is not ISolverShape a || two is not ISolverShape b || MayTouch(a.Collider, b.Collider);
    }
}

/// <summary>Keeps track of an object that has colliders or a body. Notified when the object's position, rotation or scale may have changed.</summary>
internal sealed class Followers(Transform transform)
{
    public readonly List<Collider> Colliders = [];

    public bool IsWaiting;

    public Transform Transform => transform;

    public void Moved()
    {
        if (IsWaiting)
            return;
        IsWaiting = true;
        Physics.Enqueue(this);
    }
}
