namespace Game;

/// <summary>A piece of armor.</summary>
public class QVArmor : QVItem
{
    public ArmorData data = null!;

    protected override ItemDefinition? Definition => data;

    /// <summary>Not used by the game.</summary>
    public QVHumanoidActor? HumanoidOwner => owner as QVHumanoidActor;
}

/// <summary>A ring or necklace.</summary>
public class QVJewelry : QVItem
{
    public JewelryData data = null!;

    protected override ItemDefinition? Definition => data;
}

/// <summary>A trinket. Trinkets that only add stats use this class directly.</summary>
public class QVTrinket : QVItem
{
    public TrinketData data = null!;

    protected override ItemDefinition? Definition => data;

    /// <summary>Returns the damage of the trinket's attacks, as a percentage of the owner's damage. Grows with rank, refinement and upgrade level.</summary>
    protected float PowerPercent(float basePercent) =>
        GameProgressConfig.CalculateUpgradeFactors(basePercent, (int)itemRank, (int)refinementRank, upgradeLevel, ItemGreaterType.Trinket);
}
