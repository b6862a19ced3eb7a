namespace Game;

// The guild's levels give its members stat bonuses.
public partial class GuildController
{
    private readonly OrderedDictionary<Stat, float> appliedPathOfGrowthBuffs = [];

    public GuildPathOfGrowthData pathOfGrowthData => Data.Single<GuildPathOfGrowthData>();

    public GuildPathOfGrowthData GetPathOfGrowthData() => pathOfGrowthData;

    /// <summary>Applies the bonuses of all levels that the guild has reached. Each of them also requires a minimum hero level.</summary>
    public void ApplyPathOfGrowthBuffs()
    {
        RemovePathOfGrowthBuffs();
        if (_playerGuildData is not { } guild)
            return;
        int heroLevel = Hub.playerLevelController.playerLevel;
        foreach (var (level, presentation) in pathOfGrowthData.statBonuses)
        {
            if (guild.GuildProgress.Level < level || heroLevel < level * GameProgressConfig.GuildSettings.requiredPlayerLevelForPathOfGrowthMultiplier)
                continue;
            foreach (var bonus in presentation.bonuses)
                Hub.player.stats.AddBonus(bonus.type, bonus.value, appliedPathOfGrowthBuffs);
        }
    }

    public void RemovePathOfGrowthBuffs() => Hub.player.OrNull()?.stats.RemoveBonuses(appliedPathOfGrowthBuffs);

    /// <summary>Updates the hero's bonuses. Calls within the same frame are combined.</summary>
    public void ResetPathOfGrowthBuffs()
    {
        this.OnceSoon(() =>
        {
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
