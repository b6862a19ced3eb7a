namespace Game;

/// <summary>What a worn item does for its owner. The base gives him its stats and talent changes for as long as it exists.</summary>
public abstract partial class QVItem : Component
{
    [NotAuthored] public QVActor owner = null!;

    /// <summary>A display copy: it never touches its owner.</summary>
    [NotAuthored] public bool dummyItem;

    [NotAuthored] public QVInventory.QVItemData itemData = null!;

    /// <summary>What the owner's stats have got from this item; none while nothing is applied.</summary>
    [NotAuthored] public Dictionary<Stat, float>? appliedBonuses;

    private ItemGreaterType? _greaterType;

    public QVInventory.QVItemData ItemData => itemData;
    public int itemId => itemData?.itemId ?? 0;
    public ItemRank itemRank => itemData?.itemGrade ?? default(ItemRank);
    public ItemRefinementQuality refinementRank => itemData?.itemRefinementQuality ?? default(ItemRefinementQuality);
    public int upgradeLevel => itemData?.upgradeLevel ?? 0;

    public QVHumanoidActor? ownerHumanoid => owner as QVHumanoidActor;

    public ItemGreaterType greaterType => GetGreaterType();

    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonuses => GetItemRankBonuses();

    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> RelicBonuses => GetRelicBonuses();

    /// <summary>The authored record of this kind of item.</summary>
    protected abstract ItemDefinition? Definition { get; }

    protected override void Started()
    {
        if (!dummyItem)
            AddBonuses();
    }

    protected override void Destroyed()
    {
        if (!GameLoop.IsEnding)
            OnUnEquip();
    }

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

    /// <summary>Ties the behaviour to what is worn and to who wears it.</summary>
    public void BindItemData(QVInventory.QVItemData record, QVActor owner)
    {
        (itemData, this.owner, sourceTag) = (record, owner, null);
        if (dummyItem)
            return;
        if (record.isEquipped && this is QVWeapon { isDualPart: true })
            return;
        record.ClearOnUpdate();
        if (record.isEquipped)
            record.OnUpdate += OnItemDataUpdate;
    }

    /// <summary>The definition's stats as an item of this rank, quality and level gives them.</summary>
    public ContentDatabase.BonusStat[] GetBonusStats(ItemRank forRank, ItemRefinementQuality forRefinementRank, int forUpgradeLevel)
    {
        if (Definition is not { } definition)
            return [];
        var grown = definition.bonusStats.ToArray();
        foreach (ref var bonus in grown.AsSpan())
            // A drawback stays as it is.
            if (bonus.amount >= 0)
                bonus.amount = GameProgressConfig.CalculateUpgradeFactors(
                    bonus.amount, (int)forRank, (int)forRefinementRank, forUpgradeLevel, greaterType, bonus.stat);
        return grown;
    }

    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> GetItemRankBonuses() => Definition?.ItemRankBonus ?? [];

    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> GetRelicBonuses() =>
        Definition is RelicData relic ? relic.RelicLevelBonus : throw new InvalidOperationException($"{Name} is no relic");

    public void AddBonuses()
    {
        // Without a record it is only looked at.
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
            owner.stats.AddStat(stat, amount);
            appliedBonuses[stat] = appliedBonuses.GetValueOrDefault(stat) + amount;
            WarnNearCap(stat);
        }
    }

    public void RemoveBonuses()
    {
        if (dummyItem || appliedBonuses is null)
            return;
        // Not what the item would give now: it may have been upgraded since.
        foreach (var (stat, amount) in appliedBonuses)
        {
            owner.stats.RemoveStat(stat, amount);
            WarnNearCap(stat);
        }
        foreach (var bonus in ItemRankBonuses.Values)
            if (bonus.isTalentModifier)
                owner.talentAbilities.RemoveTalentModifier(bonus.TalentModifierKey);
        appliedBonuses = null;
    }

    /// <summary>The record was upgraded, refined, levelled.</summary>
    public void OnItemDataUpdate()
    {
        RemoveBonuses();
        AddBonuses();
        // With a new rank a weapon may strike one more enemy, or reach farther.
        ownerHumanoid?.UpdateTargeterSpecs();
    }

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

    /// <summary>Only while the player looks at the hero's tab, where he compares stats.</summary>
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
