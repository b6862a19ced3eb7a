using System.Numerics;

namespace Engine;

/// <summary>Data about a click, drag or other pointer event. The same object is reused for all events, so copy what you want to keep.</summary>
public sealed class PointerEvent
{
    /// <summary>Position in screen pixels.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Movement since the last frame in screen pixels.</summary>
    public Vector2 Movement { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>The topmost object under the pointer that receives clicks, or null if there is none.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>The object that is being dragged, or null if there is none.</summary>
    public SceneObject? Dragged { get; internal set; }

    public Vector2 Wheel { get; internal set; }
}

public enum TouchKind : byte
{
    Press,
    Release,
    Click,
    Drag,
    DragBegin,
    DragEnd,
    Drop,
    Cancel,
    Wheel,
}

/// <summary>
/// Base of the interfaces below. Components implement them to react to the pointer.
/// An event goes to the topmost graphic that receives clicks or, if that has no handler for it, to the nearest parent that has one.
/// </summary>
public interface ITouchHandler
{
    /// <summary>Returns whether the component handles this kind of event. If not, the event goes on to the parents.</summary>
    bool Wants(TouchKind kind) => true;
}

public interface IPressHandler : ITouchHandler
{
    void Pressed(PointerEvent e);
}

public interface IReleaseHandler : ITouchHandler
{
    void Released(PointerEvent e);
}

/// <summary>Handles clicks. A click is a press and a release on the same object, at most 10 pixels apart.</summary>
public interface IClickHandler : ITouchHandler
{
    /// <summary>Whether a second click would undo the first one. A double click then counts as one click.</summary>
    bool IsToggle => false;

    void Clicked(PointerEvent e);
}

public interface IDragHandler : ITouchHandler
{
    void DragBegan(PointerEvent e);

    void Dragged(PointerEvent e);

    void DragEnded(PointerEvent e);
}

/// <summary>Handles objects that are dragged here and released.</summary>
public interface IDropHandler : ITouchHandler
{
    void Dropped(PointerEvent e);
}

/// <summary>Handles presses that end without a release, for example because the system canceled them or the object disappeared.</summary>
public interface ICancelHandler : ITouchHandler
{
    void Cancelled(PointerEvent e);
}

public interface IWheelHandler : ITouchHandler
{
    void Wheeled(PointerEvent e);
}

/// <summary>Passes the pointer events of any graphic to game code or to operations named in the template.</summary>
public sealed class TouchEvents : Component, IPressHandler, IReleaseHandler, IClickHandler, IDragHandler, IDropHandler, ICancelHandler
{
    public Signal<PointerEvent?> Press { get; set; } = new();

    public Signal<PointerEvent?> Release { get; set; } = new();

    public Signal<PointerEvent?> Click { get; set; } = new();

    public Signal<PointerEvent?> DragBegin { get; set; } = new();

    public Signal<PointerEvent?> Drag { get; set; } = new();

    public Signal<PointerEvent?> DragEnd { get; set; } = new();

    public Signal<PointerEvent?> Drop { get; set; } = new();

    public Signal<PointerEvent?> Cancel { get; set; } = new();

    bool ITouchHandler.Wants(TouchKind kind) => kind switch
    {
        TouchKind.Press => Press.Count > 0,
        TouchKind.Release => Release.Count > 0,
        TouchKind.Click => Click.Count > 0,
        TouchKind.Drop => Drop.Count > 0,
        TouchKind.Cancel => Cancel.Count > 0,
        _ => DragBegin.Count + Drag.Count + DragEnd.Count > 0,
    };

    void IPressHandler.Pressed(PointerEvent e) => Press.Raise(this, e);

    void IReleaseHandler.Released(PointerEvent e) => Release.Raise(this, e);

    void IClickHandler.Clicked(PointerEvent e) => Click.Raise(this, e);

    void IDragHandler.DragBegan(PointerEvent e) => DragBegin.Raise(this, e);

    void IDragHandler.Dragged(PointerEvent e) => Drag.Raise(this, e);

    void IDragHandler.DragEnded(PointerEvent e) => DragEnd.Raise(this, e);

    void IDropHandler.Dropped(PointerEvent e) => Drop.Raise(this, e);

    void ICancelHandler.Cancelled(PointerEvent e) => Cancel.Raise(this, e);
}
