namespace Game;

/// <summary>Contains the settings of the minimap and of the world map.</summary>
public static class MapSettings
{
    /// <param name="iconSize">Size of icons at zoom 1.</param>
    /// <param name="fontSize">Font size as a fraction of the icon size.</param>
    /// <param name="edgePadding">Distance from the edge of the map at which icons stay if their objects are outside the view.</param>
    /// <param name="extraViewPadding">
    /// Icons keep their actual position until they are this much closer to the edge than <paramref name="edgePadding"/>. A higher value also allows icons
    /// beyond the edge.
    /// </param>
    /// <param name="zoomPrefKey">Key under which the device stores the zoom.</param>
    public sealed record Settings(
        float iconSize, float fontSize, float minZoom, float maxZoom, float defaultZoom, float edgePadding, float extraViewPadding, string zoomPrefKey);

    private static readonly Settings minimap = new(20, 0.5f, 1, 14, 10, 20, 35, "MinimapZoom");
    private static readonly Settings worldMap = new(50, 0.6f, 0.5f, 3, 1, 0, 0, "WorldmapZoom2");

    public static Settings GetMapSettings(MapType type) => type == MapType.WorldMap ? worldMap : minimap;
}
