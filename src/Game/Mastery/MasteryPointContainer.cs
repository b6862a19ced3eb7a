namespace Game;

/// <summary>Shows how many talent points one source has given.</summary>
public sealed class MasteryPointContainer : Component
{
    private static readonly Color full = new(0.6f, 1, 0.6f);

    public MasteryTab.SkillPointGroup source;
    public CanvasGroup canvasGroup = null!;
    public Image bgGlow = null!;
    public SceneObject checkMark = null!;
    public Label levelText = null!;
    public Label titleText = null!;

    public void SetText(int level, int maxLevel) => levelText.Text = $"{level}/{maxLevel}";

    public void SetState(bool isActive)
    {
        canvasGroup.Alpha = isActive ? 1 : 0.5f;
        bgGlow.Enabled = isActive;
    }

    public void IsMaxed(bool maxed)
    {
        levelText.Color = maxed ? full : Color.White;
        checkMark.Active = maxed;
        titleText.Object.Active = !maxed;
    }
}
