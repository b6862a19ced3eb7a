namespace Game;

/// <summary>One kind of point, to be shown or not.</summary>
public partial class MapPoiToggle : Component
{
    public Toggle toggle = null!;
    public Image icon = null!;
    public Label text = null!;
}
