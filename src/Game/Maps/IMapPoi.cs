namespace Game;

/// <summary>
/// An object in the world that has an icon on the map. It registers itself with the <see cref="MapManager"/>. While it is inactive, its icon is hidden.
/// </summary>
public interface IMapPoi
{
    /// <summary>Not used by the game.</summary>
    string GetPoiUid();

    void RegisterPoi();

    /// <summary>Returns what the icon shows, or null to leave it unchanged.</summary>
    PoiStatus? GetPoiStatus();

    Transform transform { get; }

    /// <summary>
    /// The last icon created for the object. When the status of the object changes, call the icon's <see cref="MapPOI.ForcedUpdatePoiStatus"/>.
    /// </summary>
    MapPOI? bindedMapPOI { get; set; }
}

/// <param name="isDepleted">Whether the object is used up for now.</param>
/// <param name="timeLeftSeconds">Seconds until the object is available again, or 0 to show no time.</param>
/// <param name="text">Shown above the time.</param>
public readonly record struct PoiStatus(bool isDepleted, int timeLeftSeconds, string text);
