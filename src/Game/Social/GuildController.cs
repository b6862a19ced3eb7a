namespace Game;

/// <summary>Guild state and guild raid.</summary>
[NotBuilt]
public partial class GuildController : Component
{
    /// <summary>The guild of the player status has changed.</summary>
    [NotBuilt]
    public void OnGuildDataUpdateHandler() => NotBuilt.Report();
}
