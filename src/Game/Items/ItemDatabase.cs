namespace Game;

/// <summary>Every item of the game.</summary>
[NotBuilt]
public partial class ItemDatabase : DataAsset
{
    public List<ItemDatabaseEntry> items = [];

    [NotBuilt]
    public partial class ItemDatabaseEntry
    {
        /// <summary>Saves and packets name the item by it.</summary>
        public int id;

        public ItemGreaterType itemType;
        public EquipmentSlot itemSlot;
    }
}
