using System.Numerics;

namespace Game;

/// <summary>Tells who enters the object's trigger.</summary>
public partial class TouchTriggerer : Component
{
    /// <summary>Tells once only.</summary>
    public bool disableAfterTrigger;

    /// <summary>Silent: spent, or paused by its owner.</summary>
    public bool isDisabled;

    /// <summary>Tells of objects that are no actors, too.</summary>
    public bool objectTriggerer;

    public event Action<SceneObject>? OnTouchTriggeredObject;
    public event Action<QVActor>? OnTouchTriggered;

    /// <summary>The actor and where the relay stands.</summary>
    public event Action<QVActor, Vector3>? OnTouchTriggeredWithPos;

    public event Action<QVActor, TouchTriggerer>? OnTouchTriggeredWithSelf;

    /// <summary>Makes it fit for its next use from a pool. Who listens to objects stays.</summary>
    public void Reset()
    {
        disableAfterTrigger = isDisabled = false;
        OnTouchTriggered = null;
        OnTouchTriggeredWithPos = null;
        OnTouchTriggeredWithSelf = null;
    }

    protected override void TriggerEntered(Collider other)
    {
        if (isDisabled)
            return;
        if (objectTriggerer)
        {
            // Spent by the first touch of any kind.
            isDisabled = disableAfterTrigger;
            if (!other.Object.Alive() || ReferenceEquals(other.Object, Object))
            {
                Log.Error("Here called errorrr");
                return;
            }
            OnTouchTriggeredObject?.Invoke(other.Object);
        }
        if (other.Get<QVActor>() is not { } actor)
            return;
        isDisabled |= disableAfterTrigger;
        OnTouchTriggered?.Invoke(actor);
        OnTouchTriggeredWithSelf?.Invoke(actor, this);
        OnTouchTriggeredWithPos?.Invoke(actor, Transform.Position);
    }
}
