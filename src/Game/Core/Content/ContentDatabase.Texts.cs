namespace Game;

public partial class ContentDatabase
{
    private static readonly string[] refinementRomanNumerals = ["I", "II", "III", "IV", "V"];

    // The keys of names and descriptions are built from the ID or the enum member.

    public static string GetItemName(int itemId) => ST.GetLocalizedString(LocalizationTable.Item, $"Item_{itemId}_Name");

    public static string GetItemDesc(int itemId) =>
        ST.ContentManager.GetItemPresentation(itemId) is { description.Length: > 0 }
            ? ST.GetLocalizedString(LocalizationTable.Item, $"Item_{itemId}_Desc")
            : "";

    public string GetItemRankName(ItemRank rank) => ST.Text($"ItemRank_{rank}");

    public string GetRefinementName(ItemRefinementQuality quality, bool includeRomanNumeral = true)
    {
        string name = ST.Text($"ItemRefinement_{quality}");
        return includeRomanNumeral ? $"{name} ({GetRefinementRomanNumeral(quality)})" : name;
    }

    public static string GetRefinementRomanNumeral(ItemRefinementQuality quality) => refinementRomanNumerals[(int)quality];

    public string GetStatName(Stat stat) => ST.Text($"Stat_{stat}");

    public string GetStatDesc(Stat stat) => ST.Text($"Stat_{stat}_desc");

    public string GetSlotName(EquipmentSlot slot) => ST.Text($"EquipmentSlot_{slot}");

    public static string GetItemTypeName(ItemGreaterType type) => ST.Text(type switch
    {
        ItemGreaterType.Weapon => "item_type_weapon",
        ItemGreaterType.Armor => "item_type_armor",
        ItemGreaterType.Jewelry => "item_type_jewelry",
        ItemGreaterType.Trinket => "item_type_trinket",
        ItemGreaterType.Follower => "item_type_pet",
        ItemGreaterType.Resource => "item_type_resource",
        ItemGreaterType.Relic => "item_type_relic",
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    });

    public static string GetCurrencyTypeName(CurrencyType type, int amount) =>
        type == CurrencyType.None ? "" : ST.GetLocalizedString(LocalizationTable.Currency, type.ToString(), amount);

    public static string GetMountName(MountType mount) => ST.GetLocalizedString(LocalizationTable.Item, $"Mount_{mount}_Name");

    public static string GetMountDesc(MountType mount) => ST.GetLocalizedString(LocalizationTable.Item, $"Mount_{mount}_Desc");

    public string GetAffixName(AffixController.AffixType affix) => ST.GetLocalizedString(LocalizationTable.Affixes, $"affix_{affix}_name");

    public string GetAffixDescription(AffixController.AffixType affix)
    {
        string key = $"affix_{affix}_desc";
        return affix switch
        {
            AffixController.AffixType.Fortified => ST.GetLocalizedString(LocalizationTable.Affixes, key, AffixController.FortifiedArmor),
            AffixController.AffixType.ChallengersBurden => ST.GetLocalizedString(LocalizationTable.Affixes, key, AffixController.BurdenDamage),
            _ => ST.GetLocalizedString(LocalizationTable.Affixes, key),
        };
    }

    public string GetAnomalyName(BossTowerController.AnomalyType anomaly) => ST.GetLocalizedString(LocalizationTable.Affixes, $"anomaly_{anomaly}_name");

    public string GetAnomalyDescription(BossTowerController.AnomalyType anomaly) => ST.GetLocalizedString(LocalizationTable.Affixes, $"anomaly_{anomaly}_desc");

    /// <summary>Not used by the game.</summary>
    public static string GetEventKey(AnalyticsEventKeys key) => key.ToString();

    public string GetLabyrinthMapName(LabyrinthEnvironment environment) => ST.Text($"labyrinth_map_{environment}_name");

    public string GetNpcName(WorldNpcType npc) => ST.Text($"npc_{npc}_name");

