namespace Engine;

/// <summary>The running scene: its root objects, and methods that search all objects.</summary>
public static partial class Scene
{
    internal static readonly List<SceneObject> RootList = [];

    public static IReadOnlyList<SceneObject> Roots => RootList;

    internal static void AddRoot(SceneObject o)
    {
        if (!RootList.Contains(o))
            RootList.Add(o);
    }

    /// <summary>
    /// Returns the first component of a type, which can be a base class or interface, or null if there is none. By default, only searches active objects.
    /// </summary>
    public static T? FindFirst<T>(bool includeInactive = false) where T : class
    {
        foreach (var root in RootList)
            if (root.GetInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var root in RootList)
            root.GetAllInChildren(found, includeInactive);
        return found;
    }

    /// <summary>
    /// Returns the first object with this name, searching depth-first, or null if there is none. A path ("Canvas/Icon") must begin with a root object.
    /// </summary>
    public static SceneObject? Find(string nameOrPath)
    {
        int slash = nameOrPath.IndexOf('/');
        foreach (var root in RootList)
        {
            if (slash < 0 && root.Name == nameOrPath)
                return root;
            if (slash < 0 && root.FindDeep(nameOrPath) is { } deep)
                return deep;
            if (slash > 0 && root.Name == nameOrPath[..slash] && root.Find(nameOrPath[(slash + 1)..]) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Immediately destroys all root objects that don't survive scene loads.</summary>
    internal static void Clear()
    {
        foreach (var root in RootList.ToArray())
            if (!root.SurvivesSceneLoads)
                root.DestroyNow();
    }

    internal static void Reset()
    {
        foreach (var root in RootList.ToArray())
            root.DestroyNow();
        RootList.Clear();
        ActiveKey = "";
    }
}
