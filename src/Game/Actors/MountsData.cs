namespace Game;

/// <summary>What content says of every mount.</summary>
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

    public OrderedDictionary<MountType, MountDefinition> GetMounts() => mounts;

    public sealed class MountDefinition
    {
        /// <summary>Without one it is the picture of the model with the mount's name.</summary>
        public Sprite image = null!;

        /// <summary>The rank in which it is won and whose colours it wears.</summary>
        public ItemRank rank;

        /// <summary>The ridden model.</summary>
        public TemplateReference prefabAsync;

        /// <summary>Percent that riding adds.</summary>
        public float speed;

        /// <summary>Its share of the hero's power at level 1.</summary>
        public int baseHeroPower;

        public AcquisitionType acquisitionType;

        /// <summary>For mounts that are won in an event: which one.</summary>
        public SeasonalEventType eventType;

        public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonus = [];
    }
}
