using System.Numerics;

namespace Engine;

/// <summary>Turns one bone of the skeleton above it after the clips have been applied.</summary>
public abstract class BoneConstraint : Component
{
    private Skeleton? skeleton;
    private ModelData? model;
    private int boneIndex;

    public string Bone { get; set; } = "";

    protected Skeleton? Skeleton => skeleton;

    internal int BoneIndex
    {
        get
        {
            if (!ReferenceEquals(model, skeleton?.Model))
            {
                model = skeleton!.Model;
                boneIndex = model!.Bones.IndexOf(Bone);
            }
            return boneIndex;
        }
    }

    protected override void Activated()
    {
        skeleton = GetInParents<Skeleton>();
        skeleton?.Bind(this);
    }

    protected override void Deactivated() => skeleton?.Unbind(this);

    /// <summary>The turn of the bone in the skeleton's space, given the one that the clips ask for.</summary>
    internal abstract Quaternion Turn(Skeleton skeleton, Vector3 place, Quaternion turn);
}

/// <summary>The weight of all aim chains below it.</summary>
public sealed class AimRig : Component
{
    /// <summary>0 to 1.</summary>
    public float Weight { get; set; } = 1;
}

/// <summary>Points a limb at something: one link of an aim chain.</summary>
public sealed class AimConstraint : BoneConstraint
{
    private AimRig? rig;

    /// <summary>What the limb points at.</summary>
    public Transform? Source { get; set; }

    /// <summary>0 to 1; weapons may fire by it, so it counts even where nobody sees the limb.</summary>
    public float Weight { get; set; }

    /// <summary>An extra turn in degrees (a recoil).</summary>
    public Vector3 Offset { get; set; }

    /// <summary>Where the limb points at rest: arms hang down.</summary>
    public Vector3 Axis { get; set; } = -Vector3.UnitY;

    /// <summary>Where the limb points now, in the world.</summary>
    public Vector3 Forward => Skeleton is { } s && BoneIndex >= 0 ? Vector3.Transform(Axis, s.RotationOf(BoneIndex)) : Transform.Forward;

    internal override Quaternion Turn(Skeleton skeleton, Vector3 place, Quaternion turn)
    {
        rig ??= GetInParents<AimRig>();
        float weight = Weight * (rig.Alive() ? rig.Weight : 1);
        if (weight <= 0 || !Source.Alive())
            return turn;
        var wanted = Rotations.Between(Vector3.Transform(Axis, turn), skeleton.Transform.InversePoint(Source.Position) - place);
        return Rotations.Slerp(Quaternion.Identity, Rotations.FromEuler(Offset) * wanted, weight) * turn;
    }
}

/// <summary>Turns the head to something, as far as a neck goes.</summary>
public sealed class HeadLook : BoneConstraint
{
    private const float FarthestTurn = 70;

    public HeadLook() => Bone = "Head";

    public Transform? Target { get; set; }

    /// <summary>0 to 100.</summary>
    public float Strength { get; set; } = 100;

    internal override Quaternion Turn(Skeleton skeleton, Vector3 place, Quaternion turn)
    {
        if (Strength <= 0 || !Target.Alive())
            return turn;
        var wanted = Rotations.Between(Vector3.Transform(Vector3.UnitZ, turn), skeleton.Transform.InversePoint(Target.Position) - place);
        return Rotations.Slerp(Quaternion.Identity, Rotations.Towards(Quaternion.Identity, wanted, FarthestTurn), Strength / 100) * turn;
    }
}
