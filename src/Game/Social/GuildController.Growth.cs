namespace Game;

// The guild's levels give its members stat bonuses.
public partial class GuildController
{
    /// <summary>Bonuses currently applied to the hero. Stored so that they can be removed later.</summary>
    private readonly OrderedDictionary<Stat, float> appliedPathOfGrowthBuffs = [];
    private bool pathOfGrowthBuffsApplied;

    public GuildPathOfGrowthData pathOfGrowthData => Data.Single<GuildPathOfGrowthData>();

    public GuildPathOfGrowthData GetPathOfGrowthData() => pathOfGrowthData;

    /// <summary>Applies the bonuses of all levels that the guild has reached. Each of them also requires a minimum hero level.</summary>
    public void ApplyPathOfGrowthBuffs()
    {
        if (pathOfGrowthBuffsApplied)
            return;
        if (_playerGuildData is not { } guild)
        {
            RemovePathOfGrowthBuffs();
            return;
        }
        int heroLevel = Hub.playerLevelController.playerLevel;
        foreach (var (level, presentation) in pathOfGrowthData.statBonuses)
        {
            if (guild.GuildProgress.Level < level || heroLevel < level * GameProgressConfig.GuildSettings.requiredPlayerLevelForPathOfGrowthMultiplier)
                continue;
            foreach (var bonus in presentation.bonuses)
            {
                Hub.player.stats.AddStat(bonus.type, bonus.value);
                appliedPathOfGrowthBuffs[bonus.type] = appliedPathOfGrowthBuffs.GetValueOrDefault(bonus.type) + bonus.value;
            }
        }
        pathOfGrowthBuffsApplied = true;
    }

    public void RemovePathOfGrowthBuffs()
    {
        if (!pathOfGrowthBuffsApplied)
            return;
        foreach (var (stat, total) in appliedPathOfGrowthBuffs)
            if (total > 0)
                Hub.player.stats.RemoveStat(stat, total);
        appliedPathOfGrowthBuffs.Clear();
        pathOfGrowthBuffsApplied = false;
    }

    /// <summary>Updates the hero's bonuses. Calls within the same frame are combined.</summary>
    public void ResetPathOfGrowthBuffs()
    {
        this.OnceSoon(() =>
        {
            RemovePathOfGrowthBuffs();
            ApplyPathOfGrowthBuffs();
            Hub.CalculatePlayerPower();
        });
    }

    private void OnPlayerLevelUp(int level)
    {
        if (IsPlayerInGuild())
            ResetPathOfGrowthBuffs();
    }
}
