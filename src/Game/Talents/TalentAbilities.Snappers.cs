using System.Numerics;

namespace Game;

/// <summary>Keeps an effect where somebody is, without hanging it below him.</summary>
public sealed class Snapper
{
    public Transform? transform;

    /// <summary>None: the owner of the abilities.</summary>
    public Transform? snapTo;

    public Vector3 offset;

    /// <summary>Along the effect's own direction.</summary>
    public float backOffset;

    /// <summary>Ends with whom it follows, and takes the effect along.</summary>
    public bool destroySelf;

    /// <summary>Turns with him.</summary>
    public bool matchRotate;

    /// <summary>Comes after him smoothly.</summary>
    public bool isLerpPosition;

    /// <summary>Per second.</summary>
    public float lerpSpeed = 8;
}

public partial class TalentAbilities
{
    private const float SnapperTurning = 10;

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
            // Whom it followed is gone: it stays where he was.
            else if (snapper.snapTo is { IsDestroyed: true })
                activeSnappers.RemoveAt(i);
            else if (snapper.transform.Alive())
            {
                // What goes along with the owner is hidden while he is dead.
                if (snapper.snapTo is null)
                    snapper.transform.Object.Active = !owner.isDead;
                Move(snapper, snapper.transform, snapper.snapTo ?? owner.Transform);
            }
        }
    }

    private void Move(Snapper snapper, Transform effect, Transform followed)
    {
        var target = followed.Position + snapper.offset;
        if (snapper.matchRotate)
            effect.Rotation = ownerHumanoid is { isUsingMountAnimations: true } rider
                ? Rotations.Look(rider.Forward)
                : Quaternion.Lerp(effect.Rotation, followed.Rotation, MathF.Min(1, Time.Step * SnapperTurning));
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
