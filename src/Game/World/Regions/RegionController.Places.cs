using System.Numerics;

namespace Game;

// Finds regions by position, ID and name.
public partial class RegionController
{
    private const string Unknown = "region_name_unknown";

    private static string GetLocalized(string key) => ST.GetLocalizedString(LocalizationTable.Regions, key);

    private IEnumerable<Region> AllRegions => regionsData?.worlds.SelectMany(world => world.regions) ?? [];

    /// <summary>Returns whether a point is in a region or on its border.</summary>
    public bool IsPositionInRegion(Region region, Vector3 point)
    {
        var corners = region.regionPoints;
        bool isInside = false;
        for (int i = 0; i < corners.Count; i++)
        {
            Vector3 a = corners[i].position, b = corners[(i + 1) % corners.Count].position;
            if (IsPointInLine(point, a, b))
                return true;
            if (point.Z < a.Z != point.Z < b.Z && point.X < a.X + (point.Z - a.Z) * (b.X - a.X) / (b.Z - a.Z))
                isInside = !isInside;
        }
        return isInside;
    }

    /// <summary>Returns whether a point is on the line between two others, seen from above.</summary>
    public bool IsPointInLine(Vector3 point, Vector3 lineStart, Vector3 lineEnd)
    {
        Vector2 line = new(lineEnd.X - lineStart.X, lineEnd.Z - lineStart.Z), offset = new(point.X - lineStart.X, point.Z - lineStart.Z);
        if (Math.Abs(offset.Y * line.X - offset.X * line.Y) > float.Epsilon)
            return false;
        float projection = Vector2.Dot(offset, line);
        return projection >= 0 && projection <= line.LengthSquared();
    }

    public Region? GetPlayerRegion(World? world) => player.Alive() ? RegionAt(world, player.Transform.Position) : null;

    private Region? RegionAt(World? world, Vector3 position)
    {
        if (world is not null)
            foreach (var region in world.regions)
                if (IsPositionInRegion(region, position))
                    return region;
        return null;
    }

    public string GetPlayerRegionID() => ST.GameplayManager.Rules.region ?? currentRegion?.id ?? DEFAULT_REGION_ID;

    public string GetPlayerRegionName() =>
        ST.GameplayManager.ActiveMode?.Title ?? (currentRegion is { } region ? GetLocalizedRegionName(region) : GetLocalizedWorldName(currentWorld));

    public string GetLocalizedRegionName(Region? region) => GetLocalized(region?.regionNameKey ?? Unknown);

    public string GetLocalizedWorldName(World? world) => GetLocalized(world?.worldNameKey ?? Unknown);

    /// <param name="worldIndex">World number, from 1.</param>
    public string GetLocalizedWorldName(int worldIndex) => worldIndex < 1 ? GetLocalized(Unknown) : GetLocalizedWorldName(regionsData!.worlds[worldIndex - 1]);

    /// <summary>
    /// Not used by the game: returns the name of the region at a position in the current world, or a general name if there is no region. Null without region
    /// data.
    /// </summary>
    public string? GetRegionNameForPosition(Vector3 point)
    {
        if (regionsData is null)
            return null;
        var region = RegionAt(regionsData.worlds[ST.GameplayManager.GetWorldLevel() - 1], point);
        return region is null ? GetLocalized("world_name_eternal_lands") : GetLocalizedRegionName(region);
    }

    public string? GetRandomGrindRegionId()
    {
        string[] ids = [.. AllRegions.Where(region => region.isGrindingRegion).Select(region => region.id)];
        return ids.Length == 0 ? null : Rng.Pick(ids);
    }

    public string? GetRegionNameById(string id) =>
        regionsData is null || string.IsNullOrEmpty(id) ? null : GetLocalizedRegionName(GetRegionDataByStringId(id));

    public Region? GetRegionDataByStringId(string id) => string.IsNullOrEmpty(id) ? null : AllRegions.FirstOrDefault(region => region.id == id);

    public Region? GetRegionDataByEnumId(RegionId id) => AllRegions.FirstOrDefault(region => region.regionId == id);

    /// <summary>Not used by the game.</summary>
    /// <param name="id">Name of the enum member.</param>
    public Region? GetRegionDataByEnumIdAsString(string id) => AllRegions.FirstOrDefault(region => region.regionId.ToString() == id);
}
