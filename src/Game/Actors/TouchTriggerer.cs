using System.Numerics;

namespace Game;

/// <summary>Raises events when an actor enters the object's trigger.</summary>
public class TouchTriggerer : Component
{
    /// <summary>Whether to report only the first contact.</summary>
    public bool disableAfterTrigger;

    /// <summary>Whether nothing is reported. Set after the first contact if only that one is reported, and by owners that pause the component.</summary>
    public bool isDisabled;

    /// <summary>Whether to report all objects, not only actors.</summary>
    public bool objectTriggerer;

    public Event<SceneObject> OnTouchTriggeredObject = new();
    public Event<QVActor> OnTouchTriggered = new();

    /// <summary>Raised when an actor has entered the trigger. Arguments: the actor, and the position of this object.</summary>
    public Event<QVActor, Vector3> OnTouchTriggeredWithPos = new();

    public Event<QVActor, TouchTriggerer> OnTouchTriggeredWithSelf = new();

    /// <summary>Prepares the component for its next use from a pool. Listeners of <see cref="OnTouchTriggeredObject"/> are kept.</summary>
    public void Reset()
    {
        disableAfterTrigger = isDisabled = false;
        OnTouchTriggered.Clear();
        OnTouchTriggeredWithPos.Clear();
        OnTouchTriggeredWithSelf.Clear();
    }

    protected override void TriggerEntered(Collider other)
    {
        if (isDisabled)
            return;
        if (objectTriggerer)
        {
            // Any contact counts as the first one, even if the object isn't an actor.
            isDisabled = disableAfterTrigger;
            if (!other.Object.Alive() || ReferenceEquals(other.Object, Object))
            {
                Log.Error("Here called errorrr");
                return;
            }
            OnTouchTriggeredObject.Raise(other.Object);
        }
        if (other.Get<QVActor>() is not { } actor)
            return;
        isDisabled |= disableAfterTrigger;
        OnTouchTriggered.Raise(actor);
        OnTouchTriggeredWithSelf.Raise(actor, this);
        OnTouchTriggeredWithPos.Raise(actor, Transform.Position);
    }
}
