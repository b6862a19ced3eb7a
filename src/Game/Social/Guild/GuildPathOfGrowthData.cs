namespace Game;

/// <summary>Stat bonuses and features that a guild gets at certain levels.</summary>
[DataFolder("guild/growth")]
public class GuildPathOfGrowthData : DataAsset
{
    /// <summary>Stat bonuses, by guild level.</summary>
    public OrderedDictionary<int, GuildStatBonusPresentation> statBonuses = [];

    /// <summary>Unlocked features, by guild level.</summary>
    public OrderedDictionary<int, GuildFeaturePresentation> features = [];

    public OrderedDictionary<int, GuildStatBonusPresentation> GetStatBonuses() => statBonuses;

    public OrderedDictionary<int, GuildFeaturePresentation> GetFeatures() => features;

    public sealed class GuildStatBonusPresentation
    {
        public GuildStatBonus[] bonuses = [];
        public Sprite icon = Sprite.Icon("Star");

        /// <summary>Key in the guild's text table.</summary>
        public string nameLocaleKey = "";

        /// <summary>Number that is shown after the name.</summary>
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
