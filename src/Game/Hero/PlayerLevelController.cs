namespace Game;

/// <summary>Manages the hero's level and experience, and the stat bonuses from levels and power shrines.</summary>
public class PlayerLevelController : Component
{
    private const float CelebrationSeconds = 2;

    [NotAuthored] public float currentXp;
    [NotAuthored] public int playerLevel;

    /// <summary>Raised when the hero has gained experience. Argument: the amount after all multipliers, or 0 if the level was set directly.</summary>
    public Event<float> OnPlayerGainXp = new();

    /// <summary>Raised when the hero has reached a new level. Argument: the new level.</summary>
    public Event<int> OnPlayerLevelUp = new();

    private float char_xp_multiplier_config;
    private readonly Dictionary<Stat, float> levelBonuses = [];
    private readonly Dictionary<Stat, float> appliedBonuses = [];

    private static CharStats HeroStats => ST.GameplayManager.player.stats;

    protected override void Created() => LoadLevelData();

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    public void LoadLevelData()
    {
        var progress = ST.SaveManager.playerProgressData;
        playerLevel = progress.level;
        currentXp = progress.xp;
    }

    public float RequiredXpForNextLevel() => GameProgressConfig.CalculateRequiredXPForNextLevel(playerLevel);

    /// <summary>Returns the amount of experience after applying the multipliers of the game mode and the remote settings.</summary>
    public float Multiplied(float xp) =>
        xp * (ST.GameplayManager.ActiveMode?.XpFactor ?? 1) * (char_xp_multiplier_config > 0 ? char_xp_multiplier_config : 1);

    /// <summary>Adds experience after applying all multipliers. Returns false if the hero has already reached the highest level.</summary>
    public bool GainXp(float amount)
    {
        if (StayAtLastLevel())
            return false;
        amount = Multiplied(amount);
        currentXp += amount;
        OnPlayerGainXp.Raise(amount);
        while (RequiredXpForNextLevel() is var required && required <= currentXp)
        {
            currentXp -= required;
            LevelUp();
        }
        ST.SaveManager.SavePlayerProgressData();
        return true;
    }

    public void LevelUp()
    {
        if (StayAtLastLevel())
            return;
        playerLevel++;
        Celebrate();
        OnPlayerLevelUp.Raise(playerLevel);
        ST.GameplayManager.player.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
        UpdateLevelRewardStats();
    }

    /// <summary>Replaces the bonuses of the previous level with those of the current one.</summary>
    public void UpdateLevelRewardStats()
    {
        int levels = playerLevel - 1;
        HeroStats.SetBonus(Stat.MaxHp, levels * GameProgressConfig.PlayerLevelingSettings.MaxHpStatReward_Per_PlayerLevel, levelBonuses);
        HeroStats.SetBonus(Stat.AllDamage, levels * GameProgressConfig.PlayerLevelingSettings.DamageStatReward_Per_PlayerLevel, levelBonuses);
    }

    /// <summary>Sets the level directly. Only for tests and test accounts.</summary>
    public void SetPlayerLevel(int level)
    {
        currentXp = 0;
        playerLevel = level;
        UpdateLevelRewardStats();
        OnPlayerLevelUp.Raise(level);
        OnPlayerGainXp.Raise(0);
    }

    /// <summary>Not used by the game.</summary>
    public void ResetPlayerLevel()
    {
        playerLevel = 1;
        currentXp = 0;
    }

    /// <summary>Updates the bonuses from the power shrines that the hero has collected.</summary>
    public void OnShrineUpdate()
    {
        HeroStats.RemoveBonuses(appliedBonuses);
        foreach (var type in ST.SaveManager.playerWorldData.CollectedShrines.Values)
            if (type == ShrineType.Power)
                foreach (var (stat, amount) in GameProgressConfig.PlayerLevelingSettings.perPowerShrineBuff)
                    HeroStats.AddBonus(stat, amount, appliedBonuses);
    }

    private void OnHeroSpawned()
    {
        UpdateLevelRewardStats();
        OnShrineUpdate();
        char_xp_multiplier_config = ST.ConfigManager.GetConfigFloat("char_xp_multiplier");
    }

    private bool StayAtLastLevel()
    {
        if (playerLevel < GameProgressConfig.PlayerLevelingSettings.maxPlayerLevel)
            return false;
        playerLevel = GameProgressConfig.PlayerLevelingSettings.maxPlayerLevel;
        currentXp = 0;
        return true;
    }

    private void Celebrate()
    {
        var result = new LevelUpResult
        {
            resultIcon = ST.UIManager.levelUpSprite,
            resultLine1 = ST.Text("power_increased"),
            resultLine2 = RewardOf(1),
            resultLine2OfLevels = RewardOf,
        };
        ST.UIManager.ShowLevelUp(
            isMastery: false,
            ST.Text("level_up"),
            ST.Text("level_x", playerLevel),
            [result]);
        ST.ContentManager.InstantiatePrefabNonAsync("PlayerLevelUp", ST.GameplayManager.player.Transform.Position)?.Destroy(CelebrationSeconds);
        ST.AudioManager.PlaySound("PlayerLevelUp");

        static string RewardOf(int levels) =>
            ContentDatabase.GetFormattedStatBonusText(
                Stat.AllDamage, levels * GameProgressConfig.PlayerLevelingSettings.DamageStatReward_Per_PlayerLevel, includeIcon: false, justValue: false)
            + ", " + ContentDatabase.GetFormattedStatBonusText(
                Stat.MaxHp, levels * GameProgressConfig.PlayerLevelingSettings.MaxHpStatReward_Per_PlayerLevel, includeIcon: false, justValue: false);
    }
}
