namespace Game;

/// <summary>The player's mounts, as stored in the save.</summary>
public class PlayerMountData
{
    /// <summary>The mounts that the player owns.</summary>
    public OrderedDictionary<MountType, MountProgressData> mountProgress = [];

    /// <summary>The mount that the hero rides, or null. When the game starts, he rides it again.</summary>
    public MountType? lastMountType;

    public bool isMountHiddenByChoice;

    public Event OnMountUnlocked = new();
    public Event OnMountLevelUp = new();
    public Event OnMountRankUp = new();

    public bool IsMountUnlocked(MountType mountType) => mountProgress.ContainsKey(mountType);

    public MountProgressData? GetMountData(MountType mountType) => mountProgress.GetValueOrDefault(mountType);

    /// <summary>Adds a mount. If the player already owns it, its level and rank don't change.</summary>
    public void UnlockMount(MountType mountType, int mountLevel, ItemRank mountRank)
    {
        mountProgress.TryAdd(mountType, new MountProgressData(mountLevel, mountRank));
        OnMountUnlocked.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.GameplayManager.CalculatePlayerPower();
    }

    public void ProgressMountLevel(MountType mountType, int amount)
    {
        if (GetMountData(mountType) is { } mount)
            mount.level += amount;
        OnMountLevelUp.Raise();
        ST.SaveManager.SavePlayerProgressData();
        ST.GameplayManager.CalculatePlayerPower();
    }

    public void ProgressMountRank(MountType mountType, ItemRank rank)
    {
        if (GetMountData(mountType) is { } mount)
            mount.rank = rank;
        OnMountRankUp.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>
    /// Returns whether the player can afford an upgrade for any of their mounts. Mounts of the highest rank don't count, although their level can still rise.
    /// </summary>
    public bool AnyMountUpgradeAvailable() => mountProgress.Values.Any(mount =>
        mount.rank.Value <= ItemRank.Celestial3
        && (mount.level < GameProgressConfig.MountSettings.maxMountLevel
                && CanAfford(CurrencyType.Gold, GameProgressConfig.MountSettings.GetLevelUpCost(mount.level))
            || CanAfford(
                CurrencyType.BeastSoul,
                GameProgressConfig.MountSettings.GetRankUpCost(GameProgressConfig.MountSettings.GetNextRankForCurrentRank(mount.rank)))));

    private static bool CanAfford(CurrencyType currency, long cost) => ST.CurrencyManager.CanAffordCurrency(currency, cost);
}

public class MountProgressData(SecureInt level, SecureEnum<ItemRank> rank)
{
    public SecureInt level = level;
    public SecureEnum<ItemRank> rank = rank;
}
