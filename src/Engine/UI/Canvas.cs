using System.Numerics;

namespace Engine;

/// <summary>Drawing order of canvases, from back to front. 3D models in the UI are drawn with <see cref="Main3D"/>.</summary>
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

    /// <summary>Flat on the screen, with 3D models in front of or behind it.</summary>
    Camera,

    /// <summary>In the world, for example health bars and name plates.</summary>
    World,
}

/// <summary>The camera's view of the world. Canvases in the world need it to convert positions.</summary>
public interface IWorldView
{
    /// <summary>Converts a world position to pixels from the bottom left of the screen. Z is the distance in front of the camera, negative behind it.</summary>
    Vector3 ToScreen(Vector3 world);

    (Vector3 Origin, Vector3 Direction) RayAt(Vector2 screenPoint);
}

/// <summary>
/// A layer of the UI. Unless it is in the world, its rectangle always fills the game window,
/// and the world coordinates of its descendants are screen pixels.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>Width and height in units for which the UI is designed.</summary>
    public static readonly Vector2 ReferenceSize = new(1080, 1920);

    /// <summary>Minimum height of a canvas in units. If the game window is lower, the UI is scaled down to fit.</summary>
    private const float MinHeight = 1500;

    /// <summary>Minimum width in units of a canvas in a wide game window. Most pages fill this width.</summary>
    private const float MinWideWidth = 2500;

    /// <summary>Ratio of width to height from which the game window counts as wide.</summary>
    private const float MinWideRatio = 1.3f;

    /// <summary>Minimum number of pixels per unit that keeps text readable on a standard display.</summary>
    private const float MinReadableFactor = 0.48f;

    internal static readonly List<Canvas> Active = [];
    private static bool unsorted;
    private static long nextEntry;
    private static (Vector2 Size, float Scale) fitted;
    private long entry;
    [Authored] private CanvasOrder order = CanvasOrder.Main;
    [Authored] private int sorting;

    /// <summary>The view of the world's main camera, or null if there is none.</summary>
    public static IWorldView? WorldView { get; set; }

    /// <summary>Whether the game window is wide enough for two pages side by side. All wide windows use the same layout, regardless of their size.</summary>
    public static bool IsWide => Screen.Width >= Screen.Height * MinWideRatio;

    /// <summary>
    /// Height of the game window in units, for UI elements shown over the world during play.
    /// Unlike pages, they aren't enlarged in wide windows, because they would hide too much of the world.
    /// </summary>
    internal static float HeightInPlay => Screen.Height / FactorInPlay;

    public CanvasKind Kind { get; set; }

    /// <summary>Whether the children of a canvas in the world are sorted by their own distance from the camera, not by that of the canvas.</summary>
    public bool IsScattered { get; set; }

    public CanvasOrder Order
    {
        get => order;
        set
        {
            order = value;
            unsorted = true;
        }
    }

    /// <summary>Order among canvases with the same <see cref="Order"/>. Higher values are in front. With equal values, newer canvases are in front.</summary>
    public int Sorting
    {
        get => sorting;
        set
        {
            sorting = value;
            unsorted = true;
        }
    }

    /// <summary>
    /// Scaling recommended for the shape of the screen: 0 by width, 1 by height. It has no effect, because the scale follows the game window.
    /// </summary>
    public float Match { get; set; } = 0.5f;

    /// <summary>Whether the canvas is drawn and can be clicked. Its objects stay active while it is hidden.</summary>
    [NotAuthored]
    public bool Visible { get; set; } = true;

    public RectTransform Rect => (RectTransform)Transform;

    /// <summary>Screen pixels per unit.</summary>
    public float PixelFactor { get; private set; } = 1;

    /// <summary>Size in units.</summary>
    public Vector2 Size => Rect.Size;

    /// <summary>Converts a world position to screen pixels.</summary>
    public Vector2 ToScreen(Vector3 world)
    {
        if (Kind != CanvasKind.World || WorldView is null)
            return new(world.X, world.Y);
        var onScreen = WorldView.ToScreen(world);
        return new(onScreen.X, onScreen.Y);
    }

    /// <summary>Returns the world position on a rectangle's plane that appears at a screen position.</summary>
    public Vector3 FromScreen(Vector2 screenPoint, RectTransform plane)
    {
        if (Kind != CanvasKind.World || WorldView is null)
            return new(screenPoint, plane.Position.Z);
        var (origin, direction) = WorldView.RayAt(screenPoint);
        var normal = plane.Forward;
        float slope = Vector3.Dot(direction, normal);
        return MathF.Abs(slope) < 1e-6f ? origin : origin + direction * (Vector3.Dot(plane.Position - origin, normal) / slope);
    }

    /// <summary>Returns all active canvases, from back to front.</summary>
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
            throw new InvalidOperationException($"The canvas {Name} must be on an object with a RectTransform.");
        entry = ++nextEntry;
        FitToScreen();
    }

    protected internal override List<Canvas> ActiveList => Active;

    protected override void Activated()
    {
        unsorted = true;
        FitToScreen();
    }

    internal static void FitAll()
    {
        foreach (var canvas in Active)
            canvas.FitToScreen();
        if (fitted == (Screen.Size, Screen.Scale))
            return;
        fitted = (Screen.Size, Screen.Scale);
        FollowsWindow.AllFollow();
    }

    /// <summary>
    /// Pixels per unit in windows that aren't wide, and for elements shown over the world.
    /// The whole reference width fits into the window, and text stays readable in low windows.
    /// </summary>
    private static float FactorInPlay
    {
        get
        {
            var ratio = Screen.Size / ReferenceSize;
            return MathF.Min(ratio.X, MathF.Max(ratio.Y, MathF.Min(MinReadableFactor * Screen.Scale, Screen.Height / MinHeight)));
        }
    }

    private void FitToScreen()
    {
        if (Kind == CanvasKind.World)
            return;
        PixelFactor = IsWide ? MathF.Min(Screen.Width / MinWideWidth, Screen.Height / MinHeight) : FactorInPlay;
        var rect = Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.ExtraSize = Screen.Size / PixelFactor;
        if (rect.LocalScale.X != PixelFactor)
            rect.LocalScale = new(PixelFactor);
        var center = new Vector3(Screen.Size / 2, 0);
        if (rect.Position != center)
            rect.Position = center;
    }
}

/// <summary>Sets the opacity and click behavior of its object and all descendants.</summary>
public sealed class CanvasGroup : Component
{
    [Authored] private float alpha = 1;

    public float Alpha
    {
        get => alpha;
        set => alpha = Math.Clamp(value, 0, 1);
    }

    /// <summary>Whether buttons and other controls in the group can be used. If not, they still keep clicks from reaching what is behind them.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Whether the group receives clicks. If not, clicks pass through to what is behind it.</summary>
    public bool BlocksTouches { get; set; } = true;

    /// <summary>Returns whether all groups from this transform upward allow interaction.</summary>
    internal static bool AllowsInteraction(Transform? from)
    {
        for (var t = from; t is not null; t = t.Parent)
            if (t.Object.Get<CanvasGroup>() is { Enabled: true, Interactable: false })
                return false;
        return true;
    }
}
