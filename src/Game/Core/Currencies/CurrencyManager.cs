namespace Game;

/// <summary>Manages the player's currencies. All changes go through this class.</summary>
public class CurrencyManager : Component
{
    /// <summary>Minimum amount of gold that triggers a notification.</summary>
    private const long NotableGold = 25_000;

    private CurrencyDatabase _currencyDatabase = null!;

    /// <summary>Currencies that don't trigger notifications, because the player gets them all the time. Large amounts of gold are an exception.</summary>
    public static readonly List<CurrencyType> NotNotificationTriggeringCurrencies =
    [
        CurrencyType.Gold, CurrencyType.ArmorUpgradeScroll, CurrencyType.FollowerUpgradeScroll, CurrencyType.JewelryUpgradeScroll,
        CurrencyType.TrinketUpgradeScroll, CurrencyType.WeaponUpgradeScroll, CurrencyType.HugeRiftXpGem, CurrencyType.LargeRiftXpGem,
        CurrencyType.MassiveRiftXpGem, CurrencyType.MediumRiftXpGem, CurrencyType.SmallRiftXpGem,
    ];

    // Groups of currencies, as shown in windows.
    public static readonly CurrencyType[] mainCurrencies =
    [
        CurrencyType.Gold, CurrencyType.Gem, CurrencyType.RareTreasureKey, CurrencyType.EpicTreasureKey, CurrencyType.LegendaryTreasureKey,
        CurrencyType.PowerCore, CurrencyType.BeastSoul, CurrencyType.PetCharm, CurrencyType.TransfusionCore, CurrencyType.AugmentStone,
        CurrencyType.AugmentShard, CurrencyType.LeaderboardMedal, CurrencyType.BrokenRelic, CurrencyType.TomeOfKnowledge, CurrencyType.BlankPage,
        CurrencyType.JewelDust, CurrencyType.RawGemstone, CurrencyType.ChippedJewelFragment, CurrencyType.FlawedJewelFragment,
        CurrencyType.NormalJewelFragment, CurrencyType.FlawlessJewelFragment, CurrencyType.PerfectJewelFragment, CurrencyType.ProtectionSigil,
    ];

    public static readonly CurrencyType[] refinementCurrencies =
    [
        CurrencyType.WeakCatalyst, CurrencyType.NormalCatalyst, CurrencyType.SuperiorCatalyst, CurrencyType.ExceptionalCatalyst,
        CurrencyType.LesserLuckShard, CurrencyType.GreaterLuckShard, CurrencyType.UltimateLuckShard,
    ];

    public static readonly CurrencyType[] forgingCurrencies =
        [CurrencyType.ForgingDust, CurrencyType.DivineEssence, CurrencyType.CelestialSigil, CurrencyType.EternalSphere];

    /// <summary>Currencies whose drops, earnings and spending are counted in the account's statistics.</summary>
    public static readonly HashSet<CurrencyType> trackedCurrencies =
    [
        CurrencyType.Stone, CurrencyType.Oak, CurrencyType.ForgingDust, CurrencyType.Gem, CurrencyType.CelestialSigil, CurrencyType.EternalSphere,
        CurrencyType.BeastSoul, CurrencyType.PetCharm, CurrencyType.ExceptionalCatalyst, CurrencyType.Willow, CurrencyType.Yew, CurrencyType.Magic,
        CurrencyType.Elder, CurrencyType.Minnow, CurrencyType.Glintscale, CurrencyType.Shadowfin, CurrencyType.ThunderCarp,
        CurrencyType.CelestialKoi, CurrencyType.LeaderboardMedal,
    ];

    public static readonly CurrencyType[] scrollTypes =
    [
        CurrencyType.WeaponUpgradeScroll, CurrencyType.ArmorUpgradeScroll, CurrencyType.JewelryUpgradeScroll,
        CurrencyType.TrinketUpgradeScroll, CurrencyType.FollowerUpgradeScroll,
    ];

