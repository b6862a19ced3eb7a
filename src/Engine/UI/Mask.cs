namespace Engine;

/// <summary>Shows what lies below only inside this rectangle, for the eye and for touches.</summary>
public sealed class Mask : Component
{
    /// <summary>Corner radius in units; large values give a round mask.</summary>
    public float Radius { get; set; }

    public RectTransform Rect => (RectTransform)Transform;
}
