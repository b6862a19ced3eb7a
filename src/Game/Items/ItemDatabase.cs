using Newtonsoft.Json;

namespace Game;

/// <summary>Every item of the game, by id.</summary>
public sealed class ItemDatabase
{
    public List<ItemDatabaseEntry> items = [.. Data.All<ItemDatabaseEntry>()];

    [DataFolder("items")]
    public sealed class ItemDatabaseEntry : DataAsset
    {
        /// <summary>Saves, packets and texts name the item by it.</summary>
        public int id;

        /// <summary>Behaviour and model.</summary>
        [JsonProperty("prefab")] public TemplateReference prefabReference;

        public ItemPresentationDataEntry presentationData = new();
        public ItemGreaterType itemType;
        public EquipmentSlot itemSlot;

        // Where it can come from.
        public bool canDropFromRewardContent = true;
        public bool canDropFromShopTreasureChest = true;
        public int requiredLevelForDrop;
        public int requiredWorldLevelForDrop;
        public bool isSpecificEnemyDrop;
        public float baseDropChance = 0.01f;
        public EnemyType sourceEnemyType;
        public bool isSpecificGameModeDrop;
        public GameMode specificGameMode;

        /// <summary>A new copy is locked against salvaging.</summary>
        public bool isSecuredOnDrop;

        [JsonIgnore]
        public SceneObject? prefab => prefabReference.IsValid ? Templates.Get(prefabReference.Key) : null;

        protected override int Rank => id;

        /// <summary>What has a model needs no picture of its own.</summary>
        protected override void Loaded() => presentationData.icon ??= Sprite.OfModel(Key);
    }

    public sealed class ItemPresentationDataEntry
    {
        public Sprite? icon;

        /// <summary>Empty: the item shows no description. The words themselves stand in the texts.</summary>
        public string description = "";
    }
}
