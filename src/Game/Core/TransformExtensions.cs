namespace Game;

/// <summary>Not used by the game: finds descendants of an object, depth first: each child is followed by its own descendants.</summary>
public static class TransformExtensions
{
    public static List<SceneObject> FindObjectsWithTag(this Transform parent, string tag) => Collect(parent, o => o.Tag == tag, []);

    public static List<SceneObject> FindObjectsWithName(this Transform parent, string name) => Collect(parent, o => o.Name == name, []);

    public static SceneObject? FindObjectWithTag(this Transform parent, string tag) => parent.Object.FindDeepWithTag(tag);

    public static SceneObject? FindObjectWithName(this Transform parent, string name) => parent.Object.FindDeep(name);

    /// <summary>Returns whether a number has no decimals. Also returns true for all negative numbers.</summary>
    public static bool IsInt(this float value) => value - MathF.Truncate(value) <= 0;

    /// <summary>Formats whole numbers without decimals, and all others with the given number of decimals.</summary>
    public static string FormattedText(this float value, int decimalCount) =>
        value.IsInt() ? MathF.Truncate(value).ToString("0") : value.ToString("n" + decimalCount);

    /// <summary>Returns the compass heading from <paramref name="transform"/> to <paramref name="target"/>, in degrees from 0 to 360.</summary>
    public static float GetDirection(this Transform target, Transform transform) => transform.GetDirectionTo(target);

    private static List<SceneObject> Collect(Transform parent, Predicate<SceneObject> fits, List<SceneObject> found)
    {
        foreach (var child in parent.Children)
        {
            if (fits(child.Object))
                found.Add(child.Object);
            Collect(child, fits, found);
        }
        return found;
    }
}
