namespace Engine;

/// <summary>Grids of walkable nodes and the agents that follow paths on them.</summary>
public static partial class Navigation
{
    /// <summary>Agents keep out of each other's way.</summary>
    public static bool Avoidance { get; set; } = true;

    internal static void Step() { }
}
