using System.Numerics;

namespace Game;

/// <summary>Aims the hero's pistols. Each arm aims at a different enemy if possible, and a pistol can't fire before its arm is raised.</summary>
public class AimController : Component
{
    /// <summary>Maximum angle in degrees by which an arm can turn across the body.</summary>
    private const float MaxCrossAngle = 150;

    /// <summary>Weight (0 to 1) of the aim constraint above which an arm counts as raised.</summary>
    private const float RaisedWeight = 0.975f;

    private const float ArmSpeed = 10;
    private const float EyeHeight = 1;
    private const float SwapCooldown = 1;
    private const float Recoil = 25;

    /// <summary>Number of joints per arm that are turned toward the target. The first one is the shoulder.</summary>
    private const int DrivenJoints = 2;

    private readonly List<QVActor> candidates = [];

    [NotAuthored] public QVHumanoidActor owner = null!;
    [NotAuthored] public QVActor? leftTarget;
    [NotAuthored] public QVActor? rightTarget;

    // Points that the arms and the waist aim at. This component moves them.
    public Transform leftTargeter = null!;
    public Transform rightTargeter = null!;
    public Transform centerTargeter = null!;

    // Aim constraints of the current body.
    [NotAuthored] public AimConstraint[] leftHandIKs = [];
    [NotAuthored] public AimConstraint[] rightHandIKs = [];
    [NotAuthored] public AimConstraint? waistIK;
    [NotAuthored] public AimRig? rig;

    private bool active;
    private bool setup;
    private float leftIKWeight;
    private float rightIKWeight;
    private Vector3 leftTargetPosLerp;
    private Vector3 rightTargetPosLerp;
    private bool handSwitchOnCd;

    public void SetUp()
    {
        foreach (var point in (ReadOnlySpan<Transform>)[leftTargeter, rightTargeter, centerTargeter])
        {
            point.SetParent(null);
            point.Object.SurvivesSceneLoads = true;
        }
        if (owner.charTypeReferences.Alive())
            UseConstraintsOf(owner.charTypeReferences);
        setup = true;
    }

    /// <summary>Switches to the aim constraints of a new body.</summary>
    public void UseConstraintsOf(CharTypeReferences body)
    {
        leftHandIKs = [.. body.leftHandIKs];
        rightHandIKs = [.. body.rightHandIKs];
        waistIK = body.waistIK;
        rig = body.rigActual;
    }

    public void Enable()
    {
        active = true;
        rig?.Weight = 1;
        Enabled = true;
    }

    public void Disable()
    {
        active = false;
        LowerArms();
        rig?.Weight = 0;
        Enabled = false;
    }

    /// <summary>Plays the recoil of a shot.</summary>
    public void ShootHandKnockBack(Hand hand, float duration, float multiplier = 1)
    {
        if ((hand == Hand.Left ? leftHandIKs : rightHandIKs) is not [var shoulder, ..])
            return;
        // Whatever direction the arm points in, this axis lifts it.
        var axis = Vector3.Cross(owner.Transform.InverseDirection(shoulder.Forward), Vector3.UnitY);
        Turn(axis * (Recoil * multiplier), duration * 0.25).OnEnd(() => Turn(Vector3.Zero, duration * 0.75));

        Tween Turn(Vector3 offset, double seconds) =>
            Tweens.To(shoulder, () => shoulder.Offset, value => shoulder.Offset = value, offset, seconds).Ease(Ease.InOutQuad);
    }

    /// <summary>Not used by the game.</summary>
    public QVActor? GetTargetFor(Hand hand) => hand switch
    {
        Hand.Left => leftTarget,
        Hand.Right => rightTarget,
        _ => null,
    };

    protected override void Frame()
    {
        if (ST.GameplayManager.IsInGame() && setup && active && owner.CanOperate && !owner.IsDead)
        {
            AimAndPoint();
            return;
        }
        LowerArms();
        waistIK?.Weight = 0;
    }

    private void LowerArms()
    {
        leftTarget = rightTarget = null;
        leftIKWeight = rightIKWeight = 0;
        Raise(leftHandIKs, 0, 1);
        Raise(rightHandIKs, 0, 1);
    }

    private void AimAndPoint()
    {
        PrioritizeEnemyFor(Hand.Left);
        PrioritizeEnemyFor(Hand.Right);
        Point(Hand.Left);
        Point(Hand.Right);
        SwitchTargetsIfHandsAreCrossing();

        float share = Time.Step * ArmSpeed;
        Raise(leftHandIKs, leftIKWeight, share);
        Raise(rightHandIKs, rightIKWeight, share);
        leftTargeter.Position = Maths.Lerp(leftTargeter.Position, leftTargetPosLerp, share);
        rightTargeter.Position = Maths.Lerp(rightTargeter.Position, rightTargetPosLerp, share);
        float waist = owner.activeJumpStyle == JumpStyle.High ? 0 : (leftIKWeight + rightIKWeight) / 7;
        if (waistIK.Alive())
            waistIK.Weight = Maths.Lerp(waistIK.Weight, waist, Time.Step);
        if (leftTarget.Alive() && rightTarget.Alive())
            centerTargeter.Position = Maths.Lerp(centerTargeter.Position, (leftTargeter.Position + rightTargeter.Position) / 2, Time.Step);
    }

