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

        /// <summary>For boosts of a guild: set once the server is asked for it. However often it reads this, it gives one boost.</summary>
        [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
        public string? useId;

        /// <summary>Not a second voucher of a mount or a costume: nothing reminds of those.</summary>
        public bool IsOfUse() => consumableType switch
        {
            ConsumableItemType.Mount => !ST.SaveManager.playerProgressData.mountData.IsMountUnlocked((MountType)itemId.Value),
            ConsumableItemType.Costume => !ST.SaveManager.playerAccountData.ownedCostumes.Contains((Protocol.Costumes)itemId.Value),
            _ => true,
        };
    }
}
