namespace Game;

/// <summary>Base class for the data of equippable items: the stats and bonuses that they grant.</summary>
public abstract class ItemDefinition : DataAsset
{
    public List<ContentDatabase.BonusStat> bonusStats = [];

    /// <summary>Additional bonuses, by the rank that unlocks them.</summary>
    public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonus = [];
}

[DataFolder("armors")]
public sealed class ArmorData : ItemDefinition
{
    /// <summary>Not used by the game.</summary>
    public EquipmentSlot slot;

    /// <summary>The armor set whose model the hero wears.</summary>
    public SetType setType;
}

[DataFolder("jewelry")]
public sealed class JewelryData : ItemDefinition;

[DataFolder("trinkets")]
public sealed class TrinketData : ItemDefinition;

[DataFolder("relics")]
public sealed class RelicData : ItemDefinition
{
    /// <summary>Additional bonuses, by the relic level that unlocks them.</summary>
    public OrderedDictionary<int, ContentDatabase.ItemRankBonus> RelicLevelBonus = [];
}

[DataFolder("pets")]
public sealed class PetItemData : ItemDefinition
{
    /// <summary>Template of the follower that represents the pet in the world.</summary>
    [Newtonsoft.Json.JsonProperty("petPrefab")] public TemplateReference petPrefabReference;

    /// <summary>Whether the pet flies next to its owner.</summary>
    public bool isFlying;

    /// <summary>Whether the pet collects loot.</summary>
    public bool isLooting;

    // Height offset and size of the pet's model in windows.
    public float yAdditionOnUiDisplay;
    public System.Numerics.Vector3 scaleOnUiDisplay = new(90);

    /// <summary>Seconds between attacks.</summary>
    public float attackCooldown;

    /// <summary>Distance from which the pet can attack. Not squared, unlike the range of weapons.</summary>
    public float attackRange;

    /// <summary>Speed at which the pet moves toward its target, in units per second.</summary>
    public float moveToJobSpeed;

    /// <summary>The pet's damage as a percentage of the hero's, before rank, refinement and upgrade level are taken into account.</summary>
    public float baseDamagePercent;

    [Newtonsoft.Json.JsonIgnore]
    public SceneObject? petPrefab => petPrefabReference.IsValid ? Templates.Get(petPrefabReference.Key) : null;
}
