using System.Numerics;

namespace Engine;

/// <summary>Makes its object follow a bone or a socket of the skeleton on a parent object.</summary>
public sealed class Socket : Component
{
    public string Bone { get; set; } = "";

    internal ModelData? Found;
    internal (int Bone, Vector3 At, Quaternion Rotation) Place;

    protected override void Activated() => GetInParents<Skeleton>()?.Bind(this);

    protected override void Destroyed() => GetInParents<Skeleton>()?.Unbind(this);
}
