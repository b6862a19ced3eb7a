using System.Numerics;

namespace Game;

/// <summary>Stores how an object is placed on the ground. Only used while building scenes.</summary>
public sealed class GroundSnapper : Component
{
    public Vector3 offset = new(0, 0.075f, 0);
    public string childSearchTag = "";
}
