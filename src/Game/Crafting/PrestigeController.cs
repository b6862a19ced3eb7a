namespace Game;

/// <summary>The prestige tiers and their tasks. Completed tasks give gems, and each new tier permanently strengthens the hero.</summary>
public partial class PrestigeController : Component
{
    private readonly OrderedDictionary<Stat, float> appliedPrestigeBuffs = [];

    /// <summary>Raised when the hero has been promoted to a new tier.</summary>
    public Event OnPrestigeLevelUp = new();

    /// <summary>Raised after each check of the tasks. Argument: whether the player can claim a reward.</summary>
    public Event<bool> OnPrestigeRewardAvailable = new();

    /// <summary>Raised when the player has claimed the reward of a task.</summary>
    public Event OnPrestigeTaskCompleted = new();

    public static PrestigeSettings PrestigeImmutableSettings => Data.Single<PrestigeSettings>();

    public static PlayerProgressData.PlayerPrestigeData PrestigeData => ST.SaveManager.playerProgressData.prestigeData;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        CheckProgressForCurrentTierTasks();
        ApplyPrestigeBuffs();
    }

    public int GetMaxTier() => PrestigeImmutableSettings.prestigeTiers.Count - 1;

    public bool IsMaxTier() => PrestigeData.tier >= GetMaxTier();

    public PrestigeSettings.PrestigeLevel? GetPrestigeLevel(int tierId) => PrestigeImmutableSettings.prestigeTiers.ElementAtOrDefault(tierId);

    public PrestigeSettings.PrestigeRewards? GetPrestigeRewards(int tierId) => GetPrestigeLevel(tierId)?.rewards;

    public int GetTaskGemReward(int tierId) => GetPrestigeLevel(tierId)?.perTaskGemReward ?? 0;

    public int GetTaskCountForTier(int tierId) => PrestigeImmutableSettings.prestigeTiers[tierId].tasks.Count;

    /// <summary>Returns the hero power that all reached tiers give together.</summary>
    public int GetTotalPrestigePowerContribution() => PrestigeImmutableSettings.prestigeTiers.Take(PrestigeData.tier + 1).Sum(static t => t.heroPower);

    /// <summary>Returns the name of a tier, or an empty string for -1 (no tier yet). Four successive tiers share a name, followed by a number.</summary>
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

    /// <summary>Returns whether the player has claimed the reward of a task.</summary>
    public bool IsTaskCompleted(int tierId, int taskId) => PrestigeData.completedTaskIds.TryGetValue(tierId, out var claimed) && claimed.Contains(taskId);

    public bool IsTierAlreadyPromoted(int tierId) => PrestigeData.tier >= tierId;

    public bool IsTierReadyToPromote(int tierId) => Enumerable.Range(0, GetTaskCountForTier(tierId)).All(task => IsTaskCompleted(tierId, task));

    /// <summary>Gives the player the reward of a task. Check that the task is completed before calling this.</summary>
    public void CompleteTask(int tierId, int taskId)
    {
        if (!PrestigeData.completedTaskIds.TryGetValue(tierId, out var claimed))
            PrestigeData.completedTaskIds[tierId] = claimed = [];
        claimed.Add(taskId);
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(CurrencyType.Gem, GetTaskGemReward(tierId)));
        OnPrestigeTaskCompleted.Raise();
        CheckProgressForCurrentTierTasks();
    }

    /// <summary>Promotes the hero to a tier and gives the player its rewards. Check that all tasks are completed before calling this.</summary>
    public void CompleteTier(int tierId)
    {
        if (IsTierAlreadyPromoted(tierId))
            return;
        var rewards = new RewardCollection();
        foreach (var (currency, amount) in GetPrestigeRewards(tierId)!.currencies)
            rewards.Grant(currency, amount);
        PrestigeData.tier = tierId;
        OnPrestigeLevelUp.Raise();
        ST.UIManager.PrestigePromotion(GetPrestigeIconKey(tierId, isBig: true), GetPrestigeTierName(tierId), () => ST.UIManager.RewardsClaimed(rewards));
        CheckProgressForCurrentTierTasks();
        ApplyPrestigeBuffs();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Checks the tasks of the next tier for available rewards. Calls within the same frame are combined.</summary>
    public void CheckProgressForCurrentTierTasks() => this.OnceSoon(() => OnPrestigeRewardAvailable.Raise(IsRewardAvailable()));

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

    public void ApplyPrestigeBuffs()
    {
        RemovePrestigeBuffs();
        for (int tier = 0; tier <= PrestigeData.tier; tier++)
            foreach (var (stat, amount) in GetPrestigeRewards(tier)!.stats)
                ST.GameplayManager.player.stats.AddBonus(stat, amount, appliedPrestigeBuffs);
    }

    public void RemovePrestigeBuffs() => ST.GameplayManager.player.stats.RemoveBonuses(appliedPrestigeBuffs);
}
