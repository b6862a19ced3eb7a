namespace Game;

// Names and icons of consumables, auras and sources of damage.
public partial class ContentDatabase
{
    private const string DotMark = "//DOT#";

    public static SkillTreeNodePresets SkillTreeImmutableData => Data.Single<SkillTreeNodePresets>();

    public CostumesData costumesDatabase => Data.Single<CostumesData>();

    /// <summary>Returns the clothes for a body type. Unknown body types get those of <see cref="BodyType.Male"/>.</summary>
    public static CharDresserDatabase GetDresserDatabase(BodyType bodyType) =>
        Data.Get<CharDresserDatabase>((Enum.IsDefined(bodyType) ? bodyType : BodyType.Male).ToString())!;

    /// <summary>Rank, icon and texts of a consumable.</summary>
    public struct ConsumableItemPresentation
    {
        public ItemRank itemRank;

        /// <summary>If this is null, <see cref="iconKey"/> is used instead.</summary>
        public Sprite? iconSprite;

        public string? iconKey;
        public string name;
        public string description;
    }

    /// <summary>Icon and name of an aura or a source of damage.</summary>
    /// <param name="fallback">Key of the icon to use if <paramref name="icon"/> is null.</param>
    public readonly record struct IconNameResult(Sprite? icon, string name, string? fallback = null);

    /// <summary>Returns the type that most items in an item cache have. If several types are equally common, returns the first.</summary>
    public static ItemGreaterType GetCacheContentType(ItemCacheContent cache)
    {
        var counts = new OrderedDictionary<ItemGreaterType, int>();
        foreach (int id in cache.itemIds)
            if (ST.ContentManager.GetItemData(id) is { } entry)
                counts[entry.itemType] = counts.GetValueOrDefault(entry.itemType) + 1;
        return counts.MaxBy(static entry => entry.Value).Key;
    }

    public ConsumableItemPresentation GetConsumableItemPresentation(QVInventory.QVConsumableItemData consumable)
    {
        int id = consumable.itemId;
        switch (consumable.consumableType)
        {
            case ConsumableItemType.Customization:
                return Token(ItemRank.Rare, "name_customization", "desc_customization");
            case ConsumableItemType.HeroPass:
                return Token(ItemRank.Epic, "name_hero_pass_token", "desc_hero_pass_token");
            case ConsumableItemType.HeroPassPlus:
                return Token(ItemRank.Ascended, "name_hero_pass_plus_token", "desc_hero_pass_plus_token");
            case ConsumableItemType.NoAds:
                return Token(ItemRank.RadiantAscended, "name_no_ads_voucher", "desc_no_ads_voucher");
            case ConsumableItemType.TradeSkillPass:
                return Token(ItemRank.Ascended, "name_trade_skill_pass", "desc_trade_skill_pass");
            case ConsumableItemType.ProvingGroundsPass:
                return Token(ItemRank.Divine, "proving_grounds_pass", "proving_grounds_pass_info");
            case ConsumableItemType.ClanBoost:
                int days = id switch { 1 => 7, 2 => 30, _ => 1 };
                return Token(ItemRank.Ascended, "name_clan_boost_token", "desc_clan_boost_token", days);
            case ConsumableItemType.Mount:
                var mount = GetMountData((MountType)id);
                return new()
                {
                    itemRank = mount.rank,
                    iconSprite = mount.image,
                    name = GetMountName((MountType)id),
                    description = ST.Text("desc_mount_popup_info", GetMountDesc((MountType)id)),
                };
            case ConsumableItemType.Costume:
                var costume = costumesDatabase.GetCostumeData((Costumes)id);
                return new()
                {
                    itemRank = costume.rank,
                    iconSprite = costume.icon,
                    name = ST.Text(costume.nameKey),
                    description = ST.Text("desc_costume_unlock"),
                };
            case ConsumableItemType.ItemCache:
                return consumable.itemCacheContent is { } cache ? Cache(cache) : default;
            default:
                throw new ArgumentOutOfRangeException(nameof(consumable), consumable.consumableType, null);
        }

        ConsumableItemPresentation Token(ItemRank rank, string name, string description, params ReadOnlySpan<object?> arguments) => new()
        {
            itemRank = rank,
            iconKey = consumable.consumableType.ToString(),
            name = ST.Text(name, arguments),
            description = ST.Text(description, arguments),
        };
    }

