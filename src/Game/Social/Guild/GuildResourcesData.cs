namespace Game;

/// <summary>Backgrounds and icons for guild emblems, by ID.</summary>
[DataFolder("guild/emblems")]
public class GuildResourcesData : DataAsset
{
    public OrderedDictionary<int, Sprite> guildEmblems = [];
    public OrderedDictionary<int, Sprite> guildIcons = [];

    public int GetGuildEmblemsCount() => guildEmblems.Count;

    public int GetGuildIconsCount() => guildIcons.Count;

    /// <summary>Returns the background with the given ID, or the default one if there is none.</summary>
    public Sprite GetGuildEmblem(int index) => guildEmblems.GetValueOrDefault(index) ?? guildEmblems[0];

    /// <summary>Returns the icon with the given ID, or the default one if there is none.</summary>
    public Sprite GetGuildIcon(int index) => guildIcons.GetValueOrDefault(index) ?? guildIcons[0];
}
