namespace Game;

/// <summary>Something in the world with an icon on the map. It registers itself.</summary>
public interface IMapPoi
{
    string GetPoiUid();

    void RegisterPoi();

    /// <summary>What the icon shows now; none leaves it as it is.</summary>
    PoiStatus? GetPoiStatus();

    Transform transform { get; }

    /// <summary>Its icon, to be asked for a fresh look after a change.</summary>
    MapPOI? bindedMapPOI { get; set; }
}

/// <param name="isDepleted">Used up for now.</param>
/// <param name="timeLeftSeconds">Until it is there again.</param>
/// <param name="text">Above the time.</param>
public readonly record struct PoiStatus(bool isDepleted, int timeLeftSeconds, string text);