    public string GetNpcTitle(WorldNpcType npc) => ST.Text($"npc_{npc}_title");

    public string GetBuildingName(WorldBuildingType building) => ST.GetLocalizedString(LocalizationTable.Buildings, $"building_{building}_name");

    public string GetBuildingDesc(WorldBuildingType building) => ST.GetLocalizedString(LocalizationTable.Buildings, $"building_{building}_desc");

    /// <summary>Converts the quality of an item within its rank (0.5 to 2) to a value from 0 to 1.</summary>
    public static float GetRankRollNormalized(float roll) => (roll - 0.5f) / 1.5f;

    /// <summary>Returns a color for the quality of an item within its rank: from light red through orange and light green to dark green.</summary>
    public static Color GetRankRollColor(float roll)
    {
        float share = GetRankRollNormalized(roll);
        return share switch
        {
            <= 0.4f => Color.Lerp(new(1, 0.6f, 0.6f), new(1, 0.5f, 0), Math.Clamp(share / 0.4f, 0, 1)),
            <= 0.8f => Color.Lerp(new(1, 0.5f, 0), new(0.6f, 1, 0.6f), Math.Clamp((share - 0.4f) / 0.4f, 0, 1)),
            _ => Color.Lerp(new(0.6f, 1, 0.6f), new(0.2f, 0.8f, 0.2f), Math.Clamp((share - 0.8f) / 0.2f, 0, 1)),
        };
    }

    public static string GetRankRollText(float roll) =>
        $"<color={ST.ColorToHex(GetRankRollColor(roll))}>{ST.FormatNumber(GetRankRollNormalized(roll) * 100, ignoreDecimalsBelow1k: false)}%</color>";

    /// <summary>Returns the percentage by which a refinement changes an item's stats, as rich text. Empty if it changes nothing.</summary>
    public static string GetRefinementBuff(ItemRefinementQuality quality)
    {
        float value = GetRefinementBuffValue(quality) * 100;
        return value == 0
            ? ""
            : $"<color={(value > 0 ? "green" : "red")}>{(value > 0 ? "+" : "")}{ST.FormatNumber(value, ignoreDecimalsBelow1k: false)}%</color>";
    }

    /// <summary>Returns an amount of a stat as rich text, for example "[icon] Health +150".</summary>
    /// <param name="justValue">Whether to return only the number, without icon, name, sign and color.</param>
    public static string GetFormattedStatBonusText(Stat stat, float amount, bool includeIcon = true, bool justValue = false)
    {
        var (isPercent, dropsDecimals) = stat switch
        {
            Stat.CurrentHp or Stat.MaxHp or Stat.LifeSteal or Stat.Armor or Stat.HpRegen or Stat.ArmorPenetration => (false, false),
            Stat.AllDamage or Stat.AttackSpeed or Stat.CriticalChance or Stat.CriticalDamage or Stat.MovementSpeed or Stat.MeleeDamage
                or Stat.RangedDamage or Stat.Dodge or Stat.Luck or Stat.XPBuff or Stat.PickUpRange or Stat.TalentBenefitBoost or Stat.Execute
                or Stat.GoldDropBoost or Stat.Overkill or Stat.Slayer or Stat.Resilience or Stat.FireDotDamage or Stat.BleedDamage
                or Stat.PoisonDamage or Stat.AllyDamage or Stat.IncreasedDamageTaken => (true, false),
            _ => (false, true),
        };
        string value = ST.FormatNumber(amount, dropsDecimals) + (isPercent ? "%" : "");
        if (justValue)
            return value;
        var (sign, color) = stat == Stat.IncreasedDamageTaken ? ("+", "red") : amount switch
        {
            > 0 => ("+", "green"),
            < 0 => ("", "red"),
            _ => ("", "white"),
        };
        return $"{(includeIcon ? "<sprite name=statIcon> " : "")}{ST.ContentManager.GetStatName(stat)} <color={color}>{sign}{value}</color>";
    }
}
