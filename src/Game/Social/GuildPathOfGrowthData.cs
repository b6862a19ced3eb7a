namespace Game;

/// <summary>What a guild wins with its levels.</summary>
[DataFolder("guild/growth")]
public partial class GuildPathOfGrowthData : DataAsset
{
    /// <summary>By guild level.</summary>
    public OrderedDictionary<int, GuildStatBonusPresentation> statBonuses = [];

    /// <inheritdoc cref="statBonuses"/>
    public OrderedDictionary<int, GuildFeaturePresentation> features = [];

    public OrderedDictionary<int, GuildStatBonusPresentation> GetStatBonuses() => statBonuses;

    public OrderedDictionary<int, GuildFeaturePresentation> GetFeatures() => features;

    public sealed class GuildStatBonusPresentation
    {
        public GuildStatBonus[] bonuses = [];
        public Sprite icon = Sprite.Icon("Star");

        /// <summary>In the texts of guilds.</summary>
        public string nameLocaleKey = "";

        /// <summary>The number behind the name.</summary>
        public int tier;
    }

    public sealed class GuildFeaturePresentation
    {
        public Sprite icon = Sprite.Icon("Star");

        /// <inheritdoc cref="GuildStatBonusPresentation.nameLocaleKey"/>
        public string nameLocaleKey = "";

        public string descriptionLocaleKey = "";
        public int tier;
    }

    public sealed class GuildStatBonus
    {
        public Stat type;
        public float value;
    }
}
