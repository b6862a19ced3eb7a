using System.Numerics;

namespace Game;

/// <summary>The lands of all worlds.</summary>
[DataFolder("regions")]
public sealed class RegionsData : DataAsset
{
    /// <summary>By world level, from 1.</summary>
    public List<World> worlds = [];
}

public sealed class World
{
    public string id = Guid.NewGuid().ToString();
    public string worldNameTemplate = "New World";

    /// <summary>In the texts of the regions.</summary>
    public string worldNameKey = "";

    /// <summary>Where two overlap, the first counts.</summary>
    public List<Region> regions = [];
}

public sealed class Region
{
    /// <summary>Saves and packets name the region by it.</summary>
    public string id = Guid.NewGuid().ToString();

    public RegionId regionId;
    public string nameTemplate = "New Region";
    public string regionNameKey = "";

    /// <summary>The corners of its outline, in order.</summary>
    public List<RegionPoint> regionPoints = [];

    /// <summary>Guild bounties may send players here.</summary>
    public bool isGrindingRegion;
}

public sealed class RegionPoint
{
    /// <summary>Its height plays no part.</summary>
    public Vector3 position;
}
