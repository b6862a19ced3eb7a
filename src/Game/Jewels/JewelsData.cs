namespace Game;

/// <summary>The player's jewels, as the save keeps them.</summary>
public partial class JewelsData
{
    public OrderedDictionary<ItemRank, OrderedDictionary<JewelFamily, JewelProgress>> jewelProgress = [];

    /// <summary>What sits in each item, by the item's unique id.</summary>
    public OrderedDictionary<string, List<JewelIdentification>> equippedJewels = [];

    /// <summary>Carvings since the last eternal jewel.</summary>
    public int guaranteedCarvingCounter;
}
