namespace Engine;

/// <summary>Grids of walkable nodes and the agents that follow paths on them.</summary>
public static partial class Navigation
{
    internal static void Step() { }
}
