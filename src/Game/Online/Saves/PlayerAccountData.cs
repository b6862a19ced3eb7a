using Newtonsoft.Json;

namespace Game;

/// <summary>Data about the player's account, as stored in the save.</summary>
public class PlayerAccountData
{
    public string playerName = null!;
    public int avatarIndex;

    /// <summary>Total play time in seconds.</summary>
    public SecureInt playerTimeSpentPlaying;

    public DateTime? accountCreationDate;
    public SecureInt lastHealthPoint;
    public SecureInt maxHealthPoint;
    public SecureInt lastAttackPower;
    public SecureInt maxAttackPower;
    public SecureInt lastHeroPower;
    public SecureInt maxHeroPower;
    public int totalBuildingPower;
    public int totalMountPower;
    public int totalProfessionPower;
    public int totalClanPower;
    public int totalItemPower;
    public int totalMasteryPower;
    public int totalPathOfAscensionPower;
    public int totalJewelGlobalPower;
    public bool discordLinkRewardClaimed;
    public TemporaryFlagBoolCollection temporaryFlagBoolCollection = new();
    public Outfit outfitData = new();

    /// <summary>
    /// The hero's outfit before the player started to change it with a ticket, or null. If the game is closed before they have finished, the hero gets this
    /// outfit back and the player keeps the ticket.
    /// </summary>
    public Outfit? outfitBeforeTicket;

    public PlayerShopData shopData = new();

    /// <summary>Number of purchases of each pack, by shop and product id. Contains only packs that cost real money.</summary>
    public OrderedDictionary<ExtraShopType, OrderedDictionary<string, int>> extraShopPurchases = [];

    public List<Costumes> ownedCostumes = [];

    /// <summary>Ids of letters whose loot is in this save. The server removes the loot from them when it receives the save.</summary>
    public List<string> takenLetters = [];

    public PaidContributions paidContributions = new();

    /// <summary>Name of a guild that the player is founding, or null. They pay for it as soon as the game knows that it exists.</summary>
    public string? guildToPay;

    public OrderedDictionary<CurrencyType, CurrencyTrack> currencyTrack = [];

    /// <summary>Server time at which the save was written. Null in older saves.</summary>
    public DateTime? lastDate;

    public List<ClockChangeBackup> beforeLeaps = [];

    /// <summary>Used by older saves, which contain only one copy. Loading moves it to <see cref="beforeLeaps"/>.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public ClockChangeBackup? beforeLeap;

    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public bool? isTestAccount;

    // Invoke these after changing the name or the avatar.
    public Event OnPlayerNameChanged = new();
    public Event OnAvatarIndexChanged = new();

    public bool IsCostumeOwned(Costumes costume) => ownedCostumes.Contains(costume);

    public bool IsTestAccount() => isTestAccount ?? false;

    /// <summary>
    /// Resets the hero's power, including his records, and calculates it again. Call this after he has lost something that contributed to it, for example an
    /// item or his guild.
    /// </summary>
    public void ResetStats()
    {
        lastHealthPoint = maxHealthPoint = 0;
        lastAttackPower = maxAttackPower = 0;
        lastHeroPower = maxHeroPower = 0;
        totalBuildingPower = totalMountPower = totalProfessionPower = totalClanPower = totalItemPower = 0;
        ST.GameplayManager.CalculatePlayerPower();
    }
}

/// <summary>Changes that are made only once to each save. Each flag tells whether a change has been made.</summary>
public class TemporaryFlagBoolCollection
{
    public bool LoyaltyPointsReset;
    public bool resetPlayerPos;
    public bool forceFlashLocaleNew;

    /// <summary>Whether the game has made sure that the player has the first weapon, which some older saves lack.</summary>
    public bool firstWeaponMoved;
}

/// <summary>Contributions to the guild on one day that the player has paid for. The server may have counted more than these.</summary>
public class PaidContributions
{
    /// <summary>Number of the day on the server, or 0 if the server hasn't sent any contributions yet.</summary>
    public uint period;

    public OrderedDictionary<CurrencyType, uint> counts = [];
}

/// <summary>Total amounts of a currency that the player has spent and earned, and that have dropped as loot.</summary>
public class CurrencyTrack
{
    public long spent;
    public long earned;
    public long spawned;
}
