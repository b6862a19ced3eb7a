using System.Numerics;

namespace Engine;

/// <summary>
/// Plays the game without a game window, for tests. Clicks go through the real hit test, frame by frame.
/// As in the real game, elements that are covered, hidden or off the screen can't be clicked.
/// </summary>
public static class TestInput
{
    /// <summary>Duration in seconds of the frames that these methods run.</summary>
    public static double FrameLength { get; set; } = 1.0 / 60;

    /// <summary>Presses at a screen position. Takes effect in the next frame.</summary>
    public static void Press(Vector2 point) => DeviceInput.Press(point);

    public static void Move(Vector2 point) => DeviceInput.Move(point);

    public static void Release(Vector2 point) => DeviceInput.Release(point);

    public static void Wheel(Vector2 point, float notches)
    {
        DeviceInput.Move(point);
        DeviceInput.Wheel(notches);
    }

    /// <summary>Presses in one frame and releases in the next.</summary>
    public static void Click(Vector2 point)
    {
        DeviceInput.Press(point);
        Step();
        DeviceInput.Release(point);
        Step();
    }

    /// <summary>Clicks an object, given by its name or path ("Footer/Forge"). If a click wouldn't reach it, throws an exception with the reason.</summary>
    public static void Click(string nameOrPath) => Click(Find(nameOrPath));

    public static void Click(SceneObject target) => Click(PointOn(target));

    /// <summary>Scrolls to an item in a long list, as a player would before clicking it.</summary>
    public static void ScrollTo(SceneObject target)
    {
        target.GetInParents<ScrollView>()?.ShowItem((RectTransform)target.Transform);
        Step();
    }

    /// <summary>Returns the center of an object on the screen. If a click there wouldn't reach the object, throws an exception with the reason.</summary>
    public static Vector2 PointOn(SceneObject target)
    {
        if (!target.Alive() || !target.ActiveInHierarchy)
            throw new InvalidOperationException($"{target} is inactive or has been destroyed.");
        if (target.Transform is not RectTransform rect)
            throw new InvalidOperationException($"{target} isn't part of the UI.");
        var point = rect.ToScreen(rect.Area.Center);
        if (point.X < 0 || point.Y < 0 || point.X >= Screen.Width || point.Y >= Screen.Height)
            throw new InvalidOperationException($"{target.Name} is outside the screen, at {point}.");
        if (Pointer.PartAt(point) is not { } hit)
            throw new InvalidOperationException($"Nothing can be clicked at {point}, the center of {target.Name}.");
        return hit.Transform.IsChildOf(target.Transform) ? point
            : throw new InvalidOperationException($"{target.Name} is covered by {hit.Name} at {point}.");
    }

    /// <summary>Returns the center of an object on the screen, given by its name or path, or null if a click there wouldn't reach it.</summary>
    public static Vector2? PositionOf(string nameOrPath) => PositionOf(() => Find(nameOrPath));

    public static Vector2? PositionOf(SceneObject target) => PositionOf(() => target);

    private static Vector2? PositionOf(Func<SceneObject> target)
    {
        try
        {
            return PointOn(target());
        }
        catch (InvalidOperationException)
        {
            return null;
        }
    }

    /// <summary>Presses, moves over a number of frames and releases.</summary>
    public static void Drag(Vector2 from, Vector2 to, int frames = 10)
    {
        DeviceInput.Press(from);
        Step();
        for (int i = 1; i <= frames; i++)
        {
            DeviceInput.Move(Vector2.Lerp(from, to, (float)i / frames));
            Step();
        }
        DeviceInput.Release(to);
        Step();
    }

    /// <summary>Holds the stick in a direction until it is set back to zero.</summary>
    public static void HoldStick(Vector2 direction) => DeviceInput.Stick = direction.LengthSquared() > 1 ? Vector2.Normalize(direction) : direction;

    public static void Tap(Key key)
    {
        DeviceInput.KeyDown(key);
        Step();
        DeviceInput.KeyUp(key);
        Step();
    }

    public static void Type(string text)
    {
        foreach (char c in text)
            DeviceInput.Type(c);
        Step();
    }

    /// <summary>Runs a frame. Replace this if something else must run as well, such as a server.</summary>
    public static Action Step { get; set; } = static () => GameLoop.Step(FrameLength);

    /// <summary>Runs frames for a number of seconds.</summary>
    public static void Wait(double seconds)
    {
        for (double end = Time.RealNow + seconds - 1e-9; Time.RealNow < end;)
            Step();
    }

    /// <summary>
    /// Runs frames until a condition is true, and returns how many seconds of game time that took. If it takes more than <paramref name="atMost"/> seconds,
    /// throws an exception.
    /// </summary>
    public static double WaitUntil(Func<bool> condition, double atMost = 30, string? what = null)
    {
        double start = Time.Now;
        for (double end = Time.RealNow + atMost; !condition(); Step())
            if (Time.RealNow >= end)
                throw new TimeoutException($"This didn't happen within {atMost} seconds: {what ?? "the condition is true"}.");
        return Time.Now - start;
    }

    /// <summary>Returns the first active object with a name or path. If there is none, throws an exception.</summary>
    public static SceneObject Find(string nameOrPath)
    {
        int slash = nameOrPath.LastIndexOf('/');
        string name = nameOrPath[(slash + 1)..];
        foreach (var root in Scene.Roots)
            if (Find(root, name, nameOrPath) is { } found)
                return found;
        throw new InvalidOperationException($"There is no active object \"{nameOrPath}\".");
    }

    private static SceneObject? Find(SceneObject o, string name, string path)
    {
        if (!o.ActiveInHierarchy)
            return null;
        if (o.Name == name && PathFits(o, path))
            return o;
        foreach (var child in o.Transform.Children)
            if (Find(child.Object, name, path) is { } found)
                return found;
        return null;
    }

    /// <summary>Returns whether an object matches a path. For "Footer/Forge", Footer can be any ancestor of Forge.</summary>
    private static bool PathFits(SceneObject o, string path)
    {
        var names = path.Split('/');
        int remaining = names.Length - 2;
        for (var t = o.Transform.Parent; t is not null && remaining >= 0; t = t.Parent)
            if (t.Object.Name == names[remaining])
                remaining--;
        return remaining < 0;
    }
}
