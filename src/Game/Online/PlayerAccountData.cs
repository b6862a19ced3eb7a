using Newtonsoft.Json;

namespace Game;

/// <summary>The save's record of the account.</summary>
public partial class PlayerAccountData
{
    public string playerName = null!;
    public int avatarIndex;

    /// <summary>Seconds.</summary>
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

    /// <summary>How he looked before he stood at the mirror with a ticket, until he is done. Closed there, the game begins with it again.</summary>
    public Outfit? outfitBeforeTicket;

    public PlayerShopData shopData = new();

    /// <summary>Times that each pack was bought.</summary>
    public OrderedDictionary<ExtraShopType, OrderedDictionary<string, int>> extraShopPurchases = [];

    public List<Costumes> ownedCostumes = [];

    /// <summary>Letters whose loot is in this save: the server empties them when it has it.</summary>
    public List<string> takenLetters = [];

    public PaidContributions paidContributions = new();

    /// <summary>The name of a guild that he is founding: paid as soon as it is known to exist. Null for none.</summary>
    public string? guildToPay;

    public OrderedDictionary<CurrencyType, CurrencyTrack> currencyTrack = [];

    /// <summary>On the server's clock, when the save was written.</summary>
    public DateTime? lastDate;

    public List<BeforeLeap> beforeLeaps = [];

    /// <summary>Once there was only one.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public BeforeLeap? beforeLeap;

    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public bool? isTestAccount;

    // Raised by whoever changes the name or the avatar.
    [JsonIgnore] public Action? OnPlayerNameChanged;
    [JsonIgnore] public Action? OnAvatarIndexChanged;

    public bool IsCostumeOwned(Costumes costume) => ownedCostumes.Contains(costume);

    public bool IsTestAccount() => isTestAccount ?? false;

    /// <summary>Forgets the best values too, when the player has given up what they came from. Trained power stays.</summary>
    public void ResetStats()
    {
        lastHealthPoint = maxHealthPoint = 0;
        lastAttackPower = maxAttackPower = 0;
        lastHeroPower = maxHeroPower = 0;
        totalBuildingPower = totalMountPower = totalProfessionPower = totalClanPower = totalItemPower = 0;
        ST.GameplayManager.CalculatePlayerPower();
    }
}

/// <summary>Repairs that each save needs once.</summary>
public class TemporaryFlagBoolCollection
{
    public bool LoyaltyPointsReset;
    public bool resetPlayerPos;
    public bool forceFlashLocaleNew;

    /// <summary>The first weapon comes with the third quest instead of the fourth; who stood between them has got his.</summary>
    public bool firstWeaponMoved;
}

/// <summary>What he has given to his guild on a day, as far as it is paid and thanked for in this save. The server may know of more.</summary>
public class PaidContributions
{
    /// <summary>The server's number of the day; 0 before the first.</summary>
    public uint period;

    public OrderedDictionary<CurrencyType, uint> counts = [];
}

/// <summary>What became of a currency.</summary>
public class CurrencyTrack
{
    public long spent;
    public long earned;
    public long spawned;
}
