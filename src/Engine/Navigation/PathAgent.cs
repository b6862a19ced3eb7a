using System.Numerics;

namespace Engine;

/// <summary>Walks its object to a destination around what the grid marks as blocked. Drives the object's body if it has one.</summary>
public sealed class PathAgent : Component
{
    /// <summary>Off: stands still and keeps its path.</summary>
    public bool MayMove { get; set; } = true;

    /// <summary>Units per second.</summary>
    public float MaxSpeed { get; set; } = 3;

    /// <summary>Degrees per second; 0 leaves the turn to others.</summary>
    public float TurnSpeed { get; set; } = 360;

    /// <summary>Counts as arrived this far from the end of the path.</summary>
    public float StopDistance { get; set; } = 0.5f;

    [NotAuthored] public Vector3 Destination { get; set; }

    /// <summary>True once the end of the present path is reached.</summary>
    public bool Arrived { get; private set; }

    /// <summary>Where the present path ends: the destination, or the nearest point that can be reached.</summary>
    public Vector3 PathEnd { get; private set; }

    /// <summary>Moves the object at once and forgets the path.</summary>
    public void Teleport(Vector3 position) => Transform.Position = position;
}
