namespace Game;

/// <summary>An endless row of levels that is drawn, tapped or stepped by arrows; the one in the middle is chosen.</summary>
public partial class GenericInfiniteLevelSelector : Component, IDragHandler, IWheelHandler
{
    private const string EventTag = "LevelSelectEvent";
    private const float Settling = 5, Gliding = 3, Slow = 60;

    public Button leftArrowButton = null!;
    public Button rightArrowButton = null!;
    public RectTransform contentPanelTransform = null!;
    public InfiniteLevelSelectorLevelBox levelBoxPrefab = null!;

    /// <summary>Odd, and two more than fit.</summary>
    public int boxCount = 9;
    public float boxStep = 150;

    private readonly List<InfiniteLevelSelectorLevelBox> levelBoxes = [];
    private int chosen, highestCompletedLevel, highestSelectableLevel, showSkullIconPerLevel, lastFireEventLevel = -1;
    private float triggerEventThrottle, offset, velocity;
    private WheelNotches wheel;
    private bool isDragging, triggerEventOnCooldown;

    [NotAuthored] public bool ready;

    public event Action<int>? OnLevelSelected;

    protected override void Created()
    {
        for (int i = 0; i < boxCount; i++)
        {
            var box = levelBoxPrefab.Instantiate(contentPanelTransform);
            box.Rect.AnchoredPosition = new((i - boxCount / 2) * boxStep, 0);
            box.button.Click.Add(() => SelectLevel(box.CurrentLevel));
            levelBoxes.Add(box);
        }
    }

    /// <param name="showSkullIconPerLevel">Marks every so many levels; 0 for none.</param>
    public void SetUp(
        int startingLevel, int highestCompletedLevel, int highestSelectableLevel, int showSkullIconPerLevel, int arrowLevelSkipStep, float triggerEventThrottle)
    {
        (chosen, this.highestCompletedLevel, this.highestSelectableLevel) = (startingLevel, highestCompletedLevel, highestSelectableLevel);
        (this.showSkullIconPerLevel, this.triggerEventThrottle) = (showSkullIconPerLevel, triggerEventThrottle);
        leftArrowButton.Click.Add(() => ArrowClickedWithStep(-arrowLevelSkipStep));
        rightArrowButton.Click.Add(() => ArrowClickedWithStep(arrowLevelSkipStep));
        Number();
        this.CallAfter(() => ready = true, 0, isTimeScaleDependent: false);
    }

    public void ArrowClickedWithStep(int step) => SelectLevel(chosen + step);

    public void SelectLevel(int level)
    {
        level = Math.Clamp(level, 1, highestSelectableLevel);
        if (level == chosen)
            return;
        chosen = level;
        Number();
        FireEvent();
    }

    /// <param name="isDrawn">The numbers go on with the row under the finger, so nothing about them may move by itself.</param>
    private void Number(bool isDrawn = false)
    {
        for (int i = 0; i < levelBoxes.Count; i++)
        {
            int level = chosen + i - boxCount / 2;
            levelBoxes[i].SetLevel(
                level, highestCompletedLevel, level > highestSelectableLevel, showSkullIconPerLevel > 0 && level % showSkullIconPerLevel == 0, isDrawn);
        }
    }

    // The row under the finger.

    void IDragHandler.DragBegan(PointerEvent e) => isDragging = true;

    void IDragHandler.Dragged(PointerEvent e)
    {
        var plane = (RectTransform)Transform;
        float way = plane.FromScreen(e.Position).X - plane.FromScreen(e.Position - e.Movement).X;
        velocity = way / MathF.Max(0.001f, Time.RealStep);
        Slide(way);
    }

    void IDragHandler.DragEnded(PointerEvent e) => isDragging = false;

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        if (wheel.Turn(e.Wheel.Y) is not 0 and var step)
            SelectLevel(chosen + step);
    }

    protected override void Frame()
    {
        if (highestSelectableLevel < 1)
            return;
        if (!isDragging)
        {
            Slide(velocity * Time.RealStep);
            velocity *= MathF.Max(0, 1 - Gliding * Time.RealStep);
            if (MathF.Abs(velocity) < Slow)
                offset *= MathF.Max(0, 1 - Settling * Time.RealStep);
        }
        else if (Pointer.Movement == default)
            velocity /= 2;
        contentPanelTransform.AnchoredPosition = new(offset, contentPanelTransform.AnchoredPosition.Y);
    }

    /// <summary>The boxes stay; their numbers go on when the row has moved by one.</summary>
    private void Slide(float way)
    {
        offset += way;
        int steps = -(int)MathF.Round(offset / boxStep);
        int next = Math.Clamp(chosen + steps, 1, highestSelectableLevel);
        offset += (next - chosen) * boxStep;
        if (Math.Abs(offset) > boxStep / 2)
            (offset, velocity) = (Math.Clamp(offset, -boxStep / 2, boxStep / 2), 0);
        if (next == chosen)
            return;
        chosen = next;
        Number(isDrawn: true);
        FireEvent();
    }

    /// <summary>Tells of the last of many quick choices.</summary>
    private void FireEvent()
    {
        this.StopCall(EventTag);
        this.CallAfterStringTag(() =>
        {
            if (!ready || chosen == lastFireEventLevel || triggerEventOnCooldown)
                return;
            triggerEventOnCooldown = true;
            this.CallAfter(() =>
            {
                triggerEventOnCooldown = false;
                FireEvent();
            }, triggerEventThrottle, isTimeScaleDependent: false);
            ST.AudioManager.PlaySound("ButtonPositive", isForced: true);
            ST.GameplayManager.hapticController.OrNull()?.Haptic();
            lastFireEventLevel = chosen;
            OnLevelSelected?.Invoke(chosen);
        }, 0, EventTag, isTimeScaleDependent: false);
    }
}
