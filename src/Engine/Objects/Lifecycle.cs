using System.Reflection;

namespace Engine;

[Flags]
internal enum Hooks
{
    None = 0,
    FixedFrame = 1,
    Frame = 2,
    LateFrame = 4,
    Started = 8,
    Trigger = 16,
    Contact = 32,
    Visibility = 64,
}

/// <summary>Runs the hooks of all components in their order, and keeps one failing hook from harming the others.</summary>
internal static class Lifecycle
{
    private static readonly Dictionary<Type, Hooks> hooksOfType = [];
    private static readonly HookList fixedFrames = new(Hooks.FixedFrame, static c => c.CallFixedFrame());
    private static readonly HookList frames = new(Hooks.Frame, static c => c.CallFrame());
    private static readonly HookList lateFrames = new(Hooks.LateFrame, static c => c.CallLateFrame());
    private static readonly List<Component> waitingForStart = [];
    private static readonly List<SceneObject> marked = [];
    private static readonly List<(SceneObject Object, double Due, bool RealTime)> delayed = [];
    private static bool startsUnsorted;
    private static long nextSerial;

    /// <summary>Which hooks a class overrides; found once a class.</summary>
    public static Hooks HooksOf(Type type)
    {
        if (hooksOfType.TryGetValue(type, out var hooks))
            return hooks;
        bool Overrides(string name) =>
            type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType != typeof(Component);
        hooks = (Overrides("FixedFrame") ? Hooks.FixedFrame : 0)
            | (Overrides("Frame") ? Hooks.Frame : 0)
            | (Overrides("LateFrame") ? Hooks.LateFrame : 0)
            | (Overrides("Started") ? Hooks.Started : 0)
            | (Overrides("TriggerEntered") || Overrides("TriggerStayed") || Overrides("TriggerLeft") ? Hooks.Trigger : 0)
            | (Overrides("ContactEntered") || Overrides("ContactStayed") || Overrides("ContactLeft") ? Hooks.Contact : 0)
            | (Overrides("BecameVisible") || Overrides("BecameInvisible") ? Hooks.Visibility : 0);
        return hooksOfType[type] = hooks;
    }

    public static void Call(Component component, Action<Component> hook)
    {
        try
        {
            hook(component);
        }
        catch (Exception e)
        {
            Log.Exception(e, component);
        }
    }

    /// <summary>Takes a new component of a live object into the lists. Its hooks follow with <see cref="Awaken"/>.</summary>
    public static void Enter(Component component)
    {
        component.Serial = ++nextSerial;
        var hooks = HooksOf(component.GetType());
        component.Object.HeardHooks |= hooks;
        fixedFrames.Add(component, hooks);
        frames.Add(component, hooks);
        lateFrames.Add(component, hooks);
    }

    /// <summary>The created hooks of a tree that has become active for the first time, then the became-active hooks.</summary>
    public static void Awaken(SceneObject root)
    {
        if (!root.ActiveInHierarchy)
            return;
        Physics.Admit(root);
        Create(root);
        ActivateTree(root);
    }

    private static void Create(SceneObject o)
    {
        for (int i = 0; i < o.ComponentList.Count && o.ActiveInHierarchy; i++)
            Create(o.ComponentList[i]);
        var children = o.Transform.ChildList;
        for (int i = 0; i < children.Count && o.ActiveInHierarchy; i++)
            if (children[i].Object.ActiveInHierarchy)
                Create(children[i].Object);
    }

    public static void Create(Component component)
    {
        if (component.WasCreated || component.IsInCreated)
            return;
        component.IsInCreated = true;
        Call(component, static c => c.CallCreated());
        component.IsInCreated = false;
        component.WasCreated = true;
    }

    private static void ActivateTree(SceneObject o)
    {
        for (int i = 0; i < o.ComponentList.Count && o.ActiveInHierarchy; i++)
            if (o.ComponentList[i].Enabled && o.ComponentList[i].WasCreated)
                Activate(o.ComponentList[i]);
        var children = o.Transform.ChildList;
        for (int i = 0; i < children.Count && o.ActiveInHierarchy; i++)
            if (children[i].Object.ActiveInHierarchy)
                ActivateTree(children[i].Object);
    }

    public static void Activate(Component component)
    {
        if (component.IsActivated || component.IsInCreated)
            return;
        component.IsActivated = true;
        if (!component.WasStarted)
        {
            waitingForStart.Add(component);
            startsUnsorted = true;
        }
        Call(component, static c => c.CallActivated());
    }

    public static void DeactivateTree(SceneObject o)
    {
        for (int i = 0; i < o.ComponentList.Count; i++)
            if (o.ComponentList[i].IsActivated)
                Deactivate(o.ComponentList[i]);
        var children = o.Transform.ChildList;
        for (int i = 0; i < children.Count; i++)
            DeactivateTree(children[i].Object);
    }

    public static void Deactivate(Component component)
    {
        component.IsActivated = false;
        Call(component, static c => c.CallDeactivated());
        RoutineRunner.StopAll(component);
    }

