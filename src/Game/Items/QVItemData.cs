using Newtonsoft.Json;

namespace Game;

public partial class QVInventory
{
    /// <summary>One owned item.</summary>
    [JsonConverter(typeof(QVItemDataJsonConverter))]
    public partial class QVItemData : CachedRecord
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

        /// <summary>A finished change: upgraded, refined, levelled.</summary>
        public event Action? OnUpdate;

        public SecureInt itemId { get => _itemId; set => Set(ref _itemId, value.Value); }

        /// <summary>Names this copy in loadouts, sockets and pick-ups.</summary>
        public string? uniqueId { get => _uniqueId; set => Set(ref _uniqueId, value); }

        public SecureEnum<ItemRank> itemGrade { get => _itemGrade; set => Set(ref _itemGrade, value.Value); }

        public SecureEnum<ItemRefinementQuality> itemRefinementQuality
        {
            get => _itemRefinementQuality;
            set => Set(ref _itemRefinementQuality, value.Value);
        }

        /// <summary>The upgrade level; for a relic its own level.</summary>
        public SecureInt upgradeLevel { get => _upgradeLevel; set => Set(ref _upgradeLevel, value.Value); }

        public SecureBool isEquipped { get => _isEquipped; set => Set(ref _isEquipped, value.Value); }

        /// <summary>In the stash, not in the bag.</summary>
        public SecureBool isStashed { get => _isStashed; set => Set(ref _isStashed, value.Value); }

        public SecureEnum<ItemGreaterType> itemType { get => _itemType; set => Set(ref _itemType, value.Value); }

        /// <summary>Locked by the player against salvaging.</summary>
        public SecureBool isSecured { get => _isSecured; set => Set(ref _isSecured, value.Value); }

        public SecureBool isSpecialItem { get => _isSpecialItem; set => Set(ref _isSpecialItem, value.Value); }

        /// <summary>False marks a new item.</summary>
        public SecureBool seenInInventoryFlag { get => _seenInInventoryFlag; set => Set(ref _seenInInventoryFlag, value.Value); }

        /// <summary>On trial: worn in the open world only.</summary>
        public SecureBool isTestItem { get => _isTestItem; set => Set(ref _isTestItem, value.Value); }

        /// <summary>Null for an item that stays.</summary>
        public DateTime? expirationDate { get => _expirationDate; set => Set(ref _expirationDate, value); }

        /// <summary>The item's power within its rank.</summary>
        public SecureFloat rankValueProc { get => _rankValueProc; set => Set(ref _rankValueProc, value.Value); }

        /// <inheritdoc cref="rankValueProc"/>
        public float rankRoll { get => _rankValueProc; set => rankValueProc = value; }

        /// <summary>For relics: experience towards the next level.</summary>
        public SecureInt? itemXp { get => _itemXp; set => Set(ref _itemXp, value is { } xp ? new SecureInt(xp) : null); }

        /// <summary>What is socketed. After a change inside the list call <see cref="InvalidateCachePub"/>.</summary>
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

        /// <summary>The behaviours while the item is worn.</summary>
        public List<QVItem>? itemInstance { get; set; }

        public bool isTimedItem => _expirationDate is not null;

        /// <summary>What one begins with is worn for a few minutes only: it invites nobody to spend his first gold.</summary>
        public bool isBarelyBegun => itemGrade == ItemRank.Basic && upgradeLevel <= 1;

        public void InvalidateCachePub() => InvalidateCache();

        /// <summary>Tells of a finished change; setters tell nobody.</summary>
        public void ItemDataUpdated()
        {
            if (isEquipped)
                ST.GameplayManager?.CalculatePlayerPower();
            OnUpdate?.Invoke();
        }

        public void ClearOnUpdate() => OnUpdate = null;
    }
}
