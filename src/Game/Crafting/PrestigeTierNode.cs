namespace Game;

/// <summary>One tier in the row of the prestige window.</summary>
public class PrestigeTierNode : Component
{
    public Image icon = null!;
    public Label nameText = null!;
    public SceneObject arrowDown = null!;
    public Button button = null!;
    public SceneObject currentTier = null!;
    public SceneObject completedTier = null!;

    [NotAuthored] public int tierId;

    public void SetUp(string iconKey, string text, int tierIndex)
    {
        ST.UIManager.SetSpriteAsync(icon, iconKey);
        nameText.Text = text;
        tierId = tierIndex;
    }

    public void ArrowVisible(bool isVisible) => arrowDown.Active = isVisible;

    public void SetCompleted(bool isCompleted) => completedTier.Active = isCompleted;

    public void SetCurrentTier(bool isCurrent) => currentTier.Active = isCurrent;

    public int GetTierId() => tierId;

    public Button GetButton() => button;
}
