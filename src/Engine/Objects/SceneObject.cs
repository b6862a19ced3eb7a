using System.Numerics;

namespace Engine;

/// <summary>
/// A node of the scene tree, with a name, a tag, a layer, a transform and components.
/// Templates are trees of the same kind, but only their copies in the scene run.
/// </summary>
public sealed class SceneObject : EngineObject
{
    internal readonly List<Component> ComponentList = [];
    internal bool IsMarked;

    /// <summary>All hooks overridden by the object's components, including components that have been removed.</summary>
    internal Hooks HeardHooks;
    private bool active = true;
    private bool activeInHierarchy = true;

    internal SceneObject(string name, Type? transformType = null)
    {
        Name = name;
        Transform = transformType is null ? new Transform() : (Transform)Activator.CreateInstance(transformType)!;
        Transform.Object = this;
        ComponentList.Add(Transform);
    }

    /// <summary>Creates an empty object in the scene, with or without a parent.</summary>
    public static SceneObject Create(string name, Transform? parent = null, Type? transformType = null)
    {
        var created = new SceneObject(name, transformType);
        created.EnterScene(parent, keepWorldPose: false);
        return created;
    }

    public override string Name { get; set; }

    public string Tag { get; set; } = "Untagged";

    public Layer Layer
    {
        get;
        set
        {
            field = value;
            // Update the colliders, because the layer determines what they collide with.
            Transform?.Followers?.Moved();
        }
    } = Layer.Default;

    public Transform Transform { get; }

    /// <summary>Whether the object is part of the running scene, not of a template.</summary>
    public bool IsLive { get; internal set; }

    /// <summary>Whether the object is kept when another scene is loaded. Has no effect on objects with a parent.</summary>
    public bool SurvivesSceneLoads { get; set; }

    /// <summary>Whether the object has been destroyed or will be at the end of the frame.</summary>
    public bool IsBeingDestroyed => IsMarked || IsDestroyed;

