namespace Game;

/// <summary>A finger that is drawn along the levels goes on by one each time it has come far enough.</summary>
public partial class LevelSelectorDragHandler : Component, IDragHandler, IWheelHandler
{
    public GenericLevelSelector levelSelector = null!;

    /// <summary>In units of the interface.</summary>
    public float dragSensitivity = 100;

    private float previousPos;
    private WheelNotches wheel;

    void IDragHandler.DragBegan(PointerEvent e) => previousPos = Place(e);

    void IDragHandler.Dragged(PointerEvent e)
    {
        float way = Place(e) - previousPos;
        if (MathF.Abs(way) <= dragSensitivity)
            return;
        if (way > 0)
            levelSelector.TryMoveRight();
        else
            levelSelector.TryMoveLeft();
        previousPos = Place(e);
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

    private float Place(PointerEvent e) => ((RectTransform)Transform).FromScreen(e.Position).X;
}
