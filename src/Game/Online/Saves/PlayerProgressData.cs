using Newtonsoft.Json;

namespace Game;

/// <summary>The player's progress, as stored in the save. Fields that are missing in an older save keep their initial values.</summary>
public partial class PlayerProgressData
{
    /// <summary>Hero level at the time of the last save. <see cref="PlayerLevelController"/> has the current one.</summary>
    public SecureInt level;

    /// <summary>Experience in the current level at the time of the last save.</summary>
    public SecureFloat xp;
    public JewelsData jewelsData = new();
    public ProvingGroundsData provingGroundsData = new();
    public PlayerBossTowerData bossTowerData = new();
    public PlayerEternalRiftData eternalRiftData = new();
    public PlayerLabyrinthData labyrinthData = new();
    public PlayerProfessionData professionData = new();

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<LimitedUseageContent, LimitedUsagesData>))]
    public OrderedDictionary<LimitedUseageContent, LimitedUsagesData> limitedUsageData = [];

    /// <summary>Number of purchases so far, for offers whose limit is never reset.</summary>
    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<LimitedUseageContent, int>))]
    public OrderedDictionary<LimitedUseageContent, int> nonResettingLimitedUsageData = [];

    public PlayerSkillTreeData playerSkillTreeData = new();
    public OrderedDictionary<Statistics, SecureInt> statistics = [];
    public OrderedDictionary<EnemyType, int> worldBossKillCount = [];
    public List<SecureString> claimedGiftCodes = [];
    public PlayerLoyaltyData loyaltyData = new();
    public PlayerMountData mountData = new();

    /// <summary>Completed tutorials, by id.</summary>
    public OrderedDictionary<string, bool> tutorialProgressData = null!;

    public PlayerQuestSaveData questSaveData = null!;
    public PlayerMasteryData masteryData = null!;
    public List<QVInventory.QVItemData> inventoryData = null!;
    public List<QVInventory.QVConsumableItemData> consumableInventoryData = [];

    [JsonConverter(typeof(SafeEnumKeyDictionaryConverter<CurrencyType, SecureLong>))]
    public OrderedDictionary<CurrencyType, SecureLong> currencyData = null!;

    public PlayerPrestigeData prestigeData = new();

    /// <summary>Whether the hero has received his initial equipment.</summary>
    public bool hasStarterItems;

    /// <summary>Number of times that the game was started with this save before the current session.</summary>
    public SecureInt sessionCount;

    /// <summary>Increases with each save, so that the server can find the more recent of two saves.</summary>
    public SecureLong saveCount;

    /// <summary>Key of the active loadout in <see cref="loadouts"/>, or -1 if there is none.</summary>
    public int activeLoadoutIndex = -1;

    public OrderedDictionary<int, Loadout> loadouts = [];
    public OrderedDictionary<int, TeleportData> teleportBookEntries = [];
    public GuildPersonalBountyData? personalGuildBounties;
    public PlayerSeasonalEventsData seasonalEventData = new();

    public class PlayerPrestigeData
    {
        /// <summary>Ids of completed tasks, by tier.</summary>
        public readonly OrderedDictionary<int, List<int>> completedTaskIds = [];

        /// <summary>Last completed tier, or -1 if there is none.</summary>
        public int tier = -1;
    }

    public class GuildPersonalBountyData
    {
        public DateTime periodStartDate;
        public List<GuildController.GuildPersonalBountyQuestData>? personalBountyQuests;
    }
}
