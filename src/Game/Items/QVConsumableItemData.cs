using Newtonsoft.Json;

namespace Game;

public partial class QVInventory
{
    /// <summary>One owned consumable.</summary>
    public class QVConsumableItemData(ConsumableItemType consumableType, SecureInt itemId)
    {
        public ConsumableItemType consumableType = consumableType;

        /// <summary>What it means depends on the type: of a mount its kind.</summary>
        public SecureInt itemId = itemId;

        /// <summary>For item caches: what is inside.</summary>
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
        public ItemCacheContent? itemCacheContent;
    }
}
