using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Engine;

/// <summary>Colliders, bodies, casts and reports of touch.</summary>
public static partial class Physics
{
    private static readonly List<Followers> moved = [];
    private static readonly List<Collider> stirred = [];
    private static readonly List<Component> unproven = [];
    private static readonly List<Body> bodies = [];
    private static ColliderTree tree = new();
    private static World? solver;
    private static long lastOrder;

    internal static readonly List<RigidPart> Movers = [];

    /// <summary>Pull on every body that uses gravity, in units per second squared.</summary>
    public static Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    internal static World Solver => solver ??= MakeSolver();

    private static World MakeSolver()
    {
        var made = new World
        {
            SubstepCount = 2,
            BroadPhaseFilter = new Pairs(),
            NarrowPhaseFilter = new TriangleEdgeCollisionFilter(),
        };
        // The thousands of faces of the ground are no pairs of neighbours to watch.
        made.DynamicTree.Filter = static (one, two) => World.DefaultDynamicTreeFilter(one, two)
            && (one is not RigidBodyShape { RigidBody.MotionType: MotionType.Static } || two is not RigidBodyShape { RigidBody.MotionType: MotionType.Static });
        return made;
    }

    internal static RigidBody MakeRigid()
    {
        var rigid = Solver.CreateRigidBody();
        rigid.Friction = 0;
        // Only what is static may sleep: code moves the others at any time.
        rigid.DeactivationTime = TimeSpan.MaxValue;
        return rigid;
    }

    // Coming and going.

    /// <summary>Takes in all colliders and bodies of a tree before its first hook runs, so that casts see it whole.</summary>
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
                    unproven.Add(component);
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
        collider.Entry++;
        collider.Measure();
        var reach = collider.Solid.Reach();
        collider.Leaf = tree.Add(collider, collider.Solid.Center - reach, collider.Solid.Center + reach);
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

    /// <summary>The colliders below a new body, or one that has gone, belong to another solver body now.</summary>
    private static void EnqueueTree(SceneObject o)
    {
        o.Transform.Followers?.Moved();
        foreach (var child in o.Transform.ChildList)
            EnqueueTree(child.Object);
    }

    private static Followers FollowersOf(Transform transform) => transform.Followers ??= new(transform);

    internal static void Enqueue(Collider collider) => collider.Transform.Followers?.Moved();

    internal static void Enqueue(Followers followers) => moved.Add(followers);

    /// <summary>Brings the tree up to date with everything that has moved since the last question.</summary>
    private static void Refresh()
    {
        for (int i = 0; i < moved.Count; i++)
        {
            var followers = moved[i];
            followers.IsWaiting = false;
            // The look at the pose also arms the next notice.
            _ = followers.Transform.Position;
            foreach (var collider in followers.Colliders)
            {
                collider.Measure();
                var reach = collider.Solid.Reach();
                tree.Move(collider.Leaf, collider.Solid.Center - reach, collider.Solid.Center + reach);
                if (collider.HasStirred)
                    continue;
                collider.HasStirred = true;
                stirred.Add(collider);
            }
        }
        moved.Clear();
    }

    // The step.

    /// <summary>Before the hooks of the first fixed step of a frame.</summary>
    internal static void BeginSteps()
    {
        foreach (var body in bodies)
            body.ShowSimulated();
    }

    /// <summary>One step of <see cref="Time.FixedStep"/>, then the contact and trigger reports.</summary>
    internal static void Step()
    {
        DropUnproven();
        Refresh();
        foreach (var collider in stirred)
            if (collider.IsInScene)
                UpdatePart(collider);
        bool anythingMoves = false;
        foreach (var body in bodies)
        {
            body.BeforeStep();
            anythingMoves |= !body.IsKinematic;
        }
        // Only now are they where code has put them.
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

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal static void Interpolate(float part)
    {
        if (Time.Step <= 0)
            return;
        foreach (var body in bodies)
        {
            body.ShowBlend(part);
            body.Sample(Time.Step);
        }
    }

    internal static void Reset()
    {
        foreach (var body in bodies.ToArray())
            Dismiss(body);
        moved.Clear();
        stirred.Clear();
        unproven.Clear();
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

    /// <summary>What was taken in before its hooks, and never became active after all, goes again.</summary>
    private static void DropUnproven()
    {
        foreach (var component in unproven)
            if (!component.IsActivated)
            {
                if (component is Collider collider)
                    Dismiss(collider);
                else if (component is Body body)
                    Dismiss(body);
            }
        unproven.Clear();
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

    /// <summary>May these two touch at all?</summary>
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

/// <summary>The colliders and the body of one object, told whenever its pose may have changed.</summary>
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
