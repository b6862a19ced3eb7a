namespace Game;

/// <summary>What a worn item does for its owner.</summary>
[NotBuilt]
public abstract partial class QVItem : Component
{
    [NotAuthored] public QVActor owner = null!;

    /// <summary>A display copy: it never touches its owner.</summary>
    [NotAuthored] public bool dummyItem;

    [NotAuthored] public QVInventory.QVItemData itemData = null!;

    /// <summary>What the owner's stats have got from this item; none while nothing is applied.</summary>
    [NotAuthored] public Dictionary<Stat, float>? appliedBonuses;

    public QVInventory.QVItemData ItemData => itemData;
    public int itemId => itemData?.itemId ?? 0;
    public ItemRank itemRank => itemData?.itemGrade ?? default(ItemRank);
    public ItemRefinementQuality refinementRank => itemData?.itemRefinementQuality ?? default(ItemRefinementQuality);
    public int upgradeLevel => itemData?.upgradeLevel ?? 0;

    /// <summary>By which the damage read-outs name the item.</summary>
    public string damageSourceTag => $"Item_{itemId}";

    public QVHumanoidActor? ownerHumanoid => owner as QVHumanoidActor;

    public ItemGreaterType greaterType => GetGreaterType();

    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonuses => GetItemRankBonuses();

    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> RelicBonuses => GetRelicBonuses();

    public QVHumanoidActor? GetOwnerHumanoid() => ownerHumanoid;

    [NotBuilt]
    public ItemGreaterType GetGreaterType()
    {
        NotBuilt.Report();
        return ItemGreaterType.Weapon;
    }

    [NotBuilt]
    public void BindItemData(QVInventory.QVItemData record, QVActor owner) => NotBuilt.Report();

    [NotBuilt]
    public ContentDatabase.BonusStat[] GetBonusStats(ItemRank forRank, ItemRefinementQuality forRefinementRank, int forUpgradeLevel)
    {
        NotBuilt.Report();
        return [];
    }

    [NotBuilt]
    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> GetItemRankBonuses()
    {
        NotBuilt.Report();
        return [];
    }

    [NotBuilt]
    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> GetRelicBonuses()
    {
        NotBuilt.Report();
        return [];
    }

    [NotBuilt]
    public void AddBonuses() => NotBuilt.Report();

    [NotBuilt]
    public void RemoveBonuses() => NotBuilt.Report();

    [NotBuilt]
    public void OnItemDataUpdate() => NotBuilt.Report();

    [NotBuilt]
    public void OnEquip() => NotBuilt.Report();

    [NotBuilt]
    public void OnUnEquip() => NotBuilt.Report();

    /// <summary>Fills the {{values}} of a description with those of this behaviour.</summary>
    [NotBuilt]
    public string GetFormattedDescriptionSpecific(string? description, bool includeGreenColor)
    {
        NotBuilt.Report();
        return description ?? "";
    }

    [NotBuilt]
    public string GetFormattedDescription()
    {
        NotBuilt.Report();
        return "";
    }
}
