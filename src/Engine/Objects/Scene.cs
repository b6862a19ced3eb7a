namespace Engine;

/// <summary>The running scene: the objects at the top, and look-ups over all of them.</summary>
public static partial class Scene
{
    internal static readonly List<SceneObject> RootList = [];

    public static IReadOnlyList<SceneObject> Roots => RootList;

    internal static void AddRoot(SceneObject o)
    {
        if (!RootList.Contains(o))
            RootList.Add(o);
    }

    /// <summary>The first live component of a class, base class or interface on an active object.</summary>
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

    /// <summary>The first object with this name, depth first; a path ("Canvas/Icon") starts at a top object.</summary>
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

    /// <summary>Destroys, at once, everything that is not marked to survive.</summary>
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
