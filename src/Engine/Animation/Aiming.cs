using System.Numerics;

namespace Engine;

/// <summary>Base class for components that rotate one bone after the clips have been applied. The skeleton is on the same object or a parent.</summary>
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

    /// <summary>Returns the bone's rotation, given its position and the rotation from the clips. All are in the skeleton's space.</summary>
    internal abstract Quaternion GetRotation(Skeleton skeleton, Vector3 position, Quaternion rotation);
}

/// <summary>Scales the weight of all <see cref="AimConstraint"/> components on its object and the object's descendants.</summary>
public sealed class AimRig : Component
{
    /// <summary>Factor (0 to 1) for the weight of each constraint.</summary>
    public float Weight { get; set; } = 1;
}

/// <summary>Points a limb at a target.</summary>
public sealed class AimConstraint : BoneConstraint
{
    private AimRig? rig;

    /// <summary>The target, or null to leave the limb as the clips move it.</summary>
    public Transform? Source { get; set; }

    /// <summary>
    /// Fraction (0 to 1) of the rotation that is applied. Also matters while the limb isn't visible, because weapons only fire above a certain weight.
    /// </summary>
    public float Weight { get; set; }

    /// <summary>Additional rotation in degrees, such as a recoil.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>Direction of the limb in the rest pose. Arms hang down.</summary>
    public Vector3 Axis { get; set; } = -Vector3.UnitY;

    /// <summary>Current direction of the limb in the world.</summary>
    public Vector3 Forward => Skeleton is { } s && BoneIndex >= 0 ? Vector3.Transform(Axis, s.RotationOf(BoneIndex)) : Transform.Forward;

    internal override Quaternion GetRotation(Skeleton skeleton, Vector3 position, Quaternion rotation)
    {
        rig ??= GetInParents<AimRig>();
        float weight = Weight * (rig.Alive() ? rig.Weight : 1);
        if (weight <= 0 || !Source.Alive())
            return rotation;
        var target = Rotations.Between(Vector3.Transform(Axis, rotation), skeleton.Transform.InversePoint(Source.Position) - position);
        return Rotations.Slerp(Quaternion.Identity, Rotations.FromEuler(Offset) * target, weight) * rotation;
    }
}

/// <summary>Turns the head toward a target, as far as a neck can turn. The head looks ahead again when the target is behind the body.</summary>
public sealed class HeadLook : BoneConstraint
{
    private const float MaxAngle = 70;

    /// <summary>Rate per second at which the rest of a turn decreases. Otherwise the head would jump when the target or the strength changes.</summary>
    private const float EaseRate = 12;

    /// <summary>Current difference from the clips.</summary>
    private Quaternion addedRotation = Quaternion.Identity;

    public HeadLook() => Bone = "Head";

    public Transform? Target { get; set; }

    /// <summary>Percentage of the rotation that is applied.</summary>
    public float Strength { get; set; } = 100;

    internal override Quaternion GetRotation(Skeleton skeleton, Vector3 position, Quaternion rotation)
    {
        var target = Quaternion.Identity;
        if (Strength > 0 && Target.Alive())
        {
            var look = Rotations.Between(Vector3.Transform(Vector3.UnitZ, rotation), skeleton.Transform.InversePoint(Target.Position) - position);
            float angle = MathF.Min(MaxAngle, 180 - Rotations.Angle(Quaternion.Identity, look));
            target = Rotations.Slerp(Quaternion.Identity, Rotations.Towards(Quaternion.Identity, look, angle), Strength / 100);
        }
        addedRotation = Rotations.Slerp(addedRotation, target, 1 - MathF.Exp(-EaseRate * Time.Step));
        return addedRotation * rotation;
    }
}
