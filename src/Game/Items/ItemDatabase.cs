using Newtonsoft.Json;

namespace Game;

/// <summary>All items of the game, ordered by id.</summary>
public sealed class ItemDatabase
{
    public List<ItemDatabaseEntry> items = [.. Data.All<ItemDatabaseEntry>()];

    [DataFolder("items")]
    public sealed class ItemDatabaseEntry : DataAsset
    {
        /// <summary>Identifies the item in saves, packets and texts.</summary>
        public int id;

        /// <summary>Template with the item's component and model.</summary>
        [JsonProperty("prefab")] public TemplateReference prefabReference;

        public ItemPresentationDataEntry presentationData = new();
        public ItemGreaterType itemType;
        public EquipmentSlot itemSlot;

        // How the item can be obtained.
        public bool canDropFromRewardContent = true;
        public bool canDropFromShopTreasureChest = true;
        public int requiredLevelForDrop;
        public int requiredWorldLevelForDrop;
        public bool isSpecificEnemyDrop;
        public float baseDropChance = 0.01f;
        public EnemyType sourceEnemyType;
        public bool isSpecificGameModeDrop;
        public GameMode specificGameMode;

        /// <summary>Whether new items of this kind are locked, which protects them from being salvaged.</summary>
        public bool isSecuredOnDrop;

        [JsonIgnore]
        public SceneObject? prefab => prefabReference.IsValid ? Templates.Get(prefabReference.Key) : null;

        protected override int Rank => id;

        /// <summary>Uses an image of the item's model if it has no icon.</summary>
        protected override void Loaded() => presentationData.icon ??= Sprite.OfModel(Key);
    }

    public sealed class ItemPresentationDataEntry
    {
        public Sprite? icon;

        /// <summary>Empty if the item has no description. The text itself isn't shown, because players see a localized one.</summary>
        public string description = "";
    }
}
