using System.Numerics;

namespace Game;

/// <summary>A place in the teleport book.</summary>
public class TeleportData
{
    /// <summary>The slot in the book, over all pages.</summary>
    public int Id { get; set; }

    public string? Name { get; set; }

    public int WorldId { get; set; }

    public Vector3 Position { get; set; }
}
