namespace Game;

public partial class GuildController : IGameMode
{
    public GameMode Kind => GameMode.ClanRaid;

    public string Title => ST.Text("clan_raid");

    public ST.AssetLoadType Assets => ST.AssetLoadType.ClanRaid;

    public PreparedRun PrepareRaid() =>
        new("ClanRaid", [GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType((int)(activeGuildRaidInfo?.RaidStatus?.Level ?? 1))]);

    public Task<bool> Arrive()
    {
        if (RaidToEnter() is null)
        {
            attemptingToJoinRaid = false;
            return Task.FromResult(false);
        }
        JoinGuildRaidClient();
        // OnReady releases the hero after the countdown.
        Hub.player.HoldBody(Hub.player, true);
        Hub.LandAt(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos, isHeroic: false);
        Hub.ForceUpdateGraph();
        return Task.FromResult(true);
    }

    /// <summary>The music of the current world.</summary>
    public string Music => Hub.GetWorldSceneName();

    public bool IsEasy => true;
}
