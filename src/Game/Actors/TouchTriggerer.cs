using System.Numerics;

namespace Game;

/// <summary>Tells who enters the object's trigger.</summary>
[NotBuilt]
public partial class TouchTriggerer : Component
{
    /// <summary>Tells once only.</summary>
    public bool disableAfterTrigger;

    public bool isDisabled;

    /// <summary>Tells of objects that are no actors, too.</summary>
    public bool objectTriggerer;

    public event Action<SceneObject>? OnTouchTriggeredObject;
    public event Action<QVActor>? OnTouchTriggered;

    /// <summary>The actor and where the relay stands.</summary>
    public event Action<QVActor, Vector3>? OnTouchTriggeredWithPos;

    public event Action<QVActor, TouchTriggerer>? OnTouchTriggeredWithSelf;

    /// <summary>Makes it fit for its next use from a pool.</summary>
    [NotBuilt]
    public void Reset() => NotBuilt.Report();
}
