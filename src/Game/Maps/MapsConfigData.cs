namespace Game;

/// <summary>How each kind of object is shown on the maps.</summary>
[DataFolder("maps")]
public sealed class MapsConfigData : DataAsset
{
    /// <summary>Must contain an entry for every kind of object.</summary>
    public OrderedDictionary<MapPoiType, MapPoiPresentation> poiPresentations = [];

    public MapPoiPresentation? GetPoiPresentation(MapPoiType poiType) => poiPresentations.GetValueOrDefault(poiType);
}

public sealed class MapPoiPresentation
{
    public Sprite? iconSprite;

    /// <summary>Shown while the object is used up. If it is null, the icon doesn't change.</summary>
    public Sprite? depletedIconSprite;

    public float iconScale = 1;
    public Color iconColor = Color.White;

    /// <summary>Whether the icon stays at the edge of the map while its object is outside the view.</summary>
    public bool stickToEdge;

    public bool aboveFog;

    /// <summary>Text key of the name of this kind of object.</summary>
    public string localizationKey = "";
}
