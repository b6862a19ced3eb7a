namespace Game;

/// <summary>A row in the list of carving chances, for one tier of jewels.</summary>
public class JewelDropChanceContainer : Component
{
    public Label tierText = null!;
    public Label chanceText = null!;
    public ItemContainer jewelContainer = null!;
    public ItemContainer jewelFragmentContainer = null!;

    public void SetUp(ItemRank rank, float chance)
    {
        chanceText.Text = $"{chance:P2}";
        tierText.Text = JewelFeatureSettings.GetShortTierName(rank);
        tierText.Color = chanceText.Color = JewelFeatureSettings.GetJewelTierColor(rank);
        jewelContainer.SetData(rank, JewelFamily.Ruby);
        jewelContainer.HideNewTag();
        jewelFragmentContainer.SetData(JewelFeatureSettings.GetRewardTypeForJewelRank(rank), 1);
    }
}
