namespace Game;

/// <summary>A slot of the weekly vault.</summary>
public class WeeklyVaultRewardGroup : Component
{
    public SceneObject glow = null!;
    public SceneObject redDot = null!;
    public SceneObject completed = null!;

    /// <summary>Shown while the item hasn't been earned yet.</summary>
    public SceneObject toCome = null!;
    public Image fillBorder = null!;
    public Image bgBorder = null!;
    public Label requiredAmountText = null!;
    public ItemContainer itemContainer = null!;

    public void Fill(Color color, float share)
    {
        fillBorder.Color = color;
        fillBorder.FillAmount = share;
    }

    public void SetClickAction(Action action)
    {
        itemContainer.RemoveOnClick();
        itemContainer.GetButton().Click.Add(action);
    }
}
