using System.Collections;

namespace Engine;

/// <summary>Behavior attached to a <see cref="SceneObject"/>. Override the hooks you need; hooks that aren't overridden cost nothing.</summary>
public abstract class Component : EngineObject
{
    private bool enabled = true;
    internal List<Routine>? Routines;
    internal long Serial;
    internal bool WasCreated;
    internal bool IsInCreated;
    internal bool IsActivated;
    internal bool WasStarted;
    internal bool WasDestroyedCalled;

    /// <summary>The object this component is attached to.</summary>
    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    /// <summary>Name of the object, or of the component's class while it isn't attached.</summary>
    public override string Name
    {
        get => Object is null ? GetType().Name : Object.Name;
        set => Object.Name = value;
    }

    /// <summary>
    /// Whether the component itself is switched on. Disabling it stops its routines and all hooks except <see cref="Created"/> and <see cref="Destroyed"/>.
    /// </summary>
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

    /// <summary>Whether the component is enabled and its object and all parents are active.</summary>
    public bool IsActiveAndEnabled => enabled && !IsDestroyed && Object.ActiveInHierarchy;

    /// <summary>The list that contains all active components of this class, or null if there is none. The engine adds and removes them.</summary>
    protected internal virtual IList? ActiveList => null;

    /// <summary>
    /// Whether all tweens, delayed calls and waits of this object and its descendants use real time. They then continue while the game is stopped.
    /// </summary>
    protected internal virtual bool UsesRealTime => false;

    /// <summary>
    /// Called once, when the component is created or, if its object is inactive, when the object first becomes active.
    /// Values from a template are already set, but not those that code sets after adding the component.
    /// </summary>
    protected virtual void Created() { }

    /// <summary>Called each time the component becomes active.</summary>
    protected virtual void Activated() { }

    /// <summary>Called once, before the component's first <see cref="FixedFrame"/>, <see cref="Frame"/> or <see cref="LateFrame"/>.</summary>
    protected virtual void FirstFrame() { }

    /// <summary>Called every physics step, which is every 0.02 seconds of game time.</summary>
    protected virtual void FixedFrame() { }

    protected virtual void Frame() { }

    /// <summary>Called every frame, after the <see cref="Frame"/> hooks of all components.</summary>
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

    /// <summary>Called when the values from a template or scene file have been set. Instances of a template don't get this call.</summary>
    protected virtual void Authored() { }

    /// <summary>
    /// Starts a routine and runs it up to its first wait. It stops when the component is deactivated.
    /// If the component isn't active, runs nothing and returns null.
    /// </summary>
    public Routine? Run(IEnumerator steps) => RoutineRunner.Start(this, steps);

    public void StopAllRoutines() => RoutineRunner.StopAll(this);

    public T? Get<T>() where T : class => Object.Get<T>();

    public T? GetInChildren<T>(bool includeInactive = true) where T : class => Object.GetInChildren<T>(includeInactive);

    public T? GetInParents<T>() where T : class => Object.GetInParents<T>();

    public List<T> GetAllInChildren<T>(bool includeInactive = true) where T : class => Object.GetAllInChildren<T>(includeInactive);

    // The engine calls the protected hooks through these methods.

    internal void CallCreated() => Created();

    internal void CallActivated() => Activated();

    internal void CallFirstFrame() => FirstFrame();

    internal void CallFixedFrame() => FixedFrame();

    internal void CallFrame() => Frame();

    internal void CallLateFrame() => LateFrame();

    internal void CallDeactivated() => Deactivated();

    internal void CallDestroyed()
    {
        WasDestroyedCalled = true;
        Destroyed();
    }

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
