namespace Game;

/// <summary>A number, or on and off, changed step by step.</summary>
public partial class UpDownInput : Component
{
    public enum StepType
    {
        Integer = 0,
        Float = 1,
        Bool = 2,
    }

    private const float Little = 1e-6f;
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

    /// <summary>A whole number shows with its maximum.</summary>
    public bool includeMaxOnText;

    /// <summary>Before the first set-up touches do nothing.</summary>
    [NotAuthored] public bool isSetup;

    public event Action<float>? OnValueChanged;

    public float CurrentValue => stepType == StepType.Float ? currentValue : MathF.Round(currentValue);

    public void Setup(int step, int min, int max, int start, bool includeMaxOnText) => Setup(StepType.Integer, step, min, max, start, includeMaxOnText);

    public void Setup(float step, float min, float max, float start, bool includeMaxOnText) => Setup(StepType.Float, step, min, max, start, includeMaxOnText);

    public void Setup(bool startOn) => Setup(StepType.Bool, 1, 0, 1, startOn ? 1 : 0, false);

    public void Setup(StepType type, float step, float min, float max, float start, bool includeMaxOnText)
    {
        stepType = type;
        if (type == StepType.Bool)
            (stepPerClick, minValue, maxValue, currentValue) = (1, 0, 1, start > 0.5f ? 1 : 0);
        else
        {
            (stepPerClick, minValue, maxValue) = (MathF.Abs(step), MathF.Min(min, max), MathF.Max(min, max));
            currentValue = Math.Clamp(start, minValue, maxValue);
        }
        this.includeMaxOnText = includeMaxOnText;
        isSetup = true;
        RefreshUI();
    }

    /// <summary>Other bounds or steps; the value follows without a word.</summary>
    public void Reconfigure(float? newStep = null, float? newMin = null, float? newMax = null)
    {
        if (!isSetup || stepType == StepType.Bool)
            return;
        stepPerClick = MathF.Abs(newStep ?? stepPerClick);
        minValue = newMin ?? minValue;
        maxValue = newMax ?? maxValue;
        currentValue = Held(currentValue);
        RefreshUI();
    }

    public void ApplyDelta(float delta)
    {
        if (isSetup)
            CommitIfChanged(stepType == StepType.Bool ? delta > 0 ? 1 : 0 : Held(currentValue + delta));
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
        OnValueChanged?.Invoke(currentValue);
    }

    public void SetInteractable(bool interactable)
    {
        canvasGroup.Interactable = canvasGroup.BlocksTouches = interactable;
        if (isSetup)
            RefreshUI();
    }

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
        upButton?.Interactable = isOpen && currentValue < (isBool ? 1 : maxValue) - Little;
        downButton?.Interactable = isOpen && currentValue > (isBool ? 0 : minValue) + Little;
        valueLabel.Color = Maths.NearlyEqual(currentValue, maxValue) ? atMax : Maths.NearlyEqual(currentValue, minValue) ? atMin : Color.White;
        ShowInstantMax();
        Object.Active = !(Maths.NearlyEqual(maxValue, 0) && Maths.NearlyEqual(currentValue, 0));
    }

    /// <summary>Worth its place only while two steps are left.</summary>
    private void ShowInstantMax()
    {
        if (instantMaxButton is null)
            return;
        bool isShown = stepType != StepType.Bool && canvasGroup.Interactable && (maxValue - currentValue) / MathF.Max(stepPerClick, Little) >= 1.999999f;
        instantMaxButton.Object.Active = isShown;
        if (isShown)
            instantMaxButton.Interactable = currentValue < maxValue - Little;
    }

    /// <summary>Bounds may have been given the wrong way round.</summary>
    private float Held(float value) => MathF.Max(minValue, MathF.Min(maxValue, value));

    protected override void Created()
    {
        upButton?.Click.Add(() => ApplyDelta(stepPerClick));
        downButton?.Click.Add(() => ApplyDelta(-stepPerClick));
        instantMaxButton?.Click.Add(ApplyInstantMax);
    }
}
