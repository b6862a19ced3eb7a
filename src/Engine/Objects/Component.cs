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
    protected virtual void Created() { }

    /// <summary>Each time the component becomes active.</summary>
    protected virtual void Activated() { }

    /// <summary>Once, before the first fixed, frame or late hook.</summary>
    protected virtual void Started() { }

    /// <summary>Every 0.02 s of game time.</summary>
    protected virtual void FixedFrame() { }

    protected virtual void Frame() { }

    /// <summary>After every frame hook of the frame.</summary>
    protected virtual void LateFrame() { }

    protected virtual void Deactivated() { }

    protected virtual void Destroyed() { }

    protected virtual void Quitting() { }

    protected virtual void FocusChanged(bool focused) { }

    protected virtual void PauseChanged(bool paused) { }

    protected virtual void BecameVisible() { }

    protected virtual void BecameInvisible() { }

    protected virtual void TriggerEntered(Collider other) { }

    protected virtual void TriggerStayed(Collider other) { }

    protected virtual void TriggerLeft(Collider other) { }

    protected virtual void ContactEntered(Contact contact) { }

    protected virtual void ContactStayed(Contact contact) { }

    protected virtual void ContactLeft(Contact contact) { }

    /// <summary>After the authored values have been set on a template or an object built by code; runs on templates too.</summary>
    protected virtual void Authored() { }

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

    // How the engine reaches the hooks; overriding classes see them as protected only.

    internal void CallCreated() => Created();

    internal void CallActivated() => Activated();

    internal void CallStarted() => Started();

    internal void CallFixedFrame() => FixedFrame();

    internal void CallFrame() => Frame();

    internal void CallLateFrame() => LateFrame();

    internal void CallDeactivated() => Deactivated();

    internal void CallDestroyed() => Destroyed();

    internal void CallQuitting() => Quitting();

    internal void CallFocusChanged(bool focused) => FocusChanged(focused);

    internal void CallPauseChanged(bool paused) => PauseChanged(paused);

    internal void CallBecameVisible() => BecameVisible();

    internal void CallBecameInvisible() => BecameInvisible();

    internal void CallTriggerEntered(Collider other) => TriggerEntered(other);

    internal void CallTriggerStayed(Collider other) => TriggerStayed(other);

    internal void CallTriggerLeft(Collider other) => TriggerLeft(other);

    internal void CallContactEntered(Contact contact) => ContactEntered(contact);

    internal void CallContactStayed(Contact contact) => ContactStayed(contact);

    internal void CallContactLeft(Contact contact) => ContactLeft(contact);

    internal void CallAuthored() => Authored();
}
