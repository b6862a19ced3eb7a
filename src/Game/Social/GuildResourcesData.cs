namespace Game;

/// <summary>The emblems of guilds.</summary>
[NotBuilt]
[DataFolder("guild")]
public partial class GuildResourcesData : DataAsset;
