namespace Game;

/// <summary>An item that the vault holds at the end of the week.</summary>
public partial class WeeklyVaultRewardGroup : Component
{
    public SceneObject glow = null!;
    public SceneObject redDot = null!;
    public SceneObject completed = null!;

    /// <summary>Stands in the place of an item that is not earned yet.</summary>
    public SceneObject toCome = null!;
    public Image fillBorder = null!;
    public Image bgBorder = null!;
    public Label requiredAmountText = null!;
    public ItemContainer itemContainer = null!;

    public void Fill(Color color, float part) => (fillBorder.Color, fillBorder.FillAmount) = (color, part);

    public void OnTouch(Action action)
    {
        itemContainer.RemoveOnClick();
        itemContainer.GetButton().Click.Add(action);
    }
}
