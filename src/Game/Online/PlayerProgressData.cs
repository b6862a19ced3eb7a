using Newtonsoft.Json;

namespace Game;

/// <summary>The save's record of the player's progress. What a key lacks in an older save keeps the value given here.</summary>
public partial class PlayerProgressData
{
    /// <summary>Brought up to date before each save, like <see cref="xp"/>.</summary>
    public SecureInt level;

    public SecureFloat xp;
    public JewelsData jewelsData = new();
    public ProvingGroundsData provingGroundsData = new();
    public PlayerBossTowerData bossTowerData = new();
    public PlayerEternalRiftData eternalRiftData = new();
    public PlayerLabyrinthData labyrinthData = new();
    public PlayerProfessionData professionData = new();

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<LimitedUseageContent, LimitedUsagesData>))]
    public OrderedDictionary<LimitedUseageContent, LimitedUsagesData> limitedUsageData = [];

    /// <summary>Uses of what can be bought only so many times in all.</summary>
    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<LimitedUseageContent, int>))]
    public OrderedDictionary<LimitedUseageContent, int> nonResettingLimitedUsageData = [];

    public PlayerSkillTreeData playerSkillTreeData = new();
    public OrderedDictionary<Statistics, SecureInt> statistics = [];
    public OrderedDictionary<EnemyType, int> worldBossKillCount = [];
    public List<SecureString> claimedGiftCodes = [];
    public PlayerLoyaltyData loyaltyData = new();
    public PlayerMountData mountData = new();

    /// <summary>Completed tutorials.</summary>
    public OrderedDictionary<string, bool> tutorialProgressData = null!;

    public PlayerQuestSaveData questSaveData = null!;
    public PlayerMasteryData masteryData = null!;
    public List<QVInventory.QVItemData> inventoryData = null!;
    public List<QVInventory.QVConsumableItemData> consumableInventoryData = [];

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<CurrencyType, SecureLong>))]
    public OrderedDictionary<CurrencyType, SecureLong> currencyData = null!;

    public PlayerPrestigeData prestigeData = new();

    /// <summary>He has got what every hero begins with.</summary>
    public bool hasStarterItems;

    /// <summary>Starts of the game before this one.</summary>
    public SecureInt sessionCount;

    public SecureLong saveCount;

    /// <summary>-1 for none.</summary>
    public int activeLoadoutIndex = -1;

    public OrderedDictionary<int, Loadout> loadouts = [];
    public OrderedDictionary<int, TeleportData> teleportBookEntries = [];
    public GuildPersonalBountyData? personalGuildBounties;
    public PlayerSeasonalEventsData seasonalEventData = new();

    public class PlayerPrestigeData
    {
        /// <summary>By tier.</summary>
        public readonly OrderedDictionary<int, List<int>> completedTaskIds = [];

        /// <summary>-1 for none.</summary>
        public int tier = -1;
    }

    public class GuildPersonalBountyData
    {
        public DateTime periodStartDate;
        public List<GuildController.GuildPersonalBountyQuestData>? personalBountyQuests;
    }
}
