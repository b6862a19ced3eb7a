using System.Numerics;

namespace Engine;

/// <summary>Where a canvas stands, back to front. 3D models of the interface are drawn with <see cref="Main3D"/>.</summary>
public enum CanvasOrder : byte
{
    World,
    Behind3D,
    Main,
    Main3D,
    Footer,
    BehindHeaderOverlay,
    Header,
    Overlay,
    MessageFeed,
    Notification,
    Tutorial,
    FinalLayer,
}

public enum CanvasKind : byte
{
    /// <summary>Flat on the screen.</summary>
    Overlay,

    /// <summary>Flat on the screen, with 3D models before or behind it.</summary>
    Camera,

    /// <summary>A thing of the world: life bars, name plates.</summary>
    World,
}

/// <summary>How the world is seen: what world canvases need to find the screen.</summary>
public interface IWorldView
{
    /// <summary>Pixels from the bottom left; z is the distance ahead, negative behind the viewer.</summary>
    Vector3 ToScreen(Vector3 world);

    (Vector3 Origin, Vector3 Direction) RayAt(Vector2 screenPoint);
}

/// <summary>
/// A sheet of the interface; its object's rectangle is driven by the window. On overlay and camera canvases
/// world points are screen pixels, so the transforms below need no conversion.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>Width and height for which the interface is laid out.</summary>
    public static readonly Vector2 ReferenceSize = new(1080, 1920);

    /// <summary>A canvas in a low window still has that many units.</summary>
    private const float LowestHeight = 1500;

    /// <summary>The width of an opened page, and of the canvas of every wide window at least.</summary>
    private const float OpenWidth = 2500;

    /// <summary>Width by height from which a window is wide.</summary>
    private const float WideShape = 1.3f;

    /// <summary>Pixels of one unit on an ordinary display that writing needs.</summary>
    private const float SmallestFactor = 0.48f;

    internal static readonly List<Canvas> Active = [];
    private static bool unsorted;
    private static long nextEntry;
    private static (Vector2 Size, float Scale) fitted;
    private long entry;
    [Authored] private CanvasOrder order = CanvasOrder.Main;
    [Authored] private int sorting;

    /// <summary>The view of the world's main camera; set by whoever owns the cameras.</summary>
    public static IWorldView? WorldView { get; set; }

    /// <summary>The window has room for two pages side by side. All such windows share one layout, whatever their size.</summary>
    public static bool IsWide => Screen.Width >= Screen.Height * WideShape;

    /// <summary>Units of the window's height for what stands over the world in play. Of that one would see less if it grew with the pages.</summary>
    internal static float HeightInPlay => Screen.Height / FactorInPlay;

    public CanvasKind Kind { get; set; }

    /// <summary>On a canvas of the world: its children hang in places of their own, and where it is itself says nothing.</summary>
    public bool IsScattered { get; set; }

    public CanvasOrder Order
    {
        get => order;
        set => (order, unsorted) = (value, true);
    }

    /// <summary>Order among canvases of the same place; equal ones by age.</summary>
    public int Sorting
    {
        get => sorting;
        set => (sorting, unsorted) = (value, true);
    }

    /// <summary>What the device's shape asks for: 0 = the width, 1 = the height. It names the shape; the scale follows the window itself.</summary>
    public float Match { get; set; } = 0.5f;

    /// <summary>A hidden canvas keeps its objects active; it neither draws nor takes touches.</summary>
    [NotAuthored]
    public bool Visible { get; set; } = true;

    public RectTransform Rect => (RectTransform)Transform;

    /// <summary>Screen pixels of one unit.</summary>
    public float PixelFactor { get; private set; } = 1;

    /// <summary>Size in units.</summary>
    public Vector2 Size => Rect.Size;

    /// <summary>World to screen pixels.</summary>
    public Vector2 ToScreen(Vector3 world)
    {
        if (Kind != CanvasKind.World || WorldView is null)
            return new(world.X, world.Y);
        var seen = WorldView.ToScreen(world);
        return new(seen.X, seen.Y);
    }

    /// <summary>The point of a rectangle's plane that lies under a screen point, in the world.</summary>
    public Vector3 FromScreen(Vector2 screenPoint, RectTransform plane)
    {
        if (Kind != CanvasKind.World || WorldView is null)
            return new(screenPoint, plane.Position.Z);
        var (origin, direction) = WorldView.RayAt(screenPoint);
        var normal = plane.Forward;
        float slope = Vector3.Dot(direction, normal);
        return MathF.Abs(slope) < 1e-6f ? origin : origin + direction * (Vector3.Dot(plane.Position - origin, normal) / slope);
    }

    /// <summary>All shown canvases, back to front.</summary>
    internal static List<Canvas> Sorted()
    {
        if (unsorted)
        {
            Active.Sort(static (a, b) =>
                a.order != b.order ? a.order.CompareTo(b.order)
                : a.sorting != b.sorting ? a.sorting.CompareTo(b.sorting)
                : a.entry.CompareTo(b.entry));
            unsorted = false;
        }
        return Active;
    }

    protected override void Created()
    {
        if (Transform is not RectTransform)
            throw new InvalidOperationException($"The canvas {Name} needs an object with a rectangle.");
        entry = ++nextEntry;
        FitToScreen();
    }

    protected override void Activated()
    {
        Active.Add(this);
        unsorted = true;
        FitToScreen();
    }

    protected override void Deactivated() => Active.Remove(this);

    internal static void FitAll()
    {
        foreach (var canvas in Active)
            canvas.FitToScreen();
        if (fitted == (Screen.Size, Screen.Scale))
            return;
        fitted = (Screen.Size, Screen.Scale);
        FollowsWindow.AllFollow();
    }

    internal static void Reset()
    {
        Active.Clear();
        WorldView = null;
    }

    /// <summary>Pixels of one unit: the whole width fits, and in a low window the writing stays large enough to be read.</summary>
    private static float FactorInPlay
    {
        get
        {
            var ratio = Screen.Size / ReferenceSize;
            return MathF.Min(ratio.X, MathF.Max(ratio.Y, MathF.Min(SmallestFactor * Screen.Scale, Screen.Height / LowestHeight)));
        }
    }

    private void FitToScreen()
    {
        if (Kind == CanvasKind.World)
            return;
        PixelFactor = IsWide ? MathF.Min(Screen.Width / OpenWidth, Screen.Height / LowestHeight) : FactorInPlay;
        var rect = Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.ExtraSize = Screen.Size / PixelFactor;
        if (rect.LocalScale.X != PixelFactor)
            rect.LocalScale = new(PixelFactor);
        var centre = new Vector3(Screen.Size / 2, 0);
        if (rect.Position != centre)
            rect.Position = centre;
    }
}

/// <summary>Sets the opacity and the touch behaviour of everything below; each is inherited down the tree.</summary>
public sealed class CanvasGroup : Component
{
    [Authored] private float alpha = 1;

    public float Alpha
    {
        get => alpha;
        set => alpha = Math.Clamp(value, 0, 1);
    }

    /// <summary>Off: buttons and fields below do not react. They still take touches.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Off: touches go through everything below.</summary>
    public bool BlocksTouches { get; set; } = true;

    /// <summary>Do not inherit from groups further up.</summary>
    public bool IgnoreParents { get; set; }

    /// <summary>Whether all groups from here upwards allow reactions.</summary>
    internal static bool AllowsInteraction(Transform? from)
    {
        for (var t = from; t is not null; t = t.Parent)
            if (t.Object.Get<CanvasGroup>() is { Enabled: true } group)
            {
                if (!group.Interactable)
                    return false;
                if (group.IgnoreParents)
                    return true;
            }
        return true;
    }
}
