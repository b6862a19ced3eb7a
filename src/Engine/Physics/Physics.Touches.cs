using System.Numerics;
using Jitter2.Dynamics;

namespace Engine;

/// <summary>Who touches whom, step by step, and the reports of it.</summary>
public static partial class Physics
{
    private static readonly Dictionary<(long, long), Touch> touchOfPair = [];
    private static readonly List<Touch> touches = [];
    private static readonly List<Touch> reports = [];
    private static readonly Stack<Touch> spare = [];
    private static int step;

    private sealed class Touch
    {
        public Collider A = null!, B = null!;
        public int EntryA, EntryB;

        /// <summary>The last step in which they touched.</summary>
        public int SeenIn;
        public bool IsSolid;
        public State State;
        public Vector3 Point;

        /// <summary>Points from B to A.</summary>
        public Vector3 Normal;

        /// <summary>Both are still what they were when they met.</summary>
        public bool IsValid => A.IsInScene && B.IsInScene && A.Entry == EntryA && B.Entry == EntryB;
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
        foreach (var collider in stirred)
        {
            if (!collider.IsInScene || !collider.IsActiveAndEnabled)
                continue;
            var reach = collider.Solid.Reach();
            var visitor = new Neighbours(collider);
            tree.Overlap(collider.Solid.Center - reach, collider.Solid.Center + reach, ref visitor);
        }
        FindContacts();
        int kept = 0;
        for (int i = 0; i < touches.Count; i++)
        {
            var touch = touches[i];
            bool isValid = touch.IsValid;
            // A pair of which neither has moved is as it was.
            if (isValid && !touch.IsSolid && !touch.A.HasStirred && !touch.B.HasStirred && MayTouch(touch.A, touch.B))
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
                Spare(touch);
        }
        touches.RemoveRange(kept, touches.Count - kept);
        foreach (var collider in stirred)
            collider.HasStirred = false;
        stirred.Clear();
    }

    private readonly struct Neighbours(Collider collider) : ITreeVisitor
    {
        public void Visit(Collider other)
        {
            if (ReferenceEquals(other, collider) || !collider.IsTrigger && !other.IsTrigger)
                return;
            // Of two that have both moved, the younger one asks.
            if (other.HasStirred && other.Order > collider.Order)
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
            touch = spare.Count > 0 ? spare.Pop() : new();
            touchOfPair.Add((a.Order, b.Order), touch);
            touches.Add(touch);
        }
        (touch.A, touch.B, touch.EntryA, touch.EntryB) = (a, b, a.Entry, b.Entry);
        (touch.SeenIn, touch.IsSolid, touch.State) = (step, isSolid, State.Entered);
        return touch;
    }

    /// <summary>It knows nobody until it is needed again: a world that has gone would stay in memory.</summary>
    private static void Spare(Touch touch)
    {
        touch.A = touch.B = null!;
        spare.Push(touch);
    }

    /// <summary>The touches of solid colliders come from the solver.</summary>
    private static void FindContacts()
    {
        foreach (var body in bodies)
        {
            body.Floor = null;
            if (body.IsKinematic)
                continue;
            foreach (var arbiter in body.Rigid!.Contacts)
            {
                // What slides has lost its contact points by the end of each step; that the pair is known says enough.
                ReadContact(body, ref arbiter.Handle.Data);
            }
        }
    }

    private static void ReadContact(Body body, ref ContactData data)
    {
        if (!RigidPart.ColliderOfShape.TryGetValue(data.Key.Key1, out var one) || !RigidPart.ColliderOfShape.TryGetValue(data.Key.Key2, out var two))
            return;
        // The solver's normal points from the first to the second.
        ref var contact = ref data.Contact0;
        Vector3 normal = contact.Normal;
        bool isFirst = ReferenceEquals(one.Carrier, body);
        if ((isFirst ? -normal.Y : normal.Y) > 0.6f)
            body.Floor = isFirst ? two : one;
        if (((one.Object.HeardHooks | two.Object.HeardHooks | (one.Carrier?.Object.HeardHooks ?? 0) | (two.Carrier?.Object.HeardHooks ?? 0)) & Hooks.Contact)
            == 0)
            return;
        var touch = Note(one, two, true);
        touch.Normal = ReferenceEquals(touch.A, two) ? normal : -normal;
        touch.Point = (Vector3)data.Body1.Data.Position + contact.RelativePosition1;
    }

    private static void Report()
    {
        foreach (var touch in reports)
        {
            if (touch.IsValid)
            {
                Tell(touch, touch.A, touch.B, touch.Normal);
                Tell(touch, touch.B, touch.A, -touch.Normal);
            }
            if (touch.State == State.Left)
                Spare(touch);
        }
        reports.Clear();
    }

    /// <summary>Tells the components on the collider's object, and on that of the body that carries it.</summary>
    private static void Tell(Touch touch, Collider own, Collider other, Vector3 normal)
    {
        var carrier = own.Carrier;
        Tell(own.Object, touch, other, normal);
        if (carrier.Alive() && !ReferenceEquals(carrier.Object, own.Object))
            Tell(carrier.Object, touch, other, normal);
    }

    private static void Tell(SceneObject o, Touch touch, Collider other, Vector3 normal)
    {
        var hook = touch.IsSolid ? Hooks.Contact : Hooks.Trigger;
        if ((o.HeardHooks & hook) == 0)
            return;
        for (int i = 0; i < o.ComponentList.Count; i++)
        {
            var component = o.ComponentList[i];
            // A hook before may have ended the touch.
            if (!touch.IsValid)
                return;
            if (!component.IsActivated || (Lifecycle.HooksOf(component.GetType()) & hook) == 0)
                continue;
            try
            {
                switch (touch.State)
                {
                    case State.Entered when touch.IsSolid:
                        component.CallContactEntered(new(other, touch.Point, normal));
                        break;
                    case State.Stays when touch.IsSolid:
                        component.CallContactStayed(new(other, touch.Point, normal));
                        break;
                    case State.Left when touch.IsSolid:
                        component.CallContactLeft(new(other, touch.Point, normal));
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
