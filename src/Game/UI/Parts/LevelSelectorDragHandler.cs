namespace Game;

/// <summary>Lets the player change the level by dragging, or with the mouse wheel.</summary>
public class LevelSelectorDragHandler : Component, IDragHandler, IWheelHandler
{
    public GenericLevelSelector levelSelector = null!;

    /// <summary>Distance in units that the pointer must move to change the level by one.</summary>
    public float dragSensitivity = 100;

    private float previousPos;
    private WheelNotches wheel;

    void IDragHandler.DragBegan(PointerEvent e) => previousPos = PointerX(e);

    void IDragHandler.Dragged(PointerEvent e)
    {
        float distance = PointerX(e) - previousPos;
        if (MathF.Abs(distance) <= dragSensitivity)
            return;
        if (distance > 0)
            levelSelector.TryMoveRight();
        else
            levelSelector.TryMoveLeft();
        previousPos = PointerX(e);
    }

    void IDragHandler.DragEnded(PointerEvent e)
    {
    }

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        int step = wheel.Turn(e.Wheel.Y);
        if (step > 0)
            levelSelector.TryMoveRight();
        else if (step < 0)
            levelSelector.TryMoveLeft();
    }

    private float PointerX(PointerEvent e) => ((RectTransform)Transform).FromScreen(e.Position).X;
}
