namespace Game;

/// <summary>A new jewel, or one with a further star.</summary>
[NotBuilt]
public partial class JewelPromotion : Component
{
    public enum JewelPromotionType
    {
        NewJewel = 0,
        JewelStarUpgrade = 1,
    }

    [NotBuilt]
    public void Open(ItemRank rank, JewelFamily family, int stars, JewelPromotionType type, Action? setCallOnEnd) => NotBuilt.Report();
}
