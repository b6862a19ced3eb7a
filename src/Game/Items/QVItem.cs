namespace Game;

/// <summary>Base class for components of equipped items. As long as it exists, it grants the item's stats and talent modifiers to the owner.</summary>
public abstract partial class QVItem : Component
{
    [NotAuthored] public QVActor owner = null!;

    /// <summary>Whether this is only a display copy, which has no effect on the owner.</summary>
    [NotAuthored] public bool dummyItem;

    [NotAuthored] public QVInventory.QVItemData itemData = null!;

    /// <summary>Stat bonuses that the item currently grants to the owner, or null while they aren't applied.</summary>
    [NotAuthored] public Dictionary<Stat, float>? appliedBonuses;

    private ItemGreaterType? _greaterType;

    /// <summary>Whether <see cref="Equipped"/> has been called, and <see cref="Unequipped"/> not yet.</summary>
    private bool isInUse;

    /// <summary>Not used by the game.</summary>
    public QVInventory.QVItemData ItemData => itemData;
    public int itemId => itemData?.itemId ?? 0;
    public ItemRank itemRank => itemData?.itemGrade ?? default(ItemRank);
    public ItemRefinementQuality refinementRank => itemData?.itemRefinementQuality ?? default(ItemRefinementQuality);
    public int upgradeLevel => itemData?.upgradeLevel ?? 0;

    public QVHumanoidActor? ownerHumanoid => owner as QVHumanoidActor;

    public ItemGreaterType greaterType => GetGreaterType();

    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonuses => GetItemRankBonuses();

    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> RelicBonuses => GetRelicBonuses();

    /// <summary>The data shared by all items of this kind.</summary>
    protected abstract ItemDefinition? Definition { get; }

    protected override void FirstFrame()
    {
        if (!IsEquipped)
            return;
        AddBonuses();
        isInUse = true;
        Equipped();
        ItemChanged();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        OnUnEquip();
        if (!isInUse)
            return;
        isInUse = false;
        Unequipped();
        owner.stats.RemoveBonuses(perkBonuses);
    }

    /// <summary>Called when the item has been equipped. Not called for display copies.</summary>
    protected virtual void Equipped()
    {
    }

    /// <summary>Called after <see cref="Equipped"/>, and whenever the equipped item has been changed, for example upgraded.</summary>
    protected virtual void ItemChanged()
    {
    }

    /// <summary>
    /// Called when the item has been unequipped, or destroyed together with its owner. Not called when the game ends. Undo everything here that
    /// <see cref="Equipped"/> and <see cref="ItemChanged"/> have done, except <see cref="SetBonus"/>.
    /// </summary>
    protected virtual void Unequipped()
    {
    }

    /// <summary>Not used by the game.</summary>
    public QVHumanoidActor? GetOwnerHumanoid() => ownerHumanoid;

    public ItemGreaterType GetGreaterType() => _greaterType ??= this switch
    {
        QVWeapon => ItemGreaterType.Weapon,
        QVTrinket => ItemGreaterType.Trinket,
        QVJewelry => ItemGreaterType.Jewelry,
        QVRelic => ItemGreaterType.Relic,
        QVArmor => ItemGreaterType.Armor,
        QVPet => ItemGreaterType.Follower,
        _ => Unknown(),
    };

    /// <summary>Sets the item and the owner that the component belongs to.</summary>
    public void BindItemData(QVInventory.QVItemData record, QVActor owner)
    {
        itemData = record;
        this.owner = owner;
        sourceTag = null;
        if (dummyItem)
            return;
        if (record.isEquipped && this is QVWeapon { isDualPart: true })
            return;
        if (record.isEquipped)
            record.OnUpdate += OnItemDataUpdate;
    }

    /// <summary>Returns the stats that an item of this kind grants at the given rank, refinement and upgrade level.</summary>
    public ContentDatabase.BonusStat[] GetBonusStats(ItemRank forRank, ItemRefinementQuality forRefinementRank, int forUpgradeLevel)
    {
        if (Definition is not { } definition)
            return [];
        var grown = definition.bonusStats.ToArray();
        foreach (ref var bonus in grown.AsSpan())
            // Drawbacks don't grow with the item.
            if (bonus.amount >= 0)
                bonus.amount = GameProgressConfig.CalculateUpgradeFactors(
                    bonus.amount, (int)forRank, (int)forRefinementRank, forUpgradeLevel, greaterType, bonus.stat);
        return grown;
    }

    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> GetItemRankBonuses() => Definition?.ItemRankBonus ?? [];

    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> GetRelicBonuses() =>
        Definition is RelicData relic ? relic.RelicLevelBonus : throw new InvalidOperationException($"{Name} isn't a relic.");

    public void AddBonuses()
    {
        // Items without data are only displayed.
        if (dummyItem || appliedBonuses is not null || itemData is null)
            return;
        appliedBonuses = [];
        foreach (var bonus in GetBonusStats(itemRank, refinementRank, upgradeLevel))
            Add(bonus.stat, bonus.amount);
        foreach (var (rank, bonus) in ItemRankBonuses)
        {
            if (rank > itemRank)
                continue;
            if (bonus.isTalentModifier)
                owner.talentAbilities.AddTalentModifier(bonus.TalentModifierKey, bonus.TalentModifierValue);
            else if (bonus.isStatBonus)
            {
                float amount = bonus.bonus * itemData.rankRoll;
                Add(bonus.stat, bonus.stat is Stat.ExtraAttackTargets or Stat.RangedAttackRicochet ? MathF.Floor(amount + 0.5f) : amount);
            }
        }

        void Add(Stat stat, float amount)
        {
            owner.stats.AddBonus(stat, amount, appliedBonuses);
            WarnNearCap(stat);
        }
    }

    public void RemoveBonuses()
    {
        if (dummyItem || appliedBonuses is null)
            return;
        foreach (var stat in appliedBonuses.Keys)
            WarnNearCap(stat);
        owner.stats.RemoveBonuses(appliedBonuses);
        foreach (var bonus in ItemRankBonuses.Values)
            if (bonus.isTalentModifier)
                owner.talentAbilities.RemoveTalentModifier(bonus.TalentModifierKey);
        appliedBonuses = null;
    }

    /// <summary>Applies the bonuses again after the item has been changed, for example upgraded or refined.</summary>
    public void OnItemDataUpdate()
    {
        RemoveBonuses();
        AddBonuses();
        // A new rank can increase the owner's number of targets and range.
        ownerHumanoid?.UpdateTargeterSpecs();
        if (isInUse)
            ItemChanged();
    }

    /// <summary>Not used by the game.</summary>
    public void OnEquip()
    {
        if (!dummyItem)
            AddBonuses();
    }

    public void OnUnEquip()
    {
        if (dummyItem)
            return;
        RemoveBonuses();
        itemData?.OnUpdate -= OnItemDataUpdate;
    }

    /// <summary>Warns the player if the stat is near its cap, but only while the hero tab is open.</summary>
    private void WarnNearCap(Stat stat)
    {
        if (HeroTab.IsOpen)
            owner.stats.NotifyStatChange(stat);
    }

    private ItemGreaterType Unknown()
    {
        Log.Error("Unknown greater type for item: " + Name);
        return ItemGreaterType.Weapon;
    }
}
