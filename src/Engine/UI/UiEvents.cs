using System.Numerics;

namespace Engine;

/// <summary>Converts pointer and keyboard input into UI events, such as presses, drags and clicks.</summary>
internal static class UiEvents
{
    private const float ClickTolerance = 10;

    /// <summary>
    /// Maximum seconds between the end of a click and the second one of a double click. The second one only reaches the object that the first one has hit.
    /// Otherwise it would hit what the first one has opened or uncovered.
    /// </summary>
    private const double DoubleClickSeconds = 0.45;

    /// <summary>
    /// The same if the second click hits a button with the same name. Players who claim several rewards of a list or close several windows in a row take longer.
    /// </summary>
    private const double NextButtonSeconds = 0.25;

    private static readonly PointerEvent touch = new();
    private static readonly List<Component> receivers = [];
    private static readonly Action<Component> call = Call;
    private static SceneObject? pressed, clickable, draggable;
    private static TouchKind kind;

    /// <summary>
    /// The object that the first of several quick clicks in the same place has hit. Null after the second one.
    /// Later clicks always count, because players who keep clicking do it on purpose.
    /// </summary>
    private static SceneObject? firstClicked;

    /// <summary>Real time until which the second click of a double click is ignored if it hits something else.</summary>
    private static double ignoredUntil;

    public static readonly List<DrawOnTop> Raised = [];

    public static void Run()
    {
        if (Pointer.TouchCount > 1 && !Pointer.MultiTouch)
        {
            if (Pointer.WasReleased || Pointer.WasCancelled)
                Cancel();
            return;
        }
        touch.Position = Pointer.Position;
        touch.Movement = Pointer.Movement;
        touch.Wheel = Pointer.Wheel;
        // Measure from the frame after the click, because opening a page can take long.
        ignoredUntil = Math.Min(ignoredUntil, Time.RealNow + DoubleClickSeconds);
        if (Pointer.WasCancelled)
            Cancel();
        // A short click is pressed and released in the same frame. If the pointer is still held, the release belongs to the previous press.
        if (Pointer.WasReleased && Pointer.IsHeld)
            Release();
        if (Pointer.WasPressed)
            Press();
        if (pressed is not null && !IsActive(pressed))
            Cancel();
        Drag();
        if (Pointer.WasReleased && !Pointer.IsHeld)
            Release();
        RunKeys();
        if (Pointer.Wheel != default && HitTest(Pointer.Position) is { } under)
            Send(Receiver(under.Object, TouchKind.Wheel), TouchKind.Wheel);
        MouseLight.Run();
    }

    public static void Reset() => ignoredUntil = 0;

    /// <summary>Returns the topmost graphic at a screen position that receives clicks, or null if there is none.</summary>
    public static Graphic? HitTest(Vector2 point)
    {
        var canvases = Canvas.Sorted();
        for (int i = canvases.Count - 1; i >= 0; i--)
        {
            var canvas = canvases[i];
            if (!canvas.Visible || canvas.Transform.Parent?.Object.GetInParents<Canvas>() is not null)
                continue;
            for (int r = Raised.Count - 1; r >= 0; r--)
                if (Raised[r].Object.GetInParents<Canvas>() == canvas && ParentsAllowClicks(Raised[r].Transform)
                    && Hit((RectTransform)Raised[r].Transform, canvas, point, blocks: true, isStart: true) is { } raised)
                    return raised;
            if (Hit(canvas.Rect, canvas, point, blocks: true, isStart: true) is { } graphic)
                return graphic;
        }
        return null;
    }

    private static bool ParentsAllowClicks(Transform from)
    {
        for (var t = from.Parent; t is not null; t = t.Parent)
            if (t.Object.Get<CanvasGroup>() is { Enabled: true, BlocksTouches: false })
                return false;
        return true;
    }

