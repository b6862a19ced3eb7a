namespace Game;

/// <summary>An owned mount, as the save keeps it.</summary>
public class MountProgressData(SecureInt level, SecureEnum<ItemRank> rank)
{
    public SecureInt level = level;
    public SecureEnum<ItemRank> rank = rank;
}
