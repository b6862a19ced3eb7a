namespace Game;

/// <summary>A level in a <see cref="GenericInfiniteLevelSelector"/>.</summary>
public class InfiniteLevelSelectorLevelBox : Component
{
    public CanvasGroup canvasGroup = null!;
    public Label levelText = null!;
    public SceneObject highestReachedLevelImage = null!;
    public SceneObject completedLevelImage = null!;
    public SceneObject hardLevelImage = null!;
    public Button button = null!;

    [NotAuthored] public int CurrentLevel;

    public RectTransform Rect => (RectTransform)Transform;

    private static readonly Color completed = new(0.6f, 1, 0.6f), tooHard = Color.Red;

    public void SetLevel(int level, int highestCompleted, bool isTooHigh, bool isHard, bool isInstant)
    {
        CurrentLevel = level;
        levelText.Text = level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        canvasGroup.Alpha = level < 1 ? 0 : isTooHigh ? 0.5f : 1;
        canvasGroup.Interactable = level >= 1;
        highestReachedLevelImage.Active = level == highestCompleted;
        completedLevelImage.Active = level <= highestCompleted;
        hardLevelImage.Active = isHard;
        levelText.Color = level == highestCompleted + 1 ? Color.White : level <= highestCompleted ? completed : tooHard;
        float size = level == highestCompleted + 1 ? 1 : 0.85f;
        Tweens.Stop(levelText.Transform);
        if (isInstant)
            levelText.Transform.LocalScale = new(size);
        else
            levelText.Transform.TweenScale(size, 0.3).Ease(Ease.OutBack);
    }
}
