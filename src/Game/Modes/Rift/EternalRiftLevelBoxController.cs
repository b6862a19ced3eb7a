namespace Game;

/// <summary>A box with a level in the scrollable list. Its colors show the player's progress.</summary>
public class EternalRiftLevelBoxController : Component
{
    public enum LevelBoxState
    {
        Selected = 0,
        Completed = 1,
        Locked = 2,
    }

    public CanvasGroup canvasGroup = null!;

    /// <summary>Whether this is the large box of the selected level.</summary>
    public bool markAsMain;
    public Image glowBorder = null!;
    public Image bossIcon = null!;
    public Label levelText = null!;
    public Button button = null!;
    public SceneObject currentLevelIcon = null!;
    public SceneObject completedLevelIcon = null!;
    public SceneObject nextLevelIcon = null!;

    [NotAuthored] public int level;

    private static readonly Color next = Color.White, current = new(1, 0.92156863f, 0.015686275f), completed = new(0.32f, 1, 0.42f);

    public void SetLevel(int level, LevelBoxState state)
    {
        const int levelsPerBoss = 10;
        this.level = level;
        int highest = ST.SaveManager.playerProgressData.eternalRiftData.GetHighest(EternalRiftInterfaceRework.heroicModeOn);
        levelText.Text = level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        glowBorder.Color = state switch
        {
            LevelBoxState.Locked => new(0, 0.08f, 0.105f),
            LevelBoxState.Completed => new(0, 0.3f, 0.3f),
            _ => new(0.01568627f, 0.1363994f, 0.2196078f),
        };
        var color = level == highest + 1 ? next
            : level == highest ? current
            : level < highest ? completed
            : (level > ST.GameplayManager.eternalRiftController.GetMaxLevelSkippable(EternalRiftInterfaceRework.heroicModeOn)
                ? Color.Red
                : Color.White).WithAlpha(0.5f);
        levelText.Color = color;
        nextLevelIcon.Active = level == highest + 1;
        currentLevelIcon.Active = level == highest;
        completedLevelIcon.Active = level < highest;
        bossIcon.Object.Active = level % levelsPerBoss == 0;
        bossIcon.Color = color.WithAlpha(1);
        Show(true);
    }

    public void Hidden(bool animated) => Show(false);

    private void Show(bool isShown)
    {
        canvasGroup.Alpha = isShown ? 1 : 0;
        canvasGroup.Interactable = canvasGroup.BlocksTouches = isShown;
    }

    public void ClickEffect()
    {
        Tweens.Stop(Transform);
        Transform.TweenScale(0.8f, 0.075).OnEnd(() => Transform.TweenScale(1, 0.15));
    }
}
