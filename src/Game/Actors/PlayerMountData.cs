namespace Game;

/// <summary>The player's mounts, as the save keeps them.</summary>
public class PlayerMountData
{
    /// <summary>The owned ones.</summary>
    public OrderedDictionary<MountType, MountProgressData> mountProgress = [];

    /// <summary>The one ridden last.</summary>
    public MountType? lastMountType;

    public bool isMountHiddenByChoice;

    public event Action? OnMountUnlocked;
    public event Action? OnMountLevelUp;
    public event Action? OnMountRankUp;

    public bool IsMountUnlocked(MountType mountType) => mountProgress.ContainsKey(mountType);

    public MountProgressData? GetMountData(MountType mountType) => mountProgress.GetValueOrDefault(mountType);

    /// <summary>A mount that is owned already keeps its level and rank.</summary>
    public void UnlockMount(MountType mountType, int mountLevel, ItemRank mountRank)
    {
        mountProgress.TryAdd(mountType, new MountProgressData(mountLevel, mountRank));
        OnMountUnlocked?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.GameplayManager.CalculatePlayerPower();
    }

    public void ProgressMountLevel(MountType mountType, int amount)
    {
        if (GetMountData(mountType) is { } mount)
            mount.level += amount;
        OnMountLevelUp?.Invoke();
        ST.SaveManager.SaveAll_Local(false);
        ST.GameplayManager.CalculatePlayerPower();
    }

    public void ProgressMountRank(MountType mountType, ItemRank rank)
    {
        if (GetMountData(mountType) is { } mount)
            mount.rank = rank;
        OnMountRankUp?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Whether any owned mount can be upgraded. At the last rank nothing is announced, although the level may still rise.</summary>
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
