namespace Game;

/// <summary>How each kind of point looks on the map.</summary>
[DataFolder("maps")]
public sealed class MapsConfigData : DataAsset
{
    /// <summary>One for every kind.</summary>
    public OrderedDictionary<MapPoiType, MapPoiPresentation> poiPresentations = [];

    public MapPoiPresentation? GetPoiPresentation(MapPoiType poiType) => poiPresentations.GetValueOrDefault(poiType);
}

public sealed class MapPoiPresentation
{
    public Sprite? iconSprite;

    /// <summary>While the point is used up.</summary>
    public Sprite? depletedIconSprite;

    public float iconScale = 1;
    public Color iconColor = Color.White;

    /// <summary>The icon waits at the edge while its point lies outside the view.</summary>
    public bool stickToEdge;

    public bool aboveFog;

    /// <summary>Name of the kind.</summary>
    public string localizationKey = "";
}
