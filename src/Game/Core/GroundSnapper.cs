using System.Numerics;

namespace Game;

/// <summary>Not used by the game: stores how an object is placed on the ground.</summary>
public sealed class GroundSnapper : Component
{
    public Vector3 offset = new(0, 0.075f, 0);
    public string childSearchTag = "";
}
