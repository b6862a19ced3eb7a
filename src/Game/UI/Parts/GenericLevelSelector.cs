namespace Game;

/// <summary>Shows levels in pages. The arrows select the previous or next level, and turn the page when necessary.</summary>
public class GenericLevelSelector : Component
{
    public RectTransform stepContainer = null!;
    public Button leftButton = null!;
    public Button rightButton = null!;
    public Slider stepSlider = null!;

    private readonly List<GenericLevelSelectorStep> steps = [];
    private int currentLevel, highestCompletedLevel, highestSelectableLevel;

    public Event<int> OnLevelSelected = new();

    protected override void Created()
    {
        foreach (var child in stepContainer.Children)
            if (child.Get<GenericLevelSelectorStep>() is { } step)
                steps.Add(step);
        (stepSlider.Min, stepSlider.Max) = (1, steps.Count);
        leftButton.Click.Add(TryMoveLeft);
        rightButton.Click.Add(TryMoveRight);
    }

    public void SetUp(int currentLevel, int highestCompletedLevel, int highestSelectableLevel)
    {
        this.currentLevel = currentLevel;
        this.highestCompletedLevel = highestCompletedLevel;
        this.highestSelectableLevel = highestSelectableLevel;
        UpdateSpan();
    }

    public void TryMoveLeft()
    {
        if (currentLevel > 1)
            Move(-1, "ButtonNegative");
    }

    public void TryMoveRight()
    {
        if (currentLevel < highestSelectableLevel)
            Move(1, "ButtonPositive");
    }

    private void Move(int by, string sound)
    {
        currentLevel += by;
        UpdateSpan();
        ST.AudioManager.PlaySound(sound, isForced: true);
    }

    private void UpdateSpan()
    {
        int levelSpan = Math.Max(1, steps.Count), currentSpanStartLevel = (currentLevel - 1) / levelSpan * levelSpan + 1;
        foreach (var (i, step) in steps.Index())
        {
            int level = currentSpanStartLevel + i;
            bool isCompleted = level <= highestCompletedLevel, isNext = level == highestCompletedLevel + 1;
            step.SetLevelText(level.ToString(System.Globalization.CultureInfo.InvariantCulture));
            if (level == currentLevel)
                step.SetCurrentLevel(isCompleted, isNext);
            else if (isNext)
                step.SetNextPlayableLevel();
            else if (isCompleted)
                step.SetCompleted();
            else
                step.SetNotCompleted();
        }
        stepSlider.Value = Math.Clamp(highestCompletedLevel - currentSpanStartLevel + 1, 0, steps.Count);
        OnLevelSelected.Raise(currentLevel);
    }
}

/// <summary>A level in a <see cref="GenericLevelSelector"/>.</summary>
public class GenericLevelSelectorStep : Component
{
    public SceneObject chestImage = null!;
    public SceneObject completedImage = null!;
    public SceneObject selectedLevelImage = null!;
    public SceneObject redDotImage = null!;
    public SceneObject nextPlayableLevel = null!;
    public Label levelText = null!;

    private static readonly Color selected = new(0.8f, 0.6f, 0), completed = Color.Green, locked = Color.Red;

    public void SetLevelText(string text) => levelText.Text = text;

    public void SetCurrentLevel(bool alsoCompleted, bool alsoNextPlaybe)
    {
        Show(alsoCompleted ? completedImage : chestImage, selected, 1.2f);
        selectedLevelImage.Active = true;
        nextPlayableLevel.Active = alsoNextPlaybe;
    }

    public void SetNextPlayableLevel()
    {
        Show(chestImage, Color.White, 1);
        nextPlayableLevel.Active = true;
    }

    public void SetCompleted() => Show(completedImage, completed, 0.85f);

    public void SetNotCompleted() => Show(chestImage, locked, 0.85f);

    private void Show(SceneObject image, Color color, float scale)
    {
        ResetVisuals();
        image.Active = true;
        levelText.Color = color;
        AnimateScale(levelText.Transform, scale);
    }

    public void ResetVisuals()
    {
        foreach (var image in new[] { chestImage, completedImage, selectedLevelImage, redDotImage, nextPlayableLevel })
            image.Active = false;
        Tweens.Stop(levelText.Transform);
    }

    public void AnimateScale(Transform target, float targetScale) => target.TweenScale(targetScale, 0.3).Ease(Ease.OutBack);
}
