namespace Game;

// The raid is the guild's own mode.
public partial class GuildController : IGameMode
{
    public GameMode Kind => GameMode.ClanRaid;

    public string Title => ST.Text("clan_raid");

    public ST.AssetLoadType Assets => ST.AssetLoadType.ClanRaid;

    public Trip TripToRaid() =>
        new("ClanRaid", [GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType((int)(activeGuildRaidInfo?.RaidStatus?.Level ?? 1))]);

    public Task<bool> Arrive()
    {
        if (RaidToEnter() is null)
        {
            attemptingToJoinRaid = false;
            return Task.FromResult(false);
        }
        JoinGuildRaidClient();
        // Until the countdown is over.
        Hub.player.HoldBody(Hub.player, true);
        Hub.LandAt(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos, isHeroic: false);
        Hub.ForceUpdateGraph();
        return Task.FromResult(true);
    }

    // What differs in play.

    /// <summary>The world's.</summary>
    public string Music => Hub.GetWorldSceneName();

    public bool IsEasy => true;
}
