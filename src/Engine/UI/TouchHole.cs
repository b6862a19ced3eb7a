using System.Numerics;

namespace Engine;

/// <summary>Lets clicks pass through a round hole, whose size can change.</summary>
public sealed class TouchHole : Component, ITouchFilter
{
    /// <summary>Center of the hole in screen pixels.</summary>
    [NotAuthored]
    public Vector2 Center { get; set; }

    /// <summary>Radius of the hole in screen pixels, or 0 if it is closed.</summary>
    [NotAuthored]
    public float Radius { get; set; }

    public bool TakesTouch(Vector2 screenPoint) => Vector2.Distance(screenPoint, Center) > Radius;
}
