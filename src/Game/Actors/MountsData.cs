namespace Game;

/// <summary>What content says of every mount.</summary>
[DataFolder("mounts")]
public sealed class MountsData : DataAsset
{
    public OrderedDictionary<MountType, MountDefinition> mounts = [];

    public MountDefinition GetMountData(MountType mountType) => mounts[mountType];

    public OrderedDictionary<MountType, MountDefinition> GetMounts() => mounts;

    public sealed class MountDefinition
    {
        public Sprite image = Sprite.Icon("Horse");

        /// <summary>The rank in which it is won and whose colours it wears.</summary>
        public ItemRank rank;

        /// <summary>The ridden model.</summary>
        public TemplateReference prefabAsync;

        /// <summary>Percent that riding adds.</summary>
        public float speed;

        /// <summary>Its share of the hero's power at level 1.</summary>
        public int baseHeroPower;

        public AcquisitionType acquisitionType;

        /// <summary>Of mounts won in events.</summary>
        public SeasonalEventType eventType;

        public OrderedDictionary<ItemRank, ContentDatabase.ItemRankBonus> ItemRankBonus = [];
    }
}
