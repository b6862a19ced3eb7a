using System.Numerics;

namespace Game;

/// <summary>An entry of the Book of Places.</summary>
public class TeleportData
{
    /// <summary>Index of the slot, counted across all pages.</summary>
    public int Id { get; set; }

    public string? Name { get; set; }

    public int WorldId { get; set; }

    public Vector3 Position { get; set; }
}
