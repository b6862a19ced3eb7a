using Newtonsoft.Json;

namespace Game;

public partial class QVInventory
{
    /// <summary>A consumable, as stored in the save.</summary>
    public class QVConsumableItemData(ConsumableItemType consumableType, SecureInt itemId)
    {
        public ConsumableItemType consumableType = consumableType;

        /// <summary>
        /// Identifies the consumable among those of its type. For mounts and costumes, the number of the <see cref="MountType"/> or
        /// <see cref="Protocol.Costumes"/> member.
        /// </summary>
        public SecureInt itemId = itemId;

        /// <summary>Content of an item cache, or null for other consumables.</summary>
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
        public ItemCacheContent? itemCacheContent;

        /// <summary>
        /// Identifies a request to use a guild boost, or null if there is none. The server grants one boost per id, even if it gets the request repeatedly.
        /// </summary>
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
        public string? useId;

        /// <summary>
        /// Returns whether using the consumable has any effect. Mounts and costumes that the player already owns have none, so no badge is shown for them.
        /// </summary>
        public bool IsOfUse() => consumableType switch
        {
            ConsumableItemType.Mount => !ST.SaveManager.playerProgressData.mountData.IsMountUnlocked((MountType)itemId.Value),
            ConsumableItemType.Costume => !ST.SaveManager.playerAccountData.ownedCostumes.Contains((Protocol.Costumes)itemId.Value),
            _ => true,
        };
    }
}
