namespace Game;

/// <summary>Searches below an object, depth first: a child, what it holds, then the next child.</summary>
public static class TransformExtensions
{
    public static List<SceneObject> FindObjectsWithTag(this Transform parent, string tag) => Collect(parent, o => o.Tag == tag, []);

    public static List<SceneObject> FindObjectsWithName(this Transform parent, string name) => Collect(parent, o => o.Name == name, []);

    public static SceneObject? FindObjectWithTag(this Transform parent, string tag) => parent.Object.FindDeepWithTag(tag);

    public static SceneObject? FindObjectWithName(this Transform parent, string name) => parent.Object.FindDeep(name);

    /// <summary>Negative fractions pass.</summary>
    public static bool IsInt(this float value) => value - MathF.Truncate(value) <= 0;

    /// <summary>Whole numbers without decimals, others with as many as asked for.</summary>
    public static string FormattedText(this float value, int decimalCount) =>
        value.IsInt() ? MathF.Truncate(value).ToString("0") : value.ToString("n" + decimalCount);

    /// <summary>Compass heading from the transform to the target, in degrees [0, 360).</summary>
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
