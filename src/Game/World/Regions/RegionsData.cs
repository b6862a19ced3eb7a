using System.Numerics;

namespace Game;

/// <summary>The regions of all worlds.</summary>
[DataFolder("regions")]
public sealed class RegionsData : DataAsset
{
    /// <summary>Sorted by world number, from 1.</summary>
    public List<World> worlds = [];
}

public sealed class World
{
    // Not used by the game.
    public string id = Guid.NewGuid().ToString();
    public string worldNameTemplate = "New World";

    /// <summary>Key in the localization table of the regions.</summary>
    public string worldNameKey = "";

    /// <summary>If regions overlap, the first one counts.</summary>
    public List<Region> regions = [];
}

public sealed class Region
{
    /// <summary>Identifies the region in saves and packets.</summary>
    public string id = Guid.NewGuid().ToString();

    public RegionId regionId;

    /// <summary>Not used by the game.</summary>
    public string nameTemplate = "New Region";
    public string regionNameKey = "";

    /// <summary>Corners of the border, in order.</summary>
    public List<RegionPoint> regionPoints = [];

    /// <summary>Whether guild bounties can send players to this region.</summary>
    public bool isGrindingRegion;
}

public sealed class RegionPoint
{
    /// <summary>The height (y) has no effect.</summary>
    public Vector3 position;
}
