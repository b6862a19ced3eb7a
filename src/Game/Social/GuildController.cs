namespace Game;

/// <summary>Guild state and guild raid.</summary>
[NotBuilt]
public partial class GuildController : Component
{
}
