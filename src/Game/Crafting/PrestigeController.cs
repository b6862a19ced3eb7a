namespace Game;

/// <summary>The ladder of prestige: tiers with tasks; claimed tasks pay gems, a promotion makes the hero stronger for good.</summary>
public partial class PrestigeController : Component
{
    private const string CheckTag = "CheckProgressForCurrentTierTasks";

    /// <summary>What this ladder has added to the hero.</summary>
    private readonly OrderedDictionary<Stat, float> appliedPrestigeBuffs = [];

    private bool prestigeBuffsApplied;

    /// <summary>A tier was promoted.</summary>
    public event Action? OnPrestigeLevelUp;

    /// <summary>After every look at the tasks: whether a reward waits.</summary>
    public event Action<bool>? OnPrestigeRewardAvailable;

    /// <summary>A task was claimed.</summary>
    public event Action? OnPrestigeTaskCompleted;

    public static PrestigeSettings PrestigeImmutableSettings => Data.Single<PrestigeSettings>();

    public static PlayerProgressData.PlayerPrestigeData PrestigeData => ST.SaveManager.playerProgressData.prestigeData;

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Strength, JoinHero);

    private void JoinHero()
    {
        CheckProgressForCurrentTierTasks();
        ApplyPrestigeBuffs();
    }

    // The tiers.

    public int GetMaxTier() => PrestigeImmutableSettings.prestigeTiers.Count - 1;

    public bool IsMaxTier() => PrestigeData.tier >= GetMaxTier();

    public PrestigeSettings.PrestigeLevel? GetPrestigeLevel(int tierId) => PrestigeImmutableSettings.prestigeTiers.ElementAtOrDefault(tierId);

    public PrestigeSettings.PrestigeRewards? GetPrestigeRewards(int tierId) => GetPrestigeLevel(tierId)?.rewards;

    public int GetTaskGemReward(int tierId) => GetPrestigeLevel(tierId)?.perTaskGemReward ?? 0;

    public int GetTaskCountForTier(int tierId) => PrestigeImmutableSettings.prestigeTiers[tierId].tasks.Count;

    /// <summary>Its part of the hero's power.</summary>
    public int GetTotalPrestigePowerContribution() => PrestigeImmutableSettings.prestigeTiers.Take(PrestigeData.tier + 1).Sum(static t => t.heroPower);

    /// <summary>Five groups of four steps; nothing before the first promotion.</summary>
    public string GetPrestigeTierName(int tierId)
    {
        if (tierId == -1)
            return "";
        string group = (tierId / 4) switch
        {
            0 => "newcomer",
            1 => "explorer",
            2 => "adventurer",
            3 => "expert",
            4 => "master",
            _ => throw new ArgumentOutOfRangeException(nameof(tierId), tierId, null),
        };
        return ST.Text("prestige_name_" + group, tierId % 4 + 1);
    }

    public string GetPrestigeIconKey(int tierId, bool isBig)
    {
        string key = "prestige" + tierId switch
        {
            < 4 => "Bronze",
            < 8 => "Silver",
            < 12 => "Gold",
            < 16 => "Diamond",
            _ => "Chromatic",
        };
        return isBig ? key + "B" : key;
    }

    // Claims and promotions. The panel asks for them only when they are due.

    /// <summary>Claimed, that is.</summary>
    public bool IsTaskCompleted(int tierId, int taskId) => PrestigeData.completedTaskIds.TryGetValue(tierId, out var claimed) && claimed.Contains(taskId);

    public bool IsTierAlreadyPromoted(int tierId) => PrestigeData.tier >= tierId;

    public bool IsTierReadyToPromote(int tierId) => Enumerable.Range(0, GetTaskCountForTier(tierId)).All(task => IsTaskCompleted(tierId, task));

    public void CompleteTask(int tierId, int taskId)
    {
        if (!PrestigeData.completedTaskIds.TryGetValue(tierId, out var claimed))
            PrestigeData.completedTaskIds[tierId] = claimed = [];
        claimed.Add(taskId);
        int gems = GetTaskGemReward(tierId);
        ST.CurrencyManager.AddAmount(CurrencyType.Gem, gems);
        ShowRewards([new() { currencyType = CurrencyType.Gem, currencyAmount = gems }]);
        OnPrestigeTaskCompleted?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        CheckProgressForCurrentTierTasks();
    }

    public void CompleteTier(int tierId)
    {
        if (IsTierAlreadyPromoted(tierId))
            return;
        var rewards = new List<CurrencyReward>();
        foreach (var (currency, amount) in GetPrestigeRewards(tierId)!.currencies)
        {
            rewards.Add(new() { currencyType = currency, currencyAmount = amount });
            ST.CurrencyManager.AddAmount(currency, amount);
        }
        PrestigeData.tier = tierId;
        OnPrestigeLevelUp?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.UIManager.PrestigePromotion(GetPrestigeIconKey(tierId, true), GetPrestigeTierName(tierId), () => ShowRewards(rewards));
        CheckProgressForCurrentTierTasks();
        ApplyPrestigeBuffs();
        ST.GameplayManager.CalculatePlayerPower();
    }

    private static void ShowRewards(List<CurrencyReward> rewards) => ST.UIManager.RewardsClaimed(new() { currencyRewards = [.. rewards] });

    /// <summary>Looks at the present tier's tasks; many requests in one frame are one look.</summary>
    public void CheckProgressForCurrentTierTasks() => this.OnceSoon(CheckTag, () => OnPrestigeRewardAvailable?.Invoke(IsRewardAvailable()));

    private bool IsRewardAvailable()
    {
        if (IsMaxTier())
            return false;
        int tier = PrestigeData.tier + 1;
        var tasks = GetPrestigeLevel(tier)!.tasks;
        for (int id = 0; id < tasks.Count; id++)
            if (!IsTaskCompleted(tier, id) && GetTaskProgress(tasks[id]) >= tasks[id].target)
                return true;
        return IsTierReadyToPromote(tier);
    }

    // What the promoted tiers give the hero.

    public void ApplyPrestigeBuffs()
    {
        if (PrestigeData.tier < 0)
            return;
        RemovePrestigeBuffs();
        for (int tier = 0; tier <= PrestigeData.tier; tier++)
            foreach (var (stat, amount) in GetPrestigeRewards(tier)!.stats)
            {
                ST.GameplayManager.player.stats.AddStat(stat, amount);
                appliedPrestigeBuffs[stat] = appliedPrestigeBuffs.GetValueOrDefault(stat) + amount;
            }
        prestigeBuffsApplied = true;
    }

    public void RemovePrestigeBuffs()
    {
        if (!prestigeBuffsApplied)
            return;
        foreach (var (stat, amount) in appliedPrestigeBuffs)
            ST.GameplayManager.player.stats.RemoveStat(stat, amount);
        appliedPrestigeBuffs.Clear();
        prestigeBuffsApplied = false;
    }
}
