using System.Numerics;

namespace Game;

/// <summary>Makes an effect follow an object without being its child.</summary>
public sealed class Snapper
{
    public Transform? transform;

    /// <summary>The object to follow, or null for the owner of the abilities.</summary>
    public Transform? snapTo;

    public Vector3 offset;

    /// <summary>Additional offset along the effect's forward direction.</summary>
    public float backOffset;

    /// <summary>Whether the effect is destroyed when the followed object is gone.</summary>
    public bool destroySelf;

    /// <summary>Whether the effect also follows the object's rotation.</summary>
    public bool matchRotate;

    /// <summary>Whether the effect catches up smoothly instead of immediately.</summary>
    public bool isLerpPosition;

    /// <summary>How quickly the effect catches up if it does so smoothly. Higher values are faster.</summary>
    public float lerpSpeed = 8;
}

public partial class TalentAbilities
{
    private const float RotationSpeed = 10;

    public readonly List<Snapper> activeSnappers = [];

    private void MoveSnappers()
    {
        for (int i = activeSnappers.Count - 1; i >= 0; i--)
        {
            var snapper = activeSnappers[i];
            if (snapper.destroySelf && !(snapper.snapTo.Alive() && snapper.transform.Alive()))
            {
                activeSnappers.RemoveAt(i);
                DestroyEffect(snapper.transform);
            }
            // The followed object is gone. Leave the effect at its last position.
            else if (snapper.snapTo is { IsDestroyed: true })
                activeSnappers.RemoveAt(i);
            else if (snapper.transform.Alive())
            {
                // Hide effects that follow the owner while he is dead.
                if (snapper.snapTo is null)
                    snapper.transform.Object.Active = !owner.isDead;
                Move(snapper, snapper.transform, snapper.snapTo ?? owner.Transform);
            }
        }
    }

    private void Move(Snapper snapper, Transform effect, Transform followTarget)
    {
        var target = followTarget.Position + snapper.offset;
        if (snapper.matchRotate)
            effect.Rotation = ownerHumanoid is { isUsingMountAnimations: true } rider
                ? Rotations.Look(rider.Forward)
                : Quaternion.Lerp(effect.Rotation, followTarget.Rotation, MathF.Min(1, Time.Step * RotationSpeed));
        target += effect.Forward * snapper.backOffset;
        if (snapper.isLerpPosition)
            target = Vector3.Lerp(effect.Position, target, Math.Clamp(Time.Step * snapper.lerpSpeed, 0, 1));
        effect.Position = target;
    }

    internal static void DestroyEffect(Transform? effect)
    {
        if (effect.Alive())
            effect.Object.Destroy();
    }
}
