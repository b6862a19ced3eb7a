namespace Game;

/// <summary>An owned building, as the save keeps it.</summary>
[NotBuilt]
public partial class BuildingData
{
    /// <summary>0 until it is built.</summary>
    public int level;
}
