namespace Game;

/// <summary>A piece of armour.</summary>
public partial class QVArmor : QVItem
{
    public ArmorData data = null!;

    protected override ItemDefinition? Definition => data;

    public QVHumanoidActor? HumanoidOwner => owner as QVHumanoidActor;
}

/// <summary>A ring or necklace.</summary>
public partial class QVJewelry : QVItem
{
    public JewelryData data = null!;

    protected override ItemDefinition? Definition => data;
}

/// <summary>A trinket. Those that only add stats need no class of their own.</summary>
public partial class QVTrinket : QVItem
{
    public TrinketData data = null!;

    protected override ItemDefinition? Definition => data;

    /// <summary>How strong the trinket's own attacks are, in percent of the owner's damage, grown from a base value.</summary>
    protected float PowerPercent(float basePercent) =>
        GameProgressConfig.CalculateUpgradeFactors(basePercent, (int)itemRank, (int)refinementRank, upgradeLevel, ItemGreaterType.Trinket);
}