    private static Graphic? Hit(RectTransform rect, Canvas canvas, Vector2 point, bool blocks, bool isStart = false)
    {
        Graphic? graphic = null;
        ITouchFilter? filter = null;
        foreach (var component in rect.Object.ComponentList)
            switch (component)
            {
                case { Enabled: false }:
                    break;
                case Graphic { TakesTouches: true } found:
                    graphic = found;
                    filter = found as ITouchFilter ?? filter;
                    break;
                case CanvasGroup group:
                    blocks &= group.BlocksTouches;
                    break;
                case Mask mask:
                    if (!Contains(rect, canvas, point, mask.Radius))
                        return null;
                    break;
                case DrawOnTop when !isStart:
                    return null;
                case ITouchFilter found:
                    filter = found;
                    break;
            }
        for (int i = rect.ChildList.Count - 1; i >= 0; i--)
            if (rect.ChildList[i] is RectTransform { Object.ActiveInHierarchy: true } child && Hit(child, canvas, point, blocks) is { } inner)
                return inner;
        return graphic is not null && blocks && Contains(rect, canvas, point, 0) && filter?.TakesTouch(point) != false ? graphic : null;
    }

    private static bool Contains(RectTransform rect, Canvas canvas, Vector2 point, float radius)
    {
        if (rect.IsShrunkToNothing)
            return false;
        var local = rect.InversePoint(canvas.FromScreen(point, rect));
        var area = rect.Area;
        var flat = new Vector2(local.X, local.Y);
        if (!area.Contains(flat))
            return false;
        if (radius <= 0)
            return true;
        radius = MathF.Min(radius, MathF.Min(area.Width, area.Height) / 2);
        var corner = Vector2.Abs(flat - area.Center) - (area.Size / 2 - new Vector2(radius));
        return corner.X <= 0 || corner.Y <= 0 || corner.LengthSquared() <= radius * radius;
    }

    /// <summary>Applies the arrow keys to what is under the mouse: a slider moves by one step, and a list scrolls as if the mouse wheel were turned.</summary>
    private static void RunKeys()
    {
        int horizontal = Pressed(Key.Right) - Pressed(Key.Left), vertical = Pressed(Key.Up) - Pressed(Key.Down);
        if (horizontal == 0 && vertical == 0 || HitTest(Pointer.Position) is not { } under)
            return;
        if (horizontal != 0 && under.Object.GetInParents<Slider>() is { Reacts: true } slider)
            slider.Step(horizontal);
        if (vertical == 0)
            return;
        touch.Wheel = new(0, vertical);
        Send(Receiver(under.Object, TouchKind.Wheel), TouchKind.Wheel);
        touch.Wheel = Pointer.Wheel;

        static int Pressed(Key key) => Keys.WasPressed(key) ? 1 : 0;
    }

    private static void Press()
    {
        bool isRepeated = Time.RealNow < ignoredUntil && Vector2.DistanceSquared(Pointer.PressPosition, touch.PressPosition) <= ClickTolerance * ClickTolerance;
        touch.PressPosition = Pointer.PressPosition;
        touch.Hit = HitTest(Pointer.PressPosition)?.Object;
        touch.Dragged = null;
        pressed = touch.Hit;
        (clickable, draggable) = (Receiver(pressed, TouchKind.Click), Receiver(pressed, TouchKind.Drag));
        var clicked = clickable ?? pressed;
        if (isRepeated && firstClicked is not null && IsSecondClickIgnored(firstClicked, clicked))
        {
            clickable = null;
            Pointer.WasPressed = false;
        }
        firstClicked = isRepeated ? null : clicked;
        var receiver = Receiver(pressed, TouchKind.Press);
        Send(receiver, TouchKind.Press);
        // A press stops a list that is still scrolling, even if it hits a button in the list.
        if (draggable is not null && !ReferenceEquals(draggable, receiver))
            Send(draggable, TouchKind.Press);
    }

    private static void Drag()
    {
        if (!Pointer.IsHeld || draggable is null)
            return;
        if (touch.Dragged is null)
        {
            if (Vector2.DistanceSquared(touch.Position, touch.PressPosition) <= ClickTolerance * ClickTolerance)
                return;
            touch.Dragged = draggable;
            Send(draggable, TouchKind.DragBegin);
        }
        if (Pointer.Movement != default)
            Send(draggable, TouchKind.Drag);
    }

