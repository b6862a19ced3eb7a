using System.Numerics;
using Jitter2.Dynamics;

namespace Engine;

// Finds touching colliders every physics step and reports them to their components.
public static partial class Physics
{
    private static readonly Dictionary<(long, long), Touch> touchOfPair = [];
    private static readonly List<Touch> touches = [];
    private static readonly List<Touch> reports = [];
    private static readonly Stack<Touch> recycled = [];
    private static int step;

    private sealed class Touch
    {
        public Collider A = null!, B = null!;
        public int ActivationCountA, ActivationCountB;

        /// <summary>Number of the last physics step in which the colliders touched.</summary>
        public int SeenIn;
        public bool IsSolid;
        public State State;

        /// <summary>Points from B to A.</summary>
        public Vector3 Normal;

        /// <summary>Whether both colliders have stayed active since the touch began.</summary>
        public bool IsValid => A.IsInScene && B.IsInScene && A.ActivationCount == ActivationCountA && B.ActivationCount == ActivationCountB;
    }

    private enum State
    {
        Entered,
        Stays,
        Left,
    }

    private static void FindTouches()
    {
        step++;
        foreach (var collider in movedColliders)
        {
            if (!collider.IsInScene || !collider.IsActiveAndEnabled)
                continue;
            var halfSize = collider.Solid.HalfSize();
            var visitor = new Neighbors(collider);
            tree.Overlap(collider.Solid.Center - halfSize, collider.Solid.Center + halfSize, ref visitor);
        }
        FindContacts();
        int kept = 0;
        for (int i = 0; i < touches.Count; i++)
        {
            var touch = touches[i];
            bool isValid = touch.IsValid;
            // If neither collider has moved, they still touch.
            if (isValid && !touch.IsSolid && !touch.A.HasMoved && !touch.B.HasMoved && MayTouch(touch.A, touch.B))
                (touch.SeenIn, touch.State) = (step, touch.SeenIn == step ? touch.State : State.Stays);
            if (isValid && touch.SeenIn == step)
            {
                touches[kept++] = touch;
                reports.Add(touch);
                continue;
            }
            touchOfPair.Remove((touch.A.Order, touch.B.Order));
            touch.State = State.Left;
            if (isValid)
                reports.Add(touch);
            else
                Recycle(touch);
        }
        touches.RemoveRange(kept, touches.Count - kept);
        foreach (var collider in movedColliders)
            collider.HasMoved = false;
        movedColliders.Clear();
    }

    private readonly struct Neighbors(Collider collider) : ITreeVisitor
    {
        public void Visit(Collider other)
        {
            if (ReferenceEquals(other, collider) || !collider.IsTrigger && !other.IsTrigger)
                return;
            // If both colliders have moved, only the newer one checks the pair.
            if (other.HasMoved && other.Order > collider.Order)
                return;
            if (MayTouch(collider, other) && other.IsActiveAndEnabled && collider.Touches(other))
                Note(collider, other, false);
        }
    }

    private static Touch Note(Collider a, Collider b, bool isSolid)
    {
        if (a.Order > b.Order)
            (a, b) = (b, a);
        if (touchOfPair.TryGetValue((a.Order, b.Order), out var touch) && touch.IsValid)
        {
            if (touch.SeenIn != step)
                touch.State = State.Stays;
            touch.SeenIn = step;
            touch.IsSolid = isSolid;
            return touch;
        }
        if (touch is null)
        {
            touch = recycled.Count > 0 ? recycled.Pop() : new();
            touchOfPair.Add((a.Order, b.Order), touch);
            touches.Add(touch);
        }
        touch.A = a;
        touch.B = b;
        touch.ActivationCountA = a.ActivationCount;
        touch.ActivationCountB = b.ActivationCount;
        touch.SeenIn = step;
        touch.IsSolid = isSolid;
        touch.State = State.Entered;
        return touch;
    }

    /// <summary>Keeps a touch for reuse. Clears its references, which would otherwise keep an unloaded world in memory.</summary>
    private static void Recycle(Touch touch)
    {
        touch.A = touch.B = null!;
        recycled.Push(touch);
    }

    /// <summary>Reads the contacts of solid colliders from the solver, and the floor that each body stands on.</summary>
    private static void FindContacts()
    {
        foreach (var body in bodies)
        {
            body.Floor = null;
            if (body.IsKinematic)
                continue;
            foreach (var arbiter in body.Rigid!.Contacts)
            {
                // Don't require contact points: sliding bodies have lost theirs by the end of a step. It is enough that the solver knows the pair.
                ReadContact(body, ref arbiter.Handle.Data);
            }
        }
    }

    private static void ReadContact(Body body, ref ContactData data)
    {
        if (!RigidPart.ColliderOfShape.TryGetValue(data.Key.Key1, out var one) || !RigidPart.ColliderOfShape.TryGetValue(data.Key.Key2, out var two))
            return;
        // The solver's normal points from the first collider to the second.
        Vector3 normal = data.Contact0.Normal;
        bool isFirst = ReferenceEquals(one.Carrier, body);
        if ((isFirst ? -normal.Y : normal.Y) > 0.6f)
            body.Floor = isFirst ? two : one;
        if (((one.Object.HeardHooks | two.Object.HeardHooks | (one.Carrier?.Object.HeardHooks ?? 0) | (two.Carrier?.Object.HeardHooks ?? 0)) & Hooks.Contact)
            == 0)
            return;
        var touch = Note(one, two, true);
        touch.Normal = ReferenceEquals(touch.A, two) ? normal : -normal;
    }

    private static void Report()
    {
        foreach (var touch in reports)
        {
            if (touch.IsValid)
            {
                Notify(touch, touch.A, touch.B, touch.Normal);
                Notify(touch, touch.B, touch.A, -touch.Normal);
            }
            if (touch.State == State.Left)
                Recycle(touch);
        }
        reports.Clear();
    }

    /// <summary>Notifies the components on the collider's object and on the object of the body it belongs to.</summary>
    private static void Notify(Touch touch, Collider own, Collider other, Vector3 normal)
    {
        var carrier = own.Carrier;
        Notify(own.Object, touch, other, normal);
        if (carrier.Alive() && !ReferenceEquals(carrier.Object, own.Object))
            Notify(carrier.Object, touch, other, normal);
    }

    private static void Notify(SceneObject o, Touch touch, Collider other, Vector3 normal)
    {
        var hook = touch.IsSolid ? Hooks.Contact : Hooks.Trigger;
        if ((o.HeardHooks & hook) == 0)
            return;
        for (int i = 0; i < o.ComponentList.Count; i++)
        {
            var component = o.ComponentList[i];
            // A previous hook may have ended the touch.
            if (!touch.IsValid)
                return;
            if (!component.IsActivated || (Lifecycle.HooksOf(component.GetType()) & hook) == 0)
                continue;
            try
            {
                switch (touch.State)
                {
                    case State.Entered when touch.IsSolid:
                        component.CallContactEntered(new(other, normal));
                        break;
                    case State.Stays when touch.IsSolid:
                        component.CallContactStayed(new(other, normal));
                        break;
                    case State.Left when touch.IsSolid:
                        component.CallContactLeft(new(other, normal));
                        break;
                    case State.Entered:
                        component.CallTriggerEntered(other);
                        break;
                    case State.Stays:
                        component.CallTriggerStayed(other);
                        break;
                    default:
                        component.CallTriggerLeft(other);
                        break;
                }
            }
            catch (Exception e)
            {
                Log.Exception(e, component);
            }
        }
    }

    private static void ForgetTouches()
    {
        touchOfPair.Clear();
        touches.Clear();
        reports.Clear();
    }
}
