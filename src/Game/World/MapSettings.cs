namespace Game;

/// <summary>What differs between the two maps.</summary>
public static class MapSettings
{
    /// <param name="iconSize">At zoom 1.</param>
    /// <param name="fontSize">As a share of the icon's size.</param>
    /// <param name="edgePadding">Icons at the edge stand so far inside.</param>
    /// <param name="extraViewPadding">Icons stay in sight so far beyond it.</param>
    /// <param name="zoomPrefKey">Under which this device remembers the zoom.</param>
    public sealed record Settings(
        float iconSize, float fontSize, float minZoom, float maxZoom, float defaultZoom, float edgePadding, float extraViewPadding, string zoomPrefKey);

    private static readonly Settings minimap = new(20, 0.5f, 1, 14, 10, 20, 35, "MinimapZoom");
    private static readonly Settings worldMap = new(50, 0.6f, 0.5f, 3, 1, 0, 0, "WorldmapZoom2");

    public static Settings GetMapSettings(MapType type) => type == MapType.WorldMap ? worldMap : minimap;
}
