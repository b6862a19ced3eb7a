using System.Numerics;

namespace Game;

/// <summary>Lets the player drag a panel by its handle. The panel's position is stored on this device.</summary>
public class DraggableHandleWithPersist : FollowsWindow, IDragHandler, IPressHandler
{
    public Graphic handle = null!;

    /// <summary>The panel that moves. By default the component's own rectangle.</summary>
    public RectTransform? target;

    /// <summary>Whether the panel stays clear of notches in the display.</summary>
    public bool useSafeArea = true;

    /// <summary>Minimum distance from the edges of the screen, horizontally and vertically.</summary>
    public Vector2 margins = new(8);
    public bool clampDuringDrag = true;

    /// <summary>Prefix of the preferences that store the position. By default it contains the names of the panel and its parents.</summary>
    public string prefsKey = "";
    public bool autoSave = true;

    private Vector2 _dragStartAnchored, _dragStartPointerLocal;
    private bool _dragValid;

    private static int ScreenWidth => (int)Screen.Width;

    private static int ScreenHeight => (int)Screen.Height;

    private RectTransform Panel => target!;

    private RectTransform? Container => Panel.Parent as RectTransform;

    protected override void Created()
    {
        target ??= (RectTransform)Transform;
        if (prefsKey.Length == 0)
            prefsKey = "DraggablePersist:" + string.Join('/', Names(Panel).Reverse());
        handle.TakesTouches = true;
    }

    private static IEnumerable<string> Names(Transform? part)
    {
        for (; part is not null; part = part.Parent)
            yield return part.Object.Name;
    }

    protected override void Activated()
    {
        Restore();
        base.Activated();
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        if (autoSave)
            Save();
    }

    // Keeps the panel inside the game window when the window becomes smaller.
    protected override void Follow()
    {
        if (target is not null)
            ClampNow();
    }

    private void Restore()
    {
        if (!Preferences.Has(prefsKey + ".x"))
            return;
        // Ignore a position that was stored for another screen size, because it could be outside the current screen.
        if (Preferences.GetInt(prefsKey + ".sw", ScreenWidth) == ScreenWidth && Preferences.GetInt(prefsKey + ".sh", ScreenHeight) == ScreenHeight)
            Panel.AnchoredPosition = new(Preferences.GetFloat(prefsKey + ".x"), Preferences.GetFloat(prefsKey + ".y"));
    }

    private void Save()
    {
        Preferences.SetFloat(prefsKey + ".x", Panel.AnchoredPosition.X);
        Preferences.SetFloat(prefsKey + ".y", Panel.AnchoredPosition.Y);
        Preferences.SetInt(prefsKey + ".sw", ScreenWidth);
        Preferences.SetInt(prefsKey + ".sh", ScreenHeight);
        Preferences.Flush();
    }

    /// <summary>Moves the panel back inside the screen if it is partly outside.</summary>
    public void ClampNow()
    {
        if (Container is not { } container)
            return;
        var screen = useSafeArea ? Screen.SafeArea : new Rect(0, 0, Screen.Width, Screen.Height);
        var bounds = Rect.Between(container.FromScreen(screen.Min), container.FromScreen(screen.Max));
        var area = Panel.ScreenArea;
        var panel = Rect.Between(container.FromScreen(area.Min), container.FromScreen(area.Max));
        var shift = Vector2.Max(bounds.Min + margins - panel.Min, Vector2.Zero) + Vector2.Min(bounds.Max - margins - panel.Max, Vector2.Zero);
        if (shift != Vector2.Zero)
            Panel.AnchoredPosition += shift;
    }

    void IPressHandler.Pressed(PointerEvent e) => Begin(e);

    void IDragHandler.DragBegan(PointerEvent e) => Begin(e);

    private void Begin(PointerEvent e)
    {
        _dragValid = ReferenceEquals(e.Hit, handle.Object);
        if (_dragValid && Container is { } container)
            (_dragStartAnchored, _dragStartPointerLocal) = (Panel.AnchoredPosition, container.FromScreen(e.Position));
    }

    void IDragHandler.Dragged(PointerEvent e)
    {
        if (!_dragValid || Container is not { } container)
            return;
        Panel.AnchoredPosition = _dragStartAnchored + container.FromScreen(e.Position) - _dragStartPointerLocal;
        if (clampDuringDrag)
            ClampNow();
    }

    void IDragHandler.DragEnded(PointerEvent e)
    {
        if (!_dragValid)
            return;
        _dragValid = false;
        ClampNow();
        if (autoSave)
            Save();
    }
}
