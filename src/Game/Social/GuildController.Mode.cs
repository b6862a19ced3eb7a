namespace Game;

// The raid is the guild's own mode.
public partial class GuildController : IGameMode
{
    public string Title => ST.Text("clan_raid");
}