    /// <summary>The start hook of every active component that has not had it, in creation order.</summary>
    public static void RunStarts()
    {
        for (int i = 0; i < waitingForStart.Count; i++)
        {
            if (startsUnsorted)
            {
                startsUnsorted = false;
                waitingForStart.RemoveRange(0, i);
                i = 0;
                waitingForStart.Sort(static (a, b) => a.Serial.CompareTo(b.Serial));
            }
            var component = waitingForStart[i];
            if (component.WasStarted || !component.IsActivated || component.IsDestroyed || IsDoomed(component.Object))
                continue;
            component.WasStarted = true;
            Call(component, static c => c.CallStarted());
        }
        waitingForStart.Clear();
    }

    /// <summary>Goes at the end of the frame, itself or with a parent.</summary>
    private static bool IsDoomed(SceneObject o)
    {
        for (var t = o.Transform; t is not null; t = t.Parent)
            if (t.Object.IsMarked)
                return true;
        return false;
    }

    public static void RunFixedFrames() => fixedFrames.Run();

    public static void RunFrames() => frames.Run();

    public static void RunLateFrames() => lateFrames.Run();

    /// <summary>Calls a rare hook (quit, focus, pause) on every live component.</summary>
    public static void Broadcast(Action<Component> hook)
    {
        foreach (var root in Scene.Roots.ToArray())
            Broadcast(root, hook);
    }

    private static void Broadcast(SceneObject o, Action<Component> hook)
    {
        if (!o.ActiveInHierarchy)
            return;
        foreach (var component in o.ComponentList.ToArray())
            if (component.IsActivated)
                Call(component, hook);
        foreach (var child in o.Transform.ChildList.ToArray())
            Broadcast(child.Object, hook);
    }

    /// <summary>Tells all components beside a renderer when a camera begins or ends to see it.</summary>
    public static void SetVisible(Renderer renderer, bool isVisible)
    {
        if (renderer.ToldVisible == isVisible)
            return;
        renderer.ToldVisible = isVisible;
        foreach (var component in renderer.Object.ComponentList.ToArray())
            if (component.IsActivated && (HooksOf(component.GetType()) & Hooks.Visibility) != 0)
                Call(component, isVisible ? static c => c.CallBecameVisible() : static c => c.CallBecameInvisible());
    }

    public static void Mark(SceneObject o)
    {
        if (o.IsMarked || o.IsDestroyed)
            return;
        o.IsMarked = true;
        marked.Add(o);
    }

    public static void MarkLater(SceneObject o, double seconds, bool realTime) =>
        delayed.Add((o, (realTime ? Time.RealNow : Time.Now) + seconds, realTime));

    /// <summary>Everything marked for destruction goes.</summary>
    public static void Sweep()
    {
        int waiting = 0;
        for (int i = 0; i < delayed.Count; i++)
            if (delayed[i].Object.IsDestroyed || Time.IsDue(delayed[i].Due, delayed[i].RealTime))
                Mark(delayed[i].Object);
            else
                delayed[waiting++] = delayed[i];
        delayed.RemoveRange(waiting, delayed.Count - waiting);
        for (int i = 0; i < marked.Count; i++)
            if (!marked[i].IsDestroyed)
                Destroy(marked[i]);
        marked.Clear();
    }

    public static void Destroy(SceneObject root)
    {
        if (root.IsLive)
        {
            DeactivateTree(root);
            CallDestroyed(root);
        }
        root.Transform.Detach();
        SetDestroyed(root);
    }

    public static void Destroy(Component component)
    {
        if (component.Object.IsLive)
        {
            if (component.IsActivated)
                Deactivate(component);
            if (component.WasCreated)
                Call(component, static c => c.CallDestroyed());
        }
        component.Object.ComponentList.Remove(component);
        component.IsDestroyed = true;
    }

    private static void CallDestroyed(SceneObject o)
    {
        for (int i = 0; i < o.ComponentList.Count; i++)
        {
            var component = o.ComponentList[i];
            // It was made by one that is just going.
            if (component.IsActivated)
                Deactivate(component);
            if (component.WasCreated)
                Call(component, static c => c.CallDestroyed());
        }
        var children = o.Transform.ChildList;
        for (int i = 0; i < children.Count; i++)
            CallDestroyed(children[i].Object);
    }

    private static void SetDestroyed(SceneObject o)
    {
        o.IsDestroyed = true;
        foreach (var component in o.ComponentList)
            component.IsDestroyed = true;
        foreach (var child in o.Transform.ChildList)
            SetDestroyed(child.Object);
        // Whoever still knows one dead thing must not keep its whole world in memory.
        o.Transform.ChildList.Clear();
    }

    public static void Reset()
    {
        fixedFrames.Clear();
        frames.Clear();
        lateFrames.Clear();
        waitingForStart.Clear();
        marked.Clear();
        delayed.Clear();
    }

    /// <summary>The components that override one per-frame hook, in creation order.</summary>
    private sealed class HookList(Hooks hook, Action<Component> call)
    {
        private readonly List<Component> components = [];

        public void Add(Component component, Hooks hooks)
        {
            if ((hooks & hook) != 0)
                components.Add(component);
        }

        public void Clear() => components.Clear();

        public void Run()
        {
            int count = components.Count, kept = 0;
            for (int i = 0; i < count; i++)
            {
                var component = components[i];
                if (component.IsDestroyed)
                    continue;
                components[kept++] = component;
                if (component.IsActivated && component.WasStarted)
                    Call(component, call);
            }
            components.RemoveRange(kept, count - kept);
        }
    }
}
