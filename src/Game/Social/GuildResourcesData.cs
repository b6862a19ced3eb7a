namespace Game;

/// <summary>The emblems of guilds: a ground and a sign on it, each by number.</summary>
[DataFolder("guild/emblems")]
public partial class GuildResourcesData : DataAsset
{
    public OrderedDictionary<int, Sprite> guildEmblems = [];
    public OrderedDictionary<int, Sprite> guildIcons = [];

    public int GetGuildEmblemsCount() => guildEmblems.Count;

    public int GetGuildIconsCount() => guildIcons.Count;

    /// <summary>Unknown numbers show the first one.</summary>
    public Sprite GetGuildEmblem(int index) => guildEmblems.GetValueOrDefault(index) ?? guildEmblems[0];

    /// <inheritdoc cref="GetGuildEmblem"/>
    public Sprite GetGuildIcon(int index) => guildIcons.GetValueOrDefault(index) ?? guildIcons[0];
}
