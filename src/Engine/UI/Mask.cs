namespace Engine;

/// <summary>Hides the parts of its children that are outside its rectangle. Clicks outside are ignored as well.</summary>
public sealed class Mask : Component
{
    /// <summary>Corner radius in units. Large values make the mask round.</summary>
    public float Radius { get; set; }

    public RectTransform Rect => (RectTransform)Transform;
}
