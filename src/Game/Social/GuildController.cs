namespace Game;

/// <summary>Guild state and guild raid.</summary>
[NotBuilt]
public partial class GuildController : Component
{
    /// <summary>The guild of the player status has changed.</summary>
    [NotBuilt]
    public void OnGuildDataUpdateHandler() => NotBuilt.Report();

    /// <summary>The last raid that the server told of.</summary>
    [NotAuthored] public GuildRaidInfoData? activeGuildRaidInfo;

    /// <summary>The hero stands in the raid's arena.</summary>
    [NotBuilt]
    public void JoinGuildRaidClient() => NotBuilt.Report();

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalClanHeroPowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}
