namespace Game;

// The raid is the guild's own mode.
public partial class GuildController : IGameMode
{
    public string Title => ST.Text("clan_raid");

    /// <summary>The raid names itself beside the fight.</summary>
    public bool HasBanner => false;
}
