using System.Numerics;

namespace Game;

/// <summary>How a thing is to stand on the ground, for those who build scenes.</summary>
public sealed class GroundSnapper : Component
{
    public Vector3 offset = new(0, 0.075f, 0);
    public string childSearchTag = "";
}
