using Newtonsoft.Json;

namespace Game;

public partial class QVInventory
{
    /// <summary>An item, as stored in the save.</summary>
    [JsonConverter(typeof(QVItemDataJsonConverter))]
    public class QVItemData : CachedRecord
    {
        private SecureInt _itemId;
        private string? _uniqueId = Guid.NewGuid().ToString();
        private SecureEnum<ItemRank> _itemGrade;
        private SecureEnum<ItemRefinementQuality> _itemRefinementQuality;
        private SecureInt _upgradeLevel;
        private SecureBool _isEquipped;
        private SecureBool _isStashed;
        private SecureEnum<ItemGreaterType> _itemType;
        private SecureBool _isSecured;
        private SecureBool _isSpecialItem;
        private SecureBool _seenInInventoryFlag = true;
        private SecureBool _isTestItem;
        private DateTime? _expirationDate;
        private SecureFloat _rankValueProc;
        private SecureInt? _itemXp;
        private List<JewelProgress>? _jewels;

        /// <summary>Raised by <see cref="ItemDataUpdated"/> when a change is complete, for example an upgrade.</summary>
        public Event OnUpdate = new();

        public SecureInt itemId { get => _itemId; set => Set(ref _itemId, value.Value); }

        /// <summary>Identifies this single item, for example in loadouts and jewel sockets.</summary>
        public string? uniqueId { get => _uniqueId; set => Set(ref _uniqueId, value); }

        public SecureEnum<ItemRank> itemGrade { get => _itemGrade; set => Set(ref _itemGrade, value.Value); }

        public SecureEnum<ItemRefinementQuality> itemRefinementQuality
        {
            get => _itemRefinementQuality;
            set => Set(ref _itemRefinementQuality, value.Value);
        }

        /// <summary>The upgrade level, or the relic level if the item is a relic.</summary>
        public SecureInt upgradeLevel { get => _upgradeLevel; set => Set(ref _upgradeLevel, value.Value); }

        public SecureBool isEquipped { get => _isEquipped; set => Set(ref _isEquipped, value.Value); }

        /// <summary>Whether the item is in the stash instead of the bag.</summary>
        public SecureBool isStashed { get => _isStashed; set => Set(ref _isStashed, value.Value); }

        public SecureEnum<ItemGreaterType> itemType { get => _itemType; set => Set(ref _itemType, value.Value); }

        /// <summary>Whether the item is locked, which protects it from being salvaged.</summary>
        public SecureBool isSecured { get => _isSecured; set => Set(ref _isSecured, value.Value); }

        public SecureBool isSpecialItem { get => _isSpecialItem; set => Set(ref _isSpecialItem, value.Value); }

        /// <summary>Whether the player has already seen the item in the inventory. If not, it is marked as new.</summary>
        public SecureBool seenInInventoryFlag { get => _seenInInventoryFlag; set => Set(ref _seenInInventoryFlag, value.Value); }

        /// <summary>Whether this is a test item, which players can try out in the open world only.</summary>
        public SecureBool isTestItem { get => _isTestItem; set => Set(ref _isTestItem, value.Value); }

        /// <summary>Server time at which the item expires, or null if it never does.</summary>
        public DateTime? expirationDate { get => _expirationDate; set => Set(ref _expirationDate, value); }

        /// <summary>Factor for the bonuses that the item's rank unlocks. Shown to players as rank power.</summary>
        public SecureFloat rankValueProc { get => _rankValueProc; set => Set(ref _rankValueProc, value.Value); }

        /// <inheritdoc cref="rankValueProc"/>
        public float rankRoll { get => _rankValueProc; set => rankValueProc = value; }

        /// <summary>A relic's experience toward its next level, or null if it has none.</summary>
        public SecureInt? itemXp { get => _itemXp; set => Set(ref _itemXp, value is { } xp ? new SecureInt(xp) : null); }

        /// <summary>Jewels in the item's sockets, or null if there are none. Call <see cref="InvalidateCachePub"/> after changing the list itself.</summary>
        public List<JewelProgress>? jewels
        {
            get => _jewels;
            set
            {
                if (ReferenceEquals(_jewels, value))
                    return;
                _jewels = value;
                InvalidateCache();
            }
        }

        /// <summary>The item's components while it is equipped, or null.</summary>
        public List<QVItem>? itemInstance { get; set; }

        public bool isTimedItem => _expirationDate is not null;

        /// <summary>
        /// Whether the item has the lowest rank and hasn't been upgraded. Heroes start with such items and soon replace them, so the game doesn't suggest
        /// upgrading them.
        /// </summary>
        public bool isStarterItem => itemGrade == ItemRank.Basic && upgradeLevel <= 1;

        public void InvalidateCachePub() => InvalidateCache();

        /// <summary>Updates the hero's stats and open windows. Call this after changing the item, because the properties don't do it themselves.</summary>
        public void ItemDataUpdated()
        {
            if (isEquipped)
                ST.GameplayManager.OrNull()?.CalculatePlayerPower();
            OnUpdate.Raise();
            ST.GameplayManager.OrNull()?.OnItemChanged.Raise(this);
        }

        /// <summary>Not used by the game.</summary>
        public void ClearOnUpdate() => OnUpdate.Clear();
    }
}
