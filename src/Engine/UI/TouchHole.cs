using System.Numerics;

namespace Engine;

/// <summary>Touches reach what is behind through a round hole that can grow.</summary>
public sealed class TouchHole : Component, ITouchFilter
{
    /// <summary>Centre on the screen, in pixels.</summary>
    [NotAuthored]
    public Vector2 Center { get; set; }

    /// <summary>In pixels; 0 = closed.</summary>
    [NotAuthored]
    public float Radius { get; set; }

    public bool TakesTouch(Vector2 screenPoint) => Vector2.Distance(screenPoint, Center) > Radius;
}
