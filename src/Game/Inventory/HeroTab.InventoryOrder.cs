namespace Game;

public partial class HeroTab
{
    /// <summary>How the bag is sorted.</summary>
    public enum InventoryOrder
    {
        OrderByRank = 0,
        OrderByType = 1,
        OrderByLevel = 2,
        OrderBySecure = 3,
        OrderByRankPower = 4,
        OrderBySetType = 5,
        OrderByRefine = 6,
    }
}
