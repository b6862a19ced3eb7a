namespace Game;

/// <summary>A look at another guild.</summary>
[NotBuilt]
public partial class GuildInspectPanel : Component
{
    [NotBuilt]
    public void InspectGuild(string guildId) => NotBuilt.Report();
}
