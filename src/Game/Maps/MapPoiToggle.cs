namespace Game;

/// <summary>A switch in the map settings that shows or hides one kind of icon.</summary>
public class MapPoiToggle : Component
{
    public Toggle toggle = null!;
    public Image icon = null!;
    public Label text = null!;
}
