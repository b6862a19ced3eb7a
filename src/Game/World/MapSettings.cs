namespace Game;

/// <summary>Settings in which the two maps differ.</summary>
public static class MapSettings
{
    /// <param name="iconSize">Size of icons at zoom 1.</param>
    /// <param name="fontSize">Font size as a share of the icon size.</param>
    /// <param name="edgePadding">Distance from the edge at which icons are shown if their objects are farther away.</param>
    /// <param name="extraViewPadding">Additional distance toward the edge within which icons keep their actual position.</param>
    /// <param name="zoomPrefKey">Key under which the device stores the zoom.</param>
    public sealed record Settings(
        float iconSize, float fontSize, float minZoom, float maxZoom, float defaultZoom, float edgePadding, float extraViewPadding, string zoomPrefKey);

    private static readonly Settings minimap = new(20, 0.5f, 1, 14, 10, 20, 35, "MinimapZoom");
    private static readonly Settings worldMap = new(50, 0.6f, 0.5f, 3, 1, 0, 0, "WorldmapZoom2");

    public static Settings GetMapSettings(MapType type) => type == MapType.WorldMap ? worldMap : minimap;
}
