namespace Game;

/// <summary>The guild's window.</summary>
[NotBuilt]
public partial class GuildPanelController : Component
{
    public CanvasGroup? generalCanvasGroup;
}
