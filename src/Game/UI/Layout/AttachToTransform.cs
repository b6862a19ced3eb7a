using System.Numerics;

namespace Game;

/// <summary>Not used by the game: keeps its object at a fixed offset from another one.</summary>
public sealed class AttachToTransform : Component
{
    [NotAuthored] public Transform? attachTo;
    [NotAuthored] public Vector3 offset;

    protected override void Frame()
    {
        if (attachTo.Alive())
            Transform.Position = attachTo.Position + offset;
    }
}
