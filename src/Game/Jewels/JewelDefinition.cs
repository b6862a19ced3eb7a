namespace Game;

/// <summary>Data for one kind of jewel. There is a file for each combination of tier and family.</summary>
[DataFolder("jewels")]
public sealed class JewelDefinition : DataAsset
{
    public JewelFamily family;
    public ItemRank rarity;

    /// <summary>Defaults to the icon of the jewel's family.</summary>
    public Sprite? icon;

    /// <summary>Stat that increases as soon as the player owns the jewel, even if it isn't in an item.</summary>
    public Stat globalStatBonus = Stat.AllDamage;
    public float globalStatStatAmountAtMaxLevel = 1;

    /// <summary>Benefits by number of stars, from 0 to 5. Each applies while the jewel has at least that many stars and is in an equipped item.</summary>
    public OrderedDictionary<int, StarBenefit> starBenefits = [];

    public string effectTypeName => $"Jewel{rarity}{family}";

    /// <summary>Type of the component that implements the special effects, or null if the jewel has none.</summary>
    public Type? SpecialEffectType => Authoring.Components.GetValueOrDefault(effectTypeName);

    /// <summary>Sorts jewels by tier, highest first, then by family.</summary>
    protected override int Rank => -100 * (int)rarity + (int)family;

    protected override void Loaded() => icon ??= Sprite.Parse($"model:{family}");
}

public sealed class StarBenefit
{
    public StarBenefitType benefitType;
    public Stat statType = Stat.AllDamage;
    public float statAmountAtMaxLevel = 1;
    public bool ignoreLevelScale;

    /// <summary>Only for content authors. Players see the text from the localization tables.</summary>
    public string specialEffectDescription = "";

    /// <summary>Values for the special effect. The key is the name of the property that reads the value.</summary>
    public OrderedDictionary<string, StarBenefitSpecialEffect> parameters = [];

    public float StatAmount(int level) => ignoreLevelScale ? statAmountAtMaxLevel : JewelFeatureSettings.AtLevel(statAmountAtMaxLevel, level);
}

public sealed class StarBenefitSpecialEffect
{
    public float valueAtMaxLevel;
    public bool affectedByJewelLevel = true;

    /// <summary>
    /// Negative if the description doesn't contain this value. The other values fill the placeholders of the description in file order. If several have the
    /// same id, only the first is used.
    /// </summary>
    public int localizationParameterId = -1;

    public float ValueAt(int level) => affectedByJewelLevel ? JewelFeatureSettings.AtLevel(valueAtMaxLevel, level) : valueAtMaxLevel;
}

/// <summary>All jewels by tier and family, in the collection's display order.</summary>
public sealed class JewelsConfig
{
    public readonly OrderedDictionary<ItemRank, OrderedDictionary<JewelFamily, JewelDefinition>> jewelDefinitions = [];

    public JewelsConfig()
    {
        foreach (var definition in Data.All<JewelDefinition>())
        {
            if (!jewelDefinitions.TryGetValue(definition.rarity, out var families))
                jewelDefinitions.Add(definition.rarity, families = []);
            families.Add(definition.family, definition);
        }
    }
}
