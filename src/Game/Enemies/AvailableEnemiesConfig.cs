using Newtonsoft.Json;

namespace Game;

/// <summary>Icon, color and template of each enemy type.</summary>
[DataFolder("enemies")]
public sealed class AvailableEnemiesConfig : DataAsset
{
    [JsonProperty("enemies")] private readonly OrderedDictionary<EnemyType, EnemyLook> looks = [];

    [JsonIgnore] public readonly OrderedDictionary<EnemyType, string> enemyImageKeys = [];
    [JsonIgnore] public readonly OrderedDictionary<EnemyType, Color> enemyColorTheme = [];
    [JsonIgnore] public readonly OrderedDictionary<EnemyType, TemplateReference> addressableEnemies = [];

    protected override void Loaded()
    {
        foreach (var (type, look) in looks)
        {
            enemyImageKeys[type] = look.icon;
            enemyColorTheme[type] = look.color;
            addressableEnemies[type] = new(look.template ?? type.ToString());
        }
    }

    /// <param name="template">Template key, or null to use the name of the type.</param>
    private sealed record EnemyLook(string icon, Color color, string? template = null);
}