    /// <summary>
    /// Returns the icon and name for the key of an aura or a source of damage, such as "Talent_192", "Unworthy Bonus$$IconFrom++Item_86" or
    /// "Fire//DOT#Talent_12".
    /// </summary>
    public static IconNameResult GetDataFromKey(string key)
    {
        string? dot = null;
        if (key.Contains("DOT#") && key.Split(DotMark) is [var type, var rest, ..])
        {
            dot = type;
            key = rest;
        }

        // "Name$$IconFrom++Key" uses the name before the marks and the icon of the key after them.
        string source = key;
        bool isNamed = false;
        if (key.Split("$$") is [var name, var icon, ..])
        {
            isNamed = icon.Length > 0;
            source = !isNamed ? name : icon.Split("++") is [_, var from, ..] ? from : "";
            key = name;
        }
        string[] parts = source.Split('_');
        var result = Find(parts[0], parts.Length > 1 ? parts[1] : "", key);
        if (isNamed)
            result = result with { name = key };
        return dot is null ? result : result with { name = $"{result.name} ({dot} DoT)" };
    }

    private static IconNameResult Find(string kind, string id, string key)
    {
        bool isNumber = int.TryParse(id, out int number);
        switch (kind)
        {
            case "Talent":
                return isNumber ? new(ST.MasteryManager.GetTalentIcon(number), MasteryManager.GetTalentName(number)) : new(icon: null, key);
            case "Item":
                return isNumber ? new(ST.ContentManager.GetItemPresentation(number)?.icon, GetItemName(number)) : new(icon: null, key);
            case "RiftAbility":
                var rift = ST.GameplayManager.eternalRiftController;
                return Enum.TryParse<EternalRiftTemporaryUpgrade>(id, out var upgrade) && Enum.IsDefined(upgrade)
                    ? new(rift.GetTemporaryUpgradeData(upgrade)?.icon, rift.temporaryAbilityController.OrNull()?.GetTemporaryUpgradeName(upgrade) ?? key)
                    : new(icon: null, key);
            case "Mount":
                return new(
                    Enum.TryParse<MountType>(id, out var mount) && Enum.IsDefined(mount) ? ST.ContentManager.GetMountData(mount).image : null, key);
            case "Jewel":
                return Enum.TryParse<JewelFamily>(id, out var family) && Enum.IsDefined(family)
                    ? new(ST.GameplayManager.jewelsController.GetJewelDefinition(ItemRank.Eternal, family)?.icon,
                        JewelFeatureSettings.GetJewelFullName(ItemRank.Eternal, family))
                    : new(icon: null, key);
            default:
                return new(icon: null, key, "Damage");
        }
    }

    private ConsumableItemPresentation Cache(ItemCacheContent cache)
    {
        string rank = GetItemRankName(cache.cacheRank), type = GetItemTypeName(GetCacheContentType(cache));
        return new()
        {
            itemRank = cache.cacheRank,
            iconKey = nameof(ConsumableItemType.ItemCache),
            name = $"{rank} {ST.Text("item_cache")} ({type})",
            description = ST.Text(
                "desc_grade_cache", rank, type, GetRefinementName(cache.cacheQuality), ST.ColorToHex(GetRankRollColor(cache.cacheRankPower)),
                ST.FormatNumber(GetRankRollNormalized(cache.cacheRankPower) * 100, ignoreDecimalsBelow1k: false)),
        };
    }
}
