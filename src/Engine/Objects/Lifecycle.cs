using System.Reflection;

namespace Engine;

[Flags]
internal enum Hooks
{
    None = 0,
    FixedFrame = 1,
    Frame = 2,
    LateFrame = 4,
    FirstFrame = 8,
    Trigger = 16,
    Contact = 32,
    Visibility = 64,
}

/// <summary>Calls the hooks of all components in the right order. If a hook fails, logs the exception and continues with the others.</summary>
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

    /// <summary>Returns the hooks that a component class overrides. Cached for each class.</summary>
    public static Hooks HooksOf(Type type)
    {
        if (hooksOfType.TryGetValue(type, out var hooks))
            return hooks;
        bool Overrides(string name) =>
            type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType != typeof(Component);
        hooks = (Overrides("FixedFrame") ? Hooks.FixedFrame : 0)
            | (Overrides("Frame") ? Hooks.Frame : 0)
            | (Overrides("LateFrame") ? Hooks.LateFrame : 0)
            | (Overrides("FirstFrame") ? Hooks.FirstFrame : 0)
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

    /// <summary>Registers a component that has become part of the running scene, so that its per-frame hooks are called.</summary>
    public static void Enter(Component component)
    {
        component.Serial = ++nextSerial;
        var hooks = HooksOf(component.GetType());
        component.Object.HeardHooks |= hooks;
        fixedFrames.Add(component, hooks);
        frames.Add(component, hooks);
        lateFrames.Add(component, hooks);
    }

    /// <summary>Calls the <c>Created</c> hooks of a newly active tree, except those that have already run, and then its <c>Activated</c> hooks.</summary>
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
        component.ActiveList?.Add(component);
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
        component.ActiveList?.Remove(component);
        Call(component, static c => c.CallDeactivated());
        RoutineRunner.StopAll(component);
    }

    /// <summary>Calls the <c>FirstFrame</c> hook of all active components that haven't had it yet, in order of creation.</summary>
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
            if (component.WasStarted || !component.IsActivated || component.IsDestroyed || IsInMarkedTree(component.Object))
                continue;
            component.WasStarted = true;
            Call(component, static c => c.CallFirstFrame());
        }
        waitingForStart.Clear();
    }

    /// <summary>Returns whether the object or one of its parents is marked for destruction.</summary>
    private static bool IsInMarkedTree(SceneObject o)
    {
        for (var t = o.Transform; t is not null; t = t.Parent)
            if (t.Object.IsMarked)
                return true;
        return false;
    }

    public static void RunFixedFrames() => fixedFrames.Run();

    public static void RunFrames() => frames.Run();

    public static void RunLateFrames() => lateFrames.Run();

    /// <summary>Calls a rarely used hook (quit, focus or pause) on all active components.</summary>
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

    /// <summary>Notifies the components of a renderer's object when the renderer enters or leaves the camera's view.</summary>
    public static void SetVisible(Renderer renderer, bool isVisible)
    {
        if (renderer.ReportedVisible == isVisible)
            return;
        renderer.ReportedVisible = isVisible;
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

    public static void MarkLater(SceneObject o, double seconds, bool realTime)
    {
        realTime |= o.UsesRealTime;
        delayed.Add((o, (realTime ? Time.RealNow : Time.Now) + seconds, realTime));
    }

    /// <summary>Destroys all objects that are marked for destruction, including those whose delay is over.</summary>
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
            // A hook of another component may have activated this one during the destruction.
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
        // Clear the list of children. Otherwise a leftover reference to one destroyed object would keep the whole tree in memory.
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

    /// <summary>The components that override one of the per-frame hooks, in order of creation.</summary>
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
