namespace Game;

public partial class QVInventory
{
    /// <summary>One owned item, as the save keeps it.</summary>
    [NotBuilt]
    public partial class QVItemData
    {
        public SecureInt itemId { get; set; }
        public SecureEnum<ItemRank> itemGrade { get; set; }
        public SecureEnum<ItemRefinementQuality> itemRefinementQuality { get; set; }
        public SecureInt upgradeLevel { get; set; }
        public SecureEnum<ItemGreaterType> itemType { get; set; }
        public SecureFloat rankValueProc { get; set; }
        public List<JewelProgress>? jewels { get; set; }

        /// <summary>The item's power within its rank.</summary>
        public float rankRoll
        {
            get => rankValueProc;
            set => rankValueProc = value;
        }
    }
}
