namespace Game;

/// <summary>An endless row of levels. The player drags it, clicks a level or uses the arrows. The level in the middle is selected.</summary>
public class GenericInfiniteLevelSelector : Component, IDragHandler, IWheelHandler
{
    private const string EventTag = "LevelSelectEvent";
    private const float SnapRate = 5, Friction = 3, MaxSnapSpeed = 60;

    public Button leftArrowButton = null!;
    public Button rightArrowButton = null!;
    public RectTransform contentPanelTransform = null!;
    public InfiniteLevelSelectorLevelBox levelBoxPrefab = null!;

    /// <summary>Number of boxes. Must be odd, and two more than are visible at a time.</summary>
    public int boxCount = 9;
    public float boxStep = 150;

    private readonly List<InfiniteLevelSelectorLevelBox> levelBoxes = [];
    private int selectedLevel, highestCompletedLevel, highestSelectableLevel, showSkullIconPerLevel, lastFireEventLevel = -1;
    private float triggerEventThrottle, offset, velocity;
    private WheelNotches wheel;
    private bool isDragging, triggerEventOnCooldown;

    [NotAuthored] public bool ready;

    public Event<int> OnLevelSelected = new();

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

    /// <param name="showSkullIconPerLevel">Number of levels from one marked level to the next, or 0 to mark none.</param>
    public void SetUp(
        int startingLevel, int highestCompletedLevel, int highestSelectableLevel, int showSkullIconPerLevel, int arrowLevelSkipStep, float triggerEventThrottle)
    {
        selectedLevel = startingLevel;
        this.highestCompletedLevel = highestCompletedLevel;
        this.highestSelectableLevel = highestSelectableLevel;
        this.showSkullIconPerLevel = showSkullIconPerLevel;
        this.triggerEventThrottle = triggerEventThrottle;
        leftArrowButton.Click.Add(() => ArrowClickedWithStep(-arrowLevelSkipStep));
        rightArrowButton.Click.Add(() => ArrowClickedWithStep(arrowLevelSkipStep));
        UpdateBoxes();
        this.CallAfter(() => ready = true, 0, isTimeScaleDependent: false);
    }

    public void ArrowClickedWithStep(int step) => SelectLevel(selectedLevel + step);

    public void SelectLevel(int level)
    {
        level = Math.Clamp(level, 1, highestSelectableLevel);
        if (level == selectedLevel)
            return;
        selectedLevel = level;
        UpdateBoxes();
        FireEvent();
    }

    /// <param name="isSliding">Whether the row is moving. The numbers then change size immediately, because they move with it.</param>
    private void UpdateBoxes(bool isSliding = false)
    {
        for (int i = 0; i < levelBoxes.Count; i++)
        {
            int level = selectedLevel + i - boxCount / 2;
            levelBoxes[i].SetLevel(
                level, highestCompletedLevel, level > highestSelectableLevel, showSkullIconPerLevel > 0 && level % showSkullIconPerLevel == 0, isSliding);
        }
    }

    void IDragHandler.DragBegan(PointerEvent e) => isDragging = true;

    void IDragHandler.Dragged(PointerEvent e)
    {
        var plane = (RectTransform)Transform;
        float distance = plane.FromScreen(e.Position).X - plane.FromScreen(e.Position - e.Movement).X;
        velocity = distance / MathF.Max(0.001f, Time.RealStep);
        Slide(distance);
    }

    void IDragHandler.DragEnded(PointerEvent e) => isDragging = false;

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        if (wheel.Turn(e.Wheel.Y) is not 0 and var step)
            SelectLevel(selectedLevel + step);
    }

    protected override void Frame()
    {
        if (highestSelectableLevel < 1)
            return;
        if (!isDragging)
        {
            Slide(velocity * Time.RealStep);
            velocity *= MathF.Max(0, 1 - Friction * Time.RealStep);
            if (MathF.Abs(velocity) < MaxSnapSpeed)
                offset *= MathF.Max(0, 1 - SnapRate * Time.RealStep);
        }
        else if (Pointer.Movement == default)
            velocity /= 2;
        contentPanelTransform.AnchoredPosition = new(offset, contentPanelTransform.AnchoredPosition.Y);
    }

    /// <summary>Moves the row. Whenever it has moved by a whole box, the boxes jump back and show the next levels, so that the row seems endless.</summary>
    private void Slide(float distance)
    {
        offset += distance;
        int steps = -(int)MathF.Round(offset / boxStep);
        int next = Math.Clamp(selectedLevel + steps, 1, highestSelectableLevel);
        offset += (next - selectedLevel) * boxStep;
        if (Math.Abs(offset) > boxStep / 2)
        {
            offset = Math.Clamp(offset, -boxStep / 2, boxStep / 2);
            velocity = 0;
        }
        if (next == selectedLevel)
            return;
        selectedLevel = next;
        UpdateBoxes(isSliding: true);
        FireEvent();
    }

    /// <summary>Raises <see cref="OnLevelSelected"/>. Quick changes are combined, so that only the last level is reported.</summary>
    private void FireEvent()
    {
        this.StopCall(EventTag);
        this.CallAfterStringTag(() =>
        {
            if (!ready || selectedLevel == lastFireEventLevel || triggerEventOnCooldown)
                return;
            triggerEventOnCooldown = true;
            this.CallAfter(() =>
            {
                triggerEventOnCooldown = false;
                FireEvent();
            }, triggerEventThrottle, isTimeScaleDependent: false);
            ST.AudioManager.PlaySound("ButtonPositive", isForced: true);
            ST.GameplayManager.hapticController.OrNull()?.Haptic();
            lastFireEventLevel = selectedLevel;
            OnLevelSelected.Raise(selectedLevel);
        }, 0, EventTag, isTimeScaleDependent: false);
    }
}
