namespace Game;

/// <summary>The player's mounts, as the save keeps them.</summary>
public partial class PlayerMountData
{
    /// <summary>The owned ones.</summary>
    public OrderedDictionary<MountType, MountProgressData> mountProgress = [];

    /// <summary>The one ridden last.</summary>
    public MountType? lastMountType;

    public bool isMountHiddenByChoice;
}

public class MountProgressData(SecureInt level, SecureEnum<ItemRank> rank)
{
    public SecureInt level = level;
    public SecureEnum<ItemRank> rank = rank;
}
