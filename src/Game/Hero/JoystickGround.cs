namespace Game;

/// <summary>An invisible layer behind all other UI elements. A press on it moves the joystick there.</summary>
public class JoystickGround : Component, IPressHandler, IDragHandler, IReleaseHandler, ICancelHandler
{
    private static Joystick? Stick => ST.UIManager.joyStick.OrNull();

    void IPressHandler.Pressed(PointerEvent e) => Stick?.OnGroundDown(e);

    void IDragHandler.DragBegan(PointerEvent e) { }

    void IDragHandler.Dragged(PointerEvent e) => ((IDragHandler?)Stick)?.Dragged(e);

    void IDragHandler.DragEnded(PointerEvent e) { }

    void IReleaseHandler.Released(PointerEvent e) => Stick?.OnPointerUp(e);

    void ICancelHandler.Cancelled(PointerEvent e) => Stick?.OnPointerUp(e);
}
