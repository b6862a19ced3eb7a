namespace Game;

/// <summary>Defines the leaderboards that the server keeps.</summary>
public static class LeaderboardDataFactory
{
    private static readonly LeaderboardPeriod[] weekly = [LeaderboardPeriod.Weekly, LeaderboardPeriod.AllTime], allTime = [LeaderboardPeriod.AllTime];

    public static readonly LeaderboardData
        heroPower = Make(LeaderboardId.PlayerHeroPower, "hero_power_leaderboard_name", "HeroPower", "HeroPower", hasSpecs: false, allTime),
        bossTowerData = Make(
            LeaderboardId.PlayerBossTowerScore, "tower_leaderboard_name", "TheTowerLeaderboardIcon", "TheTowerLeaderboardIcon2", hasSpecs: true, weekly),
        provingGroundsData = Make(
            LeaderboardId.PlayerHeroicProvingGroundsScore, "proving_grounds", "proving_grounds", "proving_grounds", hasSpecs: true, weekly),
        eternalRiftData = Make(
            LeaderboardId.PlayerEternalRiftLevel, "rift_leaderboard_name", "EternalRiftLeaderboardIcon", "EternalRiftLeaderboardIcon2", hasSpecs: true, weekly),
        heroicRiftData = Make(
            LeaderboardId.PlayerHeroicEternalRiftLevel, "heroic_rift_leaderboard_name",
            "HeroicEternalRiftLeaderboardIcon", "HeroicEternalRiftLeaderboardIcon2", hasSpecs: true, weekly),
        guildRaidData = Make(
            LeaderboardId.GuildRaidLevel, "clan_raid_leaderboard_name", "ClanRaidLeaderboardIcon", "ClanRaidLeaderboardIcon2", hasSpecs: false, weekly),
        guildAttackPowerData = Make(
            LeaderboardId.GuildAttackPower, "clan_power_leaderboard_name", "ClanPowerLeaderboardIcon", "ClanPowerLeaderboardIcon2", hasSpecs: false, allTime);

    /// <summary>All leaderboards, in display order.</summary>
    public static readonly OrderedDictionary<LeaderboardId, LeaderboardData> leaderboards = new(
        new[] { heroPower, bossTowerData, provingGroundsData, eternalRiftData, heroicRiftData, guildRaidData, guildAttackPowerData }
            .Select(static data => KeyValuePair.Create(data.IdEnum, data)));

    public static string GetLeaderboardName(LeaderboardId id, LeaderboardSpec? currentLeaderboardSpec)
    {
        string name = ST.Text(leaderboards[id].NameKey);
        return currentLeaderboardSpec is { } spec ? $"{name} ({ST.MasteryManager.GetMasteryNameForSpec(spec)})" : name;
    }

    public static string GetLeaderboardScoreName(LeaderboardId id) => ST.Text(id switch
    {
        LeaderboardId.PlayerBossTowerScore => "score",
        LeaderboardId.GuildRaidLevel or LeaderboardId.PlayerEternalRiftLevel or LeaderboardId.PlayerHeroicEternalRiftLevel => "level",
        LeaderboardId.PlayerHeroPower or LeaderboardId.GuildAttackPower => "power",
        LeaderboardId.PlayerHeroicProvingGroundsScore => "wave",
        _ => throw new ArgumentOutOfRangeException(nameof(id), id, "Unknown leaderboard ID for score name."),
    });

    private static LeaderboardData Make(LeaderboardId id, string name, string icon, string smallIcon, bool hasSpecs, LeaderboardPeriod[] periods)
    {
        var data = new LeaderboardData
        {
            IdEnum = id,
            Id = id.ToString(),
            NameKey = name,
            IconKey = icon,
            IconKeySmall = smallIcon,
            Periods = [.. periods],
            Specs = [],
        };
        if (hasSpecs)
            foreach (var spec in Enum.GetValues<LeaderboardSpec>())
                data.Specs![spec] = $"{id}{spec}";
        return data;
    }
}