    private static void Raise(AimConstraint[] arm, float weight, float share)
    {
        for (int i = 0; i < arm.Length && i < DrivenJoints; i++)
            arm[i].Weight = Maths.Lerp(arm[i].Weight, weight, share);
    }

    /// <summary>
    /// Chooses the nearest target that the arm can reach and that the other arm isn't aiming at. If there is only one target, both arms aim at it.
    /// </summary>
    private void PrioritizeEnemyFor(Hand hand)
    {
        if (owner.activeWeapons.Count == 0)
            return;
        float range = 0;
        foreach (var weapon in owner.activeWeapons)
            range = MathF.Max(range, weapon.GetRange());
        candidates.Clear();
        foreach (var enemy in owner.targeter.activeTargets)
            if (enemy.Alive() && enemy.CanBeTargeted)
                candidates.Add(enemy);
        if (candidates.Count > 1 && (hand == Hand.Left ? rightTarget : leftTarget) is { } otherTarget)
            candidates.Remove(otherTarget);

        QVActor? best = null;
        float bestDistance = float.MaxValue;
        foreach (var enemy in candidates)
        {
            float distance = Vector3.DistanceSquared(owner.Transform.Position, enemy.Transform.Position);
            if (distance < bestDistance && ShouldTargetEnemy(enemy, range, range * range, hand))
            {
                best = enemy;
                bestDistance = distance;
            }
        }
        if (best is not null)
            TargetOf(hand) = best;
    }

    private bool ShouldTargetEnemy(QVActor enemy, float maxRange, float sqrWeaponRange, Hand hand) =>
        IsInViewAngle(enemy, hand) && Vector3.DistanceSquared(Transform.Position, enemy.Transform.Position) < sqrWeaponRange
        && !IsThereAnyObstacleBetween(enemy, maxRange);

    private bool IsInViewAngle(QVActor target, Hand hand)
    {
        float angle = Vectors.SignedAngle(owner.Transform.Forward, (target.Transform.Position - owner.Transform.Position).Flat());
        return hand switch
        {
            Hand.Left => angle <= MaxCrossAngle,
            Hand.Right => angle >= -MaxCrossAngle,
            _ => false,
        };
    }

    private bool IsThereAnyObstacleBetween(QVActor target, float range)
    {
        var from = Transform.Position;
        return Physics.RayCast(from + Vector3.UnitY * EyeHeight, (target.Transform.Position - from).Unit(), out var hit, range, ST.layerMask)
            && hit.Layer is not (Layer.Enemy or Layer.Player);
    }

    private void Point(Hand hand)
    {
        ref var target = ref TargetOf(hand);
        if (target is null || !owner.targeter.activeTargets.Contains(target))
        {
            target = null;
            WeightOf(hand) = 0;
            return;
        }
        if (owner.activeJumpStyle != JumpStyle.High && !IsInViewAngle(target, hand))
            target = null;

        // The hero needs this hand to hold on to a wall or a rope.
        bool isBusy = hand == Hand.Right ? owner.currentState == owner.Climbing : owner.currentState == owner.RopeSliding;
        if (target is not { CanBeTargeted: true } || isBusy)
        {
            WeightOf(hand) = 0;
            PointOf(hand) = Transform.Position + Transform.Forward + (hand == Hand.Left ? -Transform.Right : Transform.Right);
            return;
        }
        PointOf(hand) = target.centerTransform.Position + Vector3.UnitY * 0.2f;
        WeightOf(hand) = 1;
        bool mayFire = (hand == Hand.Left ? leftHandIKs : rightHandIKs) is [{ Weight: > RaisedWeight }, ..];
        foreach (var weapon in owner.activeWeapons)
            if (weapon.isDualPart == (hand == Hand.Right))
            {
                weapon.specificTarget = mayFire ? target : null;
                weapon.CanShoot(mayFire);
            }
    }

    private void SwitchTargetsIfHandsAreCrossing()
    {
        if (handSwitchOnCd || !AreHandsCrossing())
            return;
        handSwitchOnCd = true;
        this.CallAfter(() => handSwitchOnCd = false, SwapCooldown);
        (leftTarget, rightTarget) = (rightTarget, leftTarget);
    }

    private bool AreHandsCrossing()
    {
        if (!leftTarget.Alive() || !rightTarget.Alive())
            return false;
        Vector3 left = leftTarget.Transform.Position - Transform.Position, right = rightTarget.Transform.Position - Transform.Position;
        return Vector3.Dot(Transform.Up, Vector3.Cross(left, right)) < 0;
    }

    private ref QVActor? TargetOf(Hand hand) => ref hand == Hand.Left ? ref leftTarget : ref rightTarget;

    private ref float WeightOf(Hand hand) => ref hand == Hand.Left ? ref leftIKWeight : ref rightIKWeight;

    private ref Vector3 PointOf(Hand hand) => ref hand == Hand.Left ? ref leftTargetPosLerp : ref rightTargetPosLerp;
}
