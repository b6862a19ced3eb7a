using System.Numerics;

namespace Game;

/// <summary>Makes a danger zone follow an object.</summary>
public class DangerZoneSnapper : Component
{
    [NotAuthored] public Transform? snapTarget;

    /// <summary>Whether the danger zone follows its target. Otherwise it stays where it is.</summary>
    [NotAuthored] public bool isReady;

    [NotAuthored] public Vector3 snapOffset;

    public void SnapTo(Transform target)
    {
        snapTarget = target;
        isReady = true;
    }

    public void SetOffset(Vector3 offset) => snapOffset = offset;

    protected override void Frame()
    {
        if (!isReady)
            return;
        if (snapTarget.Alive())
            Transform.Position = snapTarget.Position + snapOffset;
        else
            isReady = false;
    }
}