    /// <summary>
    /// Raised when the amount of a currency has changed, except for experience gems of the rift. Arguments: the currency, its old and its new amount.
    /// </summary>
    public Event<CurrencyType, long, long> OnCurrencyChange = new();

    /// <summary>Raised when the number of experience gems of the rift has changed. Argument: the kind of gem.</summary>
    public Event<CurrencyType> RiftCurrencyChange = new();

    public Event<long> OnGemSpent = new();

    /// <summary>Amounts as stored in the save. Missing currencies count as 0.</summary>
    public OrderedDictionary<CurrencyType, SecureLong> PlayerCurrencyInventory => ST.SaveManager.playerProgressData.currencyData;

    protected override void Created()
    {
        RootManager.currencyManager = this;
        _currencyDatabase = Data.Single<CurrencyDatabase>();
    }

    protected override void FirstFrame() => CheckForCurrencyCaps();

    /// <summary>Reduces amounts that are above the limit, because limits may have been lowered since the game was last played.</summary>
    public void CheckForCurrencyCaps()
    {
        foreach (var (type, amount) in PlayerCurrencyInventory.ToArray())
            if (GetCurrencyCap(type) is >= 1 and var cap && amount > cap)
                SetAmount(type, cap, triggerEvent: false);
    }

    public long GetAmount(CurrencyType type) => PlayerCurrencyInventory.TryGetValue(type, out var amount) ? amount : 0;

    public void AddAmount(CurrencyType type, long amountToAdd)
    {
        if (amountToAdd < 1)
            return;
        long old = GetAmount(type);
        long now = Store(type, old > long.MaxValue - amountToAdd ? long.MaxValue : old + amountToAdd);
        if (IsRiftGem(type))
        {
            RiftCurrencyChange.Raise(type);
            return;
        }
        if (!NotNotificationTriggeringCurrencies.Contains(type) || type == CurrencyType.Gold && amountToAdd >= NotableGold)
            ST.UIManager.AddNotification(type, amountToAdd, NotificationType.Currency);
        if (IsCurrencyTracked(type))
            TrackOf(type).earned += amountToAdd;
        if (type == CurrencyType.SoulGem)
            ST.SaveManager.playerProgressData.playerSkillTreeData.AddSoulGems(amountToAdd);
        OnCurrencyChange.Raise(type, old, now);
        SavePlayerCurrencyData(type);
    }

    /// <summary>
    /// Charges the player the whole price, or nothing if they can't afford all of it. Returns whether they have paid. Only deliver the goods if this is true.
    /// </summary>
    public bool TryPay(List<UpgradeCostDetails> price)
    {
        if (GetMissing(price).Any())
            return false;
        foreach (var cost in price)
            RemoveAmount(cost.currencyType, cost.currencyAmount);
        return true;
    }

    public bool TryPay(CurrencyType type, long amount) => TryPay([new(type, amount)]);

    /// <summary>Returns what the player still needs to pay a price, with one entry per currency. Empty if they can afford it.</summary>
    public IEnumerable<UpgradeCostDetails> GetMissing(IEnumerable<UpgradeCostDetails> price) =>
        from cost in price
        group (long)cost.currencyAmount by cost.currencyType.Value into amounts
        let missing = amounts.Sum() - GetAmount(amounts.Key)
        where missing > 0
        select new UpgradeCostDetails(amounts.Key, missing);

    /// <summary>
    /// Removes an amount, but no more than the player has. The statistics always count the whole amount. To charge the player for something, use
    /// <see cref="TryPay(List{UpgradeCostDetails})"/> instead.
    /// </summary>
    public void RemoveAmount(CurrencyType type, long amountToRemove)
    {
        if (amountToRemove < 1)
            return;
        long old = GetAmount(type);
        long now = Math.Max(0, old - amountToRemove);
        PlayerCurrencyInventory[type] = now;
        if (IsRiftGem(type))
        {
            RiftCurrencyChange.Raise(type);
            return;
        }
        if (type == CurrencyType.Gem)
        {
            ST.SaveManager.playerAccountData.shopData.totalGemsSpent += amountToRemove;
            OnGemSpent.Raise(amountToRemove);
        }
        if (IsCurrencyTracked(type))
            TrackOf(type).spent += amountToRemove;
        OnCurrencyChange.Raise(type, old, now);
        SavePlayerCurrencyData(type);
    }

