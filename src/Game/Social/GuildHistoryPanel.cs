namespace Game;

/// <summary>What happened in the guild.</summary>
[NotBuilt]
public partial class GuildHistoryPanel : Component
{
    [NotBuilt]
    public void SetData(GuildHistoryData data) => NotBuilt.Report();
}
