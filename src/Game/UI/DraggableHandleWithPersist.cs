using System.Numerics;

namespace Game;

/// <summary>Lets the player move a panel by its handle. This device remembers where it stood.</summary>
public partial class DraggableHandleWithPersist : FollowsWindow, IDragHandler, IPressHandler
{
    public Graphic handle = null!;

    /// <summary>What moves; its own rectangle when there is none.</summary>
    public RectTransform? target;

    /// <summary>Stays clear of the screen's notches.</summary>
    public bool useSafeArea = true;

    /// <summary>Kept free at the border.</summary>
    public Vector2 margins = new(8);
    public bool clampDuringDrag = true;

    /// <summary>Under which its place is kept; by itself the names above it.</summary>
    public string prefsKey = "";
    public bool autoSave = true;

    private Vector2 _dragStartAnchored, _dragStartPointerLocal;
    private bool _dragValid;

    private static int Across => (int)Screen.Width;

    private static int Up => (int)Screen.Height;

    private RectTransform Panel => target!;

    private RectTransform? Around => Panel.Parent as RectTransform;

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

    /// <summary>In a smaller window it would lie outside.</summary>
    protected override void Follow()
    {
        if (target is not null)
            ClampNow();
    }

    private void Restore()
    {
        if (!Preferences.Has(prefsKey + ".x"))
            return;
        // What fitted another screen may lie outside this one.
        if (Preferences.GetInt(prefsKey + ".sw", Across) == Across && Preferences.GetInt(prefsKey + ".sh", Up) == Up)
            Panel.AnchoredPosition = new(Preferences.GetFloat(prefsKey + ".x"), Preferences.GetFloat(prefsKey + ".y"));
    }

    private void Save()
    {
        Preferences.SetFloat(prefsKey + ".x", Panel.AnchoredPosition.X);
        Preferences.SetFloat(prefsKey + ".y", Panel.AnchoredPosition.Y);
        Preferences.SetInt(prefsKey + ".sw", Across);
        Preferences.SetInt(prefsKey + ".sh", Up);
        Preferences.Flush();
    }

    /// <summary>Moves the panel back into sight.</summary>
    public void ClampNow()
    {
        if (Around is not { } around)
            return;
        var screen = useSafeArea ? Screen.SafeArea : new Rect(0, 0, Screen.Width, Screen.Height);
        var bounds = Rect.Between(around.FromScreen(screen.Min), around.FromScreen(screen.Max));
        var area = Panel.ScreenArea;
        var panel = Rect.Between(around.FromScreen(area.Min), around.FromScreen(area.Max));
        var shift = Vector2.Max(bounds.Min + margins - panel.Min, Vector2.Zero) + Vector2.Min(bounds.Max - margins - panel.Max, Vector2.Zero);
        if (shift != Vector2.Zero)
            Panel.AnchoredPosition += shift;
    }

    void IPressHandler.Pressed(PointerEvent e) => Begin(e);

    void IDragHandler.DragBegan(PointerEvent e) => Begin(e);

    private void Begin(PointerEvent e)
    {
        _dragValid = ReferenceEquals(e.Hit, handle.Object);
        if (_dragValid && Around is { } around)
            (_dragStartAnchored, _dragStartPointerLocal) = (Panel.AnchoredPosition, around.FromScreen(e.Position));
    }

    void IDragHandler.Dragged(PointerEvent e)
    {
        if (!_dragValid || Around is not { } around)
            return;
        Panel.AnchoredPosition = _dragStartAnchored + around.FromScreen(e.Position) - _dragStartPointerLocal;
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
