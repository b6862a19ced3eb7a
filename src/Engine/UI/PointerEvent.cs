using System.Numerics;

namespace Engine;

/// <summary>What a touch handler learns. The same instance serves the whole touch: copy what is to be kept.</summary>
public sealed class PointerEvent
{
    /// <summary>In screen pixels.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Since the last frame, in pixels.</summary>
    public Vector2 Movement { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>The topmost thing under the pointer that takes touches.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>What is being dragged.</summary>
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
/// A component that reacts to touches, by the interfaces below. A touch goes to the topmost graphic that takes it,
/// and from there to the nearest parent with the handler.
/// </summary>
public interface ITouchHandler
{
    /// <summary>False lets this kind of event go on to the parents.</summary>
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

/// <summary>Press and release on the same thing, within 10 pixels.</summary>
public interface IClickHandler : ITouchHandler
{
    void Clicked(PointerEvent e);
}

public interface IDragHandler : ITouchHandler
{
    void DragBegan(PointerEvent e);

    void Dragged(PointerEvent e);

    void DragEnded(PointerEvent e);
}

/// <summary>Something was dragged here and let go.</summary>
public interface IDropHandler : ITouchHandler
{
    void Dropped(PointerEvent e);
}

/// <summary>The touch was taken away: by the system, or because the thing vanished.</summary>
public interface ICancelHandler : ITouchHandler
{
    void Cancelled(PointerEvent e);
}

public interface IWheelHandler : ITouchHandler
{
    void Wheeled(PointerEvent e);
}

/// <summary>Touch events of any graphic, for game code: subscribe, or name operations in the template.</summary>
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