    public void SetAmount(CurrencyType type, long amountToSet, bool triggerEvent)
    {
        long old = GetAmount(type);
        long now = Store(type, amountToSet);
        if (IsRiftGem(type))
        {
            if (triggerEvent)
                RiftCurrencyChange.Raise(type);
            return;
        }
        if (type == CurrencyType.SoulGem)
            ST.SaveManager.playerProgressData.playerSkillTreeData.SetSoulGems(now);
        if (triggerEvent)
            OnCurrencyChange.Raise(type, old, now);
        SavePlayerCurrencyData(type);
    }

    public bool CanAffordCurrency(CurrencyType type, long value) => type == CurrencyType.None || GetAmount(type) >= value;

    public bool IsCurrencyCapped(CurrencyType type) => GetCurrencyCap(type) is >= 1 and var cap && GetAmount(type) >= cap;

    public long GetCurrencyCap(CurrencyType type) => GetCurrencyData(type).cap;

    public CurrencyDatabase.GameCurrency GetCurrencyData(CurrencyType type) => _currencyDatabase.AvailableCurrencies[type];

    public Sprite GetCurrencyIcon(CurrencyType type) => GetCurrencyData(type).icon;

    public string GetCurrencyTag(CurrencyType type) => GetCurrencyData(type).tag;

    public CurrencyType? GetCurrencyOfTag(string tag)
    {
        foreach (var (type, data) in _currencyDatabase.AvailableCurrencies)
            if (data.tag == tag)
                return type;
        return null;
    }

    public string GetCurrencyName(CurrencyType type, int amount) => ContentDatabase.GetCurrencyTypeName(type, amount);

    public string GetCurrencyDesc(CurrencyType type) => ST.GetLocalizedString(LocalizationTable.Currency, type + "_desc");

    /// <summary>Returns the name and the description, for example for a bubble at the currency's icon.</summary>
    public string GetExplanation(CurrencyType type) => $"{GetCurrencyName(type, 1)}, {GetCurrencyDesc(type)}";

    public static bool IsCurrencyTracked(CurrencyType type) => trackedCurrencies.Contains(type);

    public static bool IsUpgradeScroll(CurrencyType type) => type is >= CurrencyType.WeaponUpgradeScroll and <= CurrencyType.FollowerUpgradeScroll;

    public static CurrencyType RandomScrollType() => Rng.Pick(scrollTypes);

    /// <summary>Saves the change of a currency. For gold and upgrade scrolls, which change all the time, this can be delayed by up to a second.</summary>
    public static void SavePlayerCurrencyData(CurrencyType type)
    {
        if (IsUpgradeScroll(type) || type == CurrencyType.Gold)
            ST.SaveManager.SavePlayerProgressData();
        else
            ST.SaveManager.SaveAll_Local(isForced: true);
    }

    /// <summary>
    /// Returns whether a currency is experience for the temporary level in the rift. Such gems have no light and no name tag when they are on the ground.
    /// </summary>
    public static bool IsRiftGem(CurrencyType type) => type is >= CurrencyType.SmallRiftXpGem and <= CurrencyType.MassiveRiftXpGem;

    private long Store(CurrencyType type, long amount)
    {
        if (GetCurrencyCap(type) is >= 1 and var cap)
            amount = Math.Min(amount, cap);
        PlayerCurrencyInventory[type] = amount;
        return amount;
    }

    private static CurrencyTrack TrackOf(CurrencyType type)
    {
        var tracks = ST.SaveManager.playerAccountData.currencyTrack;
        if (!tracks.TryGetValue(type, out var track))
            tracks[type] = track = new();
        return track;
    }
}
