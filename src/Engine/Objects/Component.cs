using System.Collections;

namespace Engine;

/// <summary>Behaviour on a <see cref="SceneObject"/>. Override the hooks you need; those not overridden cost nothing.</summary>
public abstract class Component : EngineObject
{
    private bool enabled = true;
    internal List<Routine>? Routines;
    internal long Serial;
    internal bool WasCreated;
    internal bool IsInCreated;
    internal bool IsActivated;
    internal bool WasStarted;

    /// <summary>The object that carries this component.</summary>
    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    /// <summary>The object's name.</summary>
    public override string Name
    {
        get => Object is null ? GetType().Name : Object.Name;
        set => Object.Name = value;
    }

    /// <summary>The component's own switch. A disabled component gets no hooks and its routines end.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value || IsDestroyed)
                return;
            enabled = value;
            if (!Object.IsLive || !WasCreated && !IsInCreated)
                return;
            if (value && Object.ActiveInHierarchy)
                Lifecycle.Activate(this);
            else if (!value && (IsActivated || IsInCreated))
                Lifecycle.Deactivate(this);
        }
    }

    /// <summary>Enabled, and its object and all parents are active.</summary>
    public bool IsActiveAndEnabled => enabled && !IsDestroyed && Object.ActiveInHierarchy;

    // Hooks, in the order in which a component meets them.

    /// <summary>Once, when the object is made (or first activated). The creator sets its fields only after this.</summary>
    protected internal virtual void Created() { }

    /// <summary>Each time the component becomes active.</summary>
    protected internal virtual void Activated() { }

    /// <summary>Once, before the first fixed, frame or late hook.</summary>
    protected internal virtual void Started() { }

    /// <summary>Every 0.02 s of game time.</summary>
    protected internal virtual void FixedFrame() { }

    protected internal virtual void Frame() { }

    /// <summary>After every frame hook of the frame.</summary>
    protected internal virtual void LateFrame() { }

    protected internal virtual void Deactivated() { }

    protected internal virtual void Destroyed() { }

    protected internal virtual void Quitting() { }

    protected internal virtual void FocusChanged(bool focused) { }

    protected internal virtual void PauseChanged(bool paused) { }

    protected internal virtual void BecameVisible() { }

    protected internal virtual void BecameInvisible() { }

    protected internal virtual void TriggerEntered(Collider other) { }

    protected internal virtual void TriggerStayed(Collider other) { }

    protected internal virtual void TriggerLeft(Collider other) { }

    protected internal virtual void ContactEntered(Contact contact) { }

    protected internal virtual void ContactStayed(Contact contact) { }

    protected internal virtual void ContactLeft(Contact contact) { }

    /// <summary>After the authored values have been set on a template or an object built by code; runs on templates too.</summary>
    protected internal virtual void Authored() { }

    // Routines.

    /// <summary>
    /// Runs a routine: up to its first wait at once, then as its waits end. It ends with the component's activity.
    /// On an inactive object nothing happens and null is returned.
    /// </summary>
    public Routine? Run(IEnumerator steps) => RoutineRunner.Start(this, steps);

    public void StopAllRoutines() => RoutineRunner.StopAll(this);

    // Look-ups.

    public T? Get<T>() where T : class => Object.Get<T>();

    public T? GetInChildren<T>(bool includeInactive = true) where T : class => Object.GetInChildren<T>(includeInactive);

    public T? GetInParents<T>() where T : class => Object.GetInParents<T>();

    public List<T> GetAllInChildren<T>(bool includeInactive = true) where T : class => Object.GetAllInChildren<T>(includeInactive);
}
