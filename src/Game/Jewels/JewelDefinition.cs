namespace Game;

/// <summary>A kind of jewel: a file for each tier and family.</summary>
[DataFolder("jewels")]
public sealed class JewelDefinition : DataAsset
{
    public JewelFamily family;
    public ItemRank rarity;

    /// <summary>The picture of its family unless another one is named.</summary>
    public Sprite? icon;

    /// <summary>What everybody gets who owns it.</summary>
    public Stat globalStatBonus = Stat.AllDamage;
    public float globalStatStatAmountAtMaxLevel = 1;

    /// <summary>By star, 0 to 5: what it gives in a worn item from that star on.</summary>
    public OrderedDictionary<int, StarBenefit> starBenefits = [];

    public string effectTypeName => $"Jewel{rarity}{family}";

    /// <summary>The component behind its special effects.</summary>
    public Type? SpecialEffectType => Authoring.Components.GetValueOrDefault(effectTypeName);

    /// <summary>The best tier comes first.</summary>
    protected override int Rank => -100 * (int)rarity + (int)family;

    protected override void Loaded() => icon ??= Sprite.Parse($"model:{family}");
}

public sealed class StarBenefit
{
    public StarBenefitType benefitType;
    public Stat statType = Stat.AllDamage;
    public float statAmountAtMaxLevel = 1;
    public bool ignoreLevelScale;

    /// <summary>A note for authors: players read the text tables.</summary>
    public string specialEffectDescription = "";

    /// <summary>What the special effect reads.</summary>
    public OrderedDictionary<string, StarBenefitSpecialEffect> parameters = [];

    public float StatAmount(int level) => ignoreLevelScale ? statAmountAtMaxLevel : JewelFeatureSettings.AtLevel(statAmountAtMaxLevel, level);
}

public sealed class StarBenefitSpecialEffect
{
    public float valueAtMaxLevel;
    public bool affectedByJewelLevel = true;

    /// <summary>0 and more: the description tells the value.</summary>
    public int localizationParameterId = -1;

    public float ValueAt(int level) => affectedByJewelLevel ? JewelFeatureSettings.AtLevel(valueAtMaxLevel, level) : valueAtMaxLevel;
}

/// <summary>Which families each tier has, in the order of the collection.</summary>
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
