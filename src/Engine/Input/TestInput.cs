using System.Numerics;

namespace Engine;

/// <summary>
/// Plays the game without a window: real touches through the real hit test, frame by frame.
/// A button that is covered, disabled or off the screen cannot be clicked here either.
/// </summary>
public static class TestInput
{
    /// <summary>Length of the frames that the helpers step.</summary>
    public static double FrameLength { get; set; } = 1.0 / 60;

    /// <summary>Presses at a screen point; takes effect in the next frame.</summary>
    public static void Press(Vector2 point) => DeviceInput.Press(point);

    public static void Move(Vector2 point) => DeviceInput.Move(point);

    public static void Release(Vector2 point) => DeviceInput.Release(point);

    public static void Wheel(Vector2 point, float turn)
    {
        DeviceInput.Move(point);
        DeviceInput.Wheel(turn);
    }

    /// <summary>Press in one frame, release in the next.</summary>
    public static void Click(Vector2 point)
    {
        DeviceInput.Press(point);
        Step();
        DeviceInput.Release(point);
        Step();
    }

    /// <summary>Clicks the object of a name or path ("Footer/Forge"); throws with the reason when a player could not.</summary>
    public static void Click(string nameOrPath) => Click(Find(nameOrPath));

    public static void Click(SceneObject target) => Click(PointOn(target));

    /// <summary>Brings a row of a long list into view, as a player would before touching it.</summary>
    public static void ScrollTo(SceneObject target)
    {
        target.GetInParents<ScrollView>()?.ShowItem((RectTransform)target.Transform);
        Step();
    }

    /// <summary>The middle of an object on the screen, after checking that a touch there reaches it.</summary>
    public static Vector2 PointOn(SceneObject target)
    {
        if (!target.Alive() || !target.ActiveInHierarchy)
            throw new InvalidOperationException($"{target} is not shown.");
        if (target.Transform is not RectTransform rect)
            throw new InvalidOperationException($"{target} is not a part of the interface.");
        var point = rect.ToScreen(rect.Area.Center);
        if (point.X < 0 || point.Y < 0 || point.X >= Screen.Width || point.Y >= Screen.Height)
            throw new InvalidOperationException($"{target.Name} lies outside the screen, at {point}.");
        if (Pointer.PartAt(point) is not { } hit)
            throw new InvalidOperationException($"Nothing takes a touch at {point}, the middle of {target.Name}.");
        return hit.Transform.IsChildOf(target.Transform) ? point
            : throw new InvalidOperationException($"{target.Name} is covered by {hit.Name} at {point}.");
    }

    /// <summary>The middle of the object of a name or path; null when a player could not touch it now.</summary>
    public static Vector2? PlaceOf(string nameOrPath) => PlaceOf(() => Find(nameOrPath));

    public static Vector2? PlaceOf(SceneObject target) => PlaceOf(() => target);

    private static Vector2? PlaceOf(Func<SceneObject> target)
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

    /// <summary>Presses, moves in steps and lets go.</summary>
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

    /// <summary>Holds the stick until it is set back to zero.</summary>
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

    public static void Step() => GameLoop.Step(FrameLength);

    public static void Wait(double seconds)
    {
        for (double end = Time.RealNow + seconds - 1e-9; Time.RealNow < end;)
            Step();
    }

    /// <summary>Steps until a condition holds; throws when it does not within the time.</summary>
    public static void WaitUntil(Func<bool> condition, double atMost = 30, string? what = null)
    {
        for (double end = Time.RealNow + atMost; !condition(); Step())
            if (Time.RealNow >= end)
                throw new TimeoutException($"After {atMost} s still not: {what ?? "the condition"}.");
    }

    /// <summary>The first shown object of a name or path; throws when there is none.</summary>
    public static SceneObject Find(string nameOrPath)
    {
        int slash = nameOrPath.LastIndexOf('/');
        string name = nameOrPath[(slash + 1)..];
        foreach (var root in Scene.Roots)
            if (Find(root, name, nameOrPath) is { } found)
                return found;
        throw new InvalidOperationException($"Nothing named \"{nameOrPath}\" is shown.");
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

    /// <summary>"Footer/Forge": somewhere above Forge stands Footer.</summary>
    private static bool PathFits(SceneObject o, string path)
    {
        var names = path.Split('/');
        int left = names.Length - 2;
        for (var t = o.Transform.Parent; t is not null && left >= 0; t = t.Parent)
            if (t.Object.Name == names[left])
                left--;
        return left < 0;
    }
}