    /// <summary>Whether the object itself is switched on. Even then, it is inactive while one of its parents is switched off.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value || IsDestroyed)
                return;
            active = value;
            RefreshActivity();
        }
    }

    /// <summary>Whether the object and all its parents are active.</summary>
    public bool ActiveInHierarchy => activeInHierarchy && !IsDestroyed;

    public IReadOnlyList<Component> Components => ComponentList;

    /// <summary>Whether the object or one of its parents has a component with <see cref="Component.UsesRealTime"/>.</summary>
    internal bool UsesRealTime
    {
        get
        {
            for (var t = Transform; t is not null; t = t.Parent)
                foreach (var component in t.Object.ComponentList)
                    if (component.UsesRealTime)
                        return true;
            return false;
        }
    }

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type)!);

    private Component Add(Component component)
    {
        component.Object = this;
        ComponentList.Add(component);
        if (IsLive)
        {
            Lifecycle.Enter(component);
            if (ActiveInHierarchy)
            {
                Lifecycle.Create(component);
                if (component.Enabled && ActiveInHierarchy)
                    Lifecycle.Activate(component);
            }
        }
        return component;
    }

    /// <summary>Returns the first component of a type, which can be a base class or interface, or null if there is none.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in ComponentList)
            if (component is T match)
                return match;
        return null;
    }

    public Component? Get(Type type)
    {
        foreach (var component in ComponentList)
            if (type.IsInstanceOfType(component))
                return component;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    public T? GetInChildren<T>(bool includeInactive = true) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (var child in Transform.ChildList)
            if (child.Object.GetInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    public T? GetInParents<T>() where T : class
    {
        for (var t = Transform; t is not null; t = t.Parent)
            if (t.Object.Get<T>() is { } found)
                return found;
        return null;
    }

    public List<T> GetAllInChildren<T>(bool includeInactive = true) where T : class
    {
        var found = new List<T>();
        GetAllInChildren(found, includeInactive);
        return found;
    }

    public void GetAllInChildren<T>(List<T> found, bool includeInactive = true) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
            return;
        foreach (var component in ComponentList)
            if (component is T match)
                found.Add(match);
        foreach (var child in Transform.ChildList)
            child.Object.GetAllInChildren(found, includeInactive);
    }

    /// <summary>Returns the descendant at a path of names ("Scaler/Icon"), or null if there is none.</summary>
    public SceneObject? Find(string path)
    {
        var here = this;
        foreach (var name in path.Split('/'))
        {
            here = here.Transform.ChildList.Find(c => c.Object.Name == name)?.Object;
            if (here is null)
                return null;
        }
        return here;
    }

    /// <summary>Returns the first descendant with exactly this name, searching depth-first, or null if there is none.</summary>
    public SceneObject? FindDeep(string name) => FindDeep(o => o.Name == name);

    public SceneObject? FindDeepWithTag(string tag) => FindDeep(o => o.Tag == tag);

    private SceneObject? FindDeep(Predicate<SceneObject> fits)
    {
        foreach (var child in Transform.ChildList)
        {
            if (fits(child.Object))
                return child.Object;
            if (child.Object.FindDeep(fits) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Sets the layer of all descendants and, by default, of the object itself.</summary>
    public void SetLayerOfTree(Layer layer, bool includeRoot = true)
    {
        if (includeRoot)
            Layer = layer;
        foreach (var child in Transform.ChildList)
            child.Object.SetLayerOfTree(layer);
    }

    /// <summary>
    /// Copies this template or live object into the scene. The copy keeps its local position, rotation and scale.
    /// With <paramref name="keepWorldPose"/>, these apply in the world instead of relative to the parent.
    /// </summary>
    public SceneObject Instantiate(Transform? parent = null, bool keepWorldPose = false)
    {
        var copy = Cloner.Copy(this);
        copy.EnterScene(parent, keepWorldPose);
        return copy;
    }

    /// <summary>Copies this template or live object to a position in the world. Without a rotation, the copy keeps the original's.</summary>
    public SceneObject Instantiate(Vector3 position, Quaternion? rotation = null, Transform? parent = null)
    {
        var copy = Cloner.Copy(this);
        copy.Transform.Position = position;
        copy.Transform.Rotation = rotation ?? Transform.Rotation;
        copy.EnterScene(parent, keepWorldPose: true);
        return copy;
    }

    private void EnterScene(Transform? parent, bool keepWorldPose)
    {
        if (parent.Alive())
            Transform.SetParent(parent, keepWorldPose);
        else
            Scene.AddRoot(this);
        if (parent is null || parent.Object.IsLive)
            BecomeLive();
    }

    /// <summary>Makes a tree part of the running scene. Calls all its <c>Created</c> hooks, then all its <c>Activated</c> hooks.</summary>
    internal void BecomeLive()
    {
        SetLive();
        SetActivity(Transform.Parent?.Object.activeInHierarchy ?? true);
        Lifecycle.Awaken(this);
    }

    private void SetLive()
    {
        IsLive = true;
        foreach (var component in ComponentList)
        {
            Lifecycle.Enter(component);
            // Adapt the component to the game window now. Otherwise the Created hooks would see outdated positions.
            (component as FollowsWindow)?.Follow();
        }
        foreach (var child in Transform.ChildList)
            child.Object.SetLive();
    }

    internal void RefreshActivity()
    {
        bool before = activeInHierarchy;
        SetActivity(Transform.Parent?.Object.activeInHierarchy ?? true);
        if (!IsLive || activeInHierarchy == before)
            return;
        if (activeInHierarchy)
            Lifecycle.Awaken(this);
        else
            Lifecycle.DeactivateTree(this);
    }

    private void SetActivity(bool parentIsActive)
    {
        activeInHierarchy = active && parentIsActive;
        foreach (var child in Transform.ChildList)
            child.Object.SetActivity(activeInHierarchy);
    }

    /// <summary>Marks the object for destruction. It keeps working normally until the end of the frame.</summary>
    public void Destroy() => Lifecycle.Mark(this);

    /// <summary>Marks the object for destruction after a delay.</summary>
    public void Destroy(double seconds, bool realTime = false) => Lifecycle.MarkLater(this, seconds, realTime);

    /// <summary>Destroys the object immediately.</summary>
    public void DestroyNow()
    {
        if (!IsDestroyed)
            Lifecycle.Destroy(this);
    }

    /// <summary>Destroys all children, from last to first, except the one with the index <paramref name="spare"/>.</summary>
    public void DestroyChildren(bool now = false, int spare = -1)
    {
        for (int i = Transform.ChildList.Count - 1; i >= 0; i--)
        {
            if (i == spare)
                continue;
            if (now)
                Transform.ChildList[i].Object.DestroyNow();
            else
                Transform.ChildList[i].Object.Destroy();
        }
    }
}

public static class ComponentExtensions
{
    /// <summary>Copies the component's whole object and returns the corresponding component of the copy.</summary>
    public static T Instantiate<T>(this T template, Transform? parent = null, bool keepWorldPose = false) where T : Component =>
        (T)template.Object.Instantiate(parent, keepWorldPose).ComponentList[template.Object.ComponentList.IndexOf(template)];

    /// <inheritdoc cref="Instantiate{T}(T, Transform?, bool)"/>
    public static T Instantiate<T>(this T template, Vector3 position, Quaternion? rotation = null, Transform? parent = null) where T : Component =>
        (T)template.Object.Instantiate(position, rotation, parent).ComponentList[template.Object.ComponentList.IndexOf(template)];

    /// <summary>Destroys the component, but not its object.</summary>
    public static void Remove(this Component component)
    {
        if (component.Alive())
            Lifecycle.Destroy(component);
    }
}
