namespace Game;

public partial class ContentDatabase
{
    /// <summary>How a consumable is shown.</summary>
    public struct ConsumableItemPresentation
    {
        public ItemRank itemRank;

        /// <summary>From content; without it <see cref="iconKey"/> counts.</summary>
        public Sprite? iconSprite;

        public string? iconKey;
        public string name;
        public string description;
    }

    /// <summary>What stands behind the key of an aura or of some damage.</summary>
    /// <param name="fallback">The key of an icon, when there is no other.</param>
    public readonly record struct IconNameResult(Sprite? icon, string name, string? fallback = null);

    /// <summary>What most of a cache's items are.</summary>
    [NotBuilt]
    public static ItemGreaterType GetCacheContentType(ItemCacheContent cache)
    {
        NotBuilt.Report();
        return ItemGreaterType.Weapon;
    }

    [NotBuilt]
    public ConsumableItemPresentation GetConsumableItemPresentation(QVInventory.QVConsumableItemData consumable)
    {
        NotBuilt.Report();
        return new() { name = "", description = "" };
    }

    [NotBuilt]
    public static IconNameResult GetDataFromKey(string key)
    {
        NotBuilt.Report();
        return new(null, key, "Damage");
    }
}