    private static void Release()
    {
        bool isClick = touch.Dragged is null && Vector2.DistanceSquared(touch.Position, touch.PressPosition) <= ClickTolerance * ClickTolerance;
        if (isClick)
            ignoredUntil = double.PositiveInfinity;
        if (pressed is null)
            return;
        var target = HitTest(touch.Position)?.Object;
        touch.Hit = target;
        var (wasPressed, wasClickable, wasDragged) = (pressed, clickable, touch.Dragged);
        bool clicks = isClick && wasClickable is not null && target is not null
            && ReferenceEquals(Receiver(target, TouchKind.Click), wasClickable);
        pressed = null;
        clickable = null;
        draggable = null;
        Send(Receiver(wasPressed, TouchKind.Release), TouchKind.Release);
        if (clicks)
            Send(wasClickable, TouchKind.Click);
        if (wasDragged is null)
            return;
        if (target is not null)
            Send(Receiver(target, TouchKind.Drop), TouchKind.Drop);
        Send(wasDragged, TouchKind.DragEnd);
        touch.Dragged = null;
    }

    private static void Cancel()
    {
        var (wasPressed, wasDragged) = (pressed, touch.Dragged);
        pressed = null;
        clickable = null;
        draggable = null;
        touch.Dragged = null;
        if (wasPressed is not null)
            Send(Receiver(wasPressed, TouchKind.Cancel), TouchKind.Cancel);
        Send(wasDragged, TouchKind.DragEnd);
    }

    private static bool IsActive(SceneObject o) => o.Alive() && o.ActiveInHierarchy;

    private static bool IsSecondClickIgnored(SceneObject first, SceneObject? second) => ReferenceEquals(first, second)
        ? IsToggle(first)
        : first.Name != second?.Name || Time.RealNow < ignoredUntil - DoubleClickSeconds + NextButtonSeconds;

    private static bool IsToggle(SceneObject o) => o.ComponentList.Exists(static component => component is IClickHandler { IsToggle: true });

    /// <summary>Returns the object or its nearest parent that handles a kind of event, or null if there is none.</summary>
    private static SceneObject? Receiver(SceneObject? from, TouchKind kind)
    {
        for (var t = from?.Transform; t is not null; t = t.Parent)
            foreach (var component in t.Object.ComponentList)
                if (component.Enabled && Wants(component, kind))
                    return t.Object;
        return null;
    }

    private static bool Wants(Component component, TouchKind kind) => component is ITouchHandler handler && handler.Wants(kind) && kind switch
    {
        TouchKind.Press => component is IPressHandler,
        TouchKind.Release => component is IReleaseHandler,
        TouchKind.Click => component is IClickHandler,
        TouchKind.Drag or TouchKind.DragBegin or TouchKind.DragEnd => component is IDragHandler,
        TouchKind.Drop => component is IDropHandler,
        TouchKind.Cancel => component is ICancelHandler,
        _ => component is IWheelHandler,
    };

    private static void Send(SceneObject? to, TouchKind what)
    {
        if (to is null || !to.Alive())
            return;
        int first = receivers.Count;
        foreach (var component in to.ComponentList)
            if (component.Enabled && Wants(component, what))
                receivers.Add(component);
        int last = receivers.Count;
        for (int i = first; i < last; i++)
        {
            kind = what;
            if (receivers[i].Alive())
                Lifecycle.Call(receivers[i], call);
        }
        receivers.RemoveRange(first, receivers.Count - first);
    }

    private static void Call(Component component)
    {
        switch (kind)
        {
            case TouchKind.Press:
                ((IPressHandler)component).Pressed(touch);
                break;
            case TouchKind.Release:
                ((IReleaseHandler)component).Released(touch);
                break;
            case TouchKind.Click:
                ((IClickHandler)component).Clicked(touch);
                break;
            case TouchKind.DragBegin:
                ((IDragHandler)component).DragBegan(touch);
                break;
            case TouchKind.Drag:
                ((IDragHandler)component).Dragged(touch);
                break;
            case TouchKind.DragEnd:
                ((IDragHandler)component).DragEnded(touch);
                break;
            case TouchKind.Drop:
                ((IDropHandler)component).Dropped(touch);
                break;
            case TouchKind.Cancel:
                ((ICancelHandler)component).Cancelled(touch);
                break;
            case TouchKind.Wheel:
                ((IWheelHandler)component).Wheeled(touch);
                break;
        }
    }
}
