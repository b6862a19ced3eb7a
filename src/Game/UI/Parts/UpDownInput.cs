namespace Game;

/// <summary>Lets the player change a number in steps, or turn something on and off.</summary>
public class UpDownInput : Component
{
    public enum StepType
    {
        Integer = 0,
        Float = 1,
        Bool = 2,
    }

    private const float Tolerance = 1e-6f;
    private static readonly Color atMax = new(0.5f, 1, 0.5f);
    private static readonly Color atMin = new(1, 1, 1, 0.75f);

    public Button? upButton;
    public Button? downButton;
    public Button? instantMaxButton;
    public Label valueLabel = null!;
    public CanvasGroup canvasGroup = null!;
    public StepType stepType;
    public float stepPerClick = 1;
    public float minValue;
    public float maxValue = 1;
    public float currentValue;

    /// <summary>Whether whole numbers are shown together with their maximum.</summary>
    public bool includeMaxOnText;

    /// <summary>Whether <see cref="Setup(StepType, float, float, float, float, bool)"/> has been called. Clicks do nothing before that.</summary>
    [NotAuthored] public bool isSetup;

    public Event<float> OnValueChanged = new();

    /// <summary>Not used by the game.</summary>
    public float CurrentValue => stepType == StepType.Float ? currentValue : MathF.Round(currentValue);

    public void Setup(int step, int min, int max, int start, bool includeMaxOnText) => Setup(StepType.Integer, step, min, max, start, includeMaxOnText);

    /// <summary>Not used by the game.</summary>
    public void Setup(float step, float min, float max, float start, bool includeMaxOnText) => Setup(StepType.Float, step, min, max, start, includeMaxOnText);

    /// <summary>Not used by the game.</summary>
    public void Setup(bool startOn) => Setup(StepType.Bool, 1, 0, 1, startOn ? 1 : 0, includeMaxOnText: false);

    public void Setup(StepType type, float step, float min, float max, float start, bool includeMaxOnText)
    {
        stepType = type;
        if (type == StepType.Bool)
        {
            stepPerClick = 1;
            minValue = 0;
            maxValue = 1;
            currentValue = start > 0.5f ? 1 : 0;
        }
        else
        {
            stepPerClick = MathF.Abs(step);
            minValue = MathF.Min(min, max);
            maxValue = MathF.Max(min, max);
            currentValue = Math.Clamp(start, minValue, maxValue);
        }
        this.includeMaxOnText = includeMaxOnText;
        isSetup = true;
        RefreshUI();
    }

    /// <summary>Not used by the game: changes the step or the limits. If this changes the value, <see cref="OnValueChanged"/> isn't raised.</summary>
    public void Reconfigure(float? newStep = null, float? newMin = null, float? newMax = null)
    {
        if (!isSetup || stepType == StepType.Bool)
            return;
        stepPerClick = MathF.Abs(newStep ?? stepPerClick);
        minValue = newMin ?? minValue;
        maxValue = newMax ?? maxValue;
        currentValue = Clamp(currentValue);
        RefreshUI();
    }

    public void ApplyDelta(float delta)
    {
        if (isSetup)
            CommitIfChanged(stepType == StepType.Bool ? delta > 0 ? 1 : 0 : Clamp(currentValue + delta));
    }

    public void ApplyInstantMax()
    {
        if (isSetup)
            CommitIfChanged(stepType == StepType.Bool ? 1 : maxValue);
    }

    public void CommitIfChanged(float newVal)
    {
        if (Maths.NearlyEqual(newVal, currentValue))
            return;
        currentValue = newVal;
        RefreshUI();
        OnValueChanged.Raise(currentValue);
    }

    /// <summary>Not used by the game.</summary>
    public void SetInteractable(bool interactable)
    {
        canvasGroup.Interactable = canvasGroup.BlocksTouches = interactable;
        if (isSetup)
            RefreshUI();
    }

    /// <summary>Not used by the game.</summary>
    public void SetUpButtonVisible(bool visible)
    {
        upButton?.Object.Active = visible;
        if (visible)
            ShowInstantMax();
        else
            instantMaxButton?.Object.Active = false;
    }

    public void RefreshUI()
    {
        bool isBool = stepType == StepType.Bool, isOpen = canvasGroup.Interactable;
        valueLabel.Text = stepType switch
        {
            StepType.Bool => currentValue > 0.5f ? "On" : "Off",
            StepType.Float => currentValue.ToString("F2", TextCulture.Current),
            _ => includeMaxOnText ? $"{MathF.Round(currentValue)}/{MathF.Round(maxValue)}" : $"{MathF.Round(currentValue)}",
        };
        upButton?.Interactable = isOpen && currentValue < (isBool ? 1 : maxValue) - Tolerance;
        downButton?.Interactable = isOpen && currentValue > (isBool ? 0 : minValue) + Tolerance;
        valueLabel.Color = Maths.NearlyEqual(currentValue, maxValue) ? atMax : Maths.NearlyEqual(currentValue, minValue) ? atMin : Color.White;
        ShowInstantMax();
        Object.Active = !(Maths.NearlyEqual(maxValue, 0) && Maths.NearlyEqual(currentValue, 0));
    }

    /// <summary>Shows the button for the maximum only if the value is at least two steps away from it.</summary>
    private void ShowInstantMax()
    {
        if (instantMaxButton is null)
            return;
        bool isShown = stepType != StepType.Bool && canvasGroup.Interactable && (maxValue - currentValue) / MathF.Max(stepPerClick, Tolerance) >= 1.999999f;
        instantMaxButton.Object.Active = isShown;
        if (isShown)
            instantMaxButton.Interactable = currentValue < maxValue - Tolerance;
    }

    /// <summary>
    /// Clamps a value to the limits. Unlike <see cref="Math.Clamp(float, float, float)"/>, this doesn't throw if the minimum is greater than the maximum.
    /// </summary>
    private float Clamp(float value) => MathF.Max(minValue, MathF.Min(maxValue, value));

    protected override void Created()
    {
        upButton?.Click.Add(() => ApplyDelta(stepPerClick));
        downButton?.Click.Add(() => ApplyDelta(-stepPerClick));
        instantMaxButton?.Click.Add(ApplyInstantMax);
    }
}
