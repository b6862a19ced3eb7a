namespace Game;

/// <summary>What every kind of worn item gives its owner.</summary>
public abstract class ItemDefinition : DataAsset
{
    public List<ContentDatabase.BonusStat> bonusStats = [];

    /// <summary>What is added from each rank on.</summary>
    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonus = [];
}

[DataFolder("armors")]
public sealed class ArmorData : ItemDefinition
{
    public EquipmentSlot slot;

    /// <summary>The set whose model the hero wears.</summary>
    public SetType setType;
}

[DataFolder("jewelry")]
public sealed class JewelryData : ItemDefinition;

[DataFolder("trinkets")]
public sealed class TrinketData : ItemDefinition;

[DataFolder("relics")]
public sealed class RelicData : ItemDefinition
{
    /// <summary>What each relic level adds.</summary>
    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> RelicLevelBonus = [];
}

[DataFolder("pets")]
public sealed class PetItemData : ItemDefinition
{
    /// <summary>The pet's body.</summary>
    [Newtonsoft.Json.JsonProperty("petPrefab")] public TemplateReference petPrefabReference;

    /// <summary>Hovers higher beside its owner.</summary>
    public bool isFlying;

    /// <summary>Fetches loot.</summary>
    public bool isLooting;

    // In item screens.
    public float yAdditionOnUiDisplay;
    public System.Numerics.Vector3 scaleOnUiDisplay = new(90);

    /// <summary>Seconds from one attack to the next.</summary>
    public float attackCooldown;

    /// <summary>In units.</summary>
    public float attackRange;

    public float moveToJobSpeed;

    /// <summary>Share of the hero's damage in percent, before rank and level.</summary>
    public float baseDamagePercent;

    [Newtonsoft.Json.JsonIgnore]
    public SceneObject? petPrefab => petPrefabReference.IsValid ? Templates.Get(petPrefabReference.Key) : null;
}
