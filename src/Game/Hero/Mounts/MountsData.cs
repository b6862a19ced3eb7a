namespace Game;

/// <summary>Data for all mounts.</summary>
[DataFolder("mounts")]
public sealed class MountsData : DataAsset
{
    public OrderedDictionary<MountType, MountDefinition> mounts = [];

    protected override void Loaded()
    {
        foreach (var (type, mount) in mounts)
            mount.image ??= Sprite.OfModel(type.ToString());
    }

    public MountDefinition GetMountData(MountType mountType) => mounts[mountType];

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<MountType, MountDefinition> GetMounts() => mounts;

    public sealed class MountDefinition
    {
        /// <summary>Picture of the mount. By default, it shows the model that has the mount's name.</summary>
        public Sprite image = null!;

        /// <summary>Rank that the mount has when the player gets it.</summary>
        public ItemRank rank;

        /// <summary>Template of the mount that the hero rides.</summary>
        public TemplateReference prefabAsync;

        /// <summary>Movement speed bonus for the rider, in percent.</summary>
        public float speed;

        /// <summary>Hero power that the mount gives at level 1, before the bonuses for its rank.</summary>
        public int baseHeroPower;

        public AcquisitionType acquisitionType;

        /// <summary>The event in which the mount can be won. Only used for mounts from events.</summary>
        public SeasonalEventType eventType;

        public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonus = [];
    }
}
