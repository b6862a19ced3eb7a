using System.Numerics;

namespace Game;

/// <summary>A weapon in the hand.</summary>
[NotBuilt]
public partial class QVWeapon : QVItem
{
    /// <summary>The second thing of a pair, without behaviour: the shield beside a sword.</summary>
    [Authored]
    public sealed class SecondaryWeaponPart
    {
        public SceneObject gameObject = null!;
        public Vector3 holsteredPosition;
        public Vector3 holsteredRotation;
        public Vector3 onHandPosition;
        public Vector3 onHandRotation;
        public Hand hand = Hand.Left;
    }

    public WeaponData data = null!;
    public SecondaryWeaponPart? secondaryPart;

    /// <summary>The second object of a weapon for two hands.</summary>
    [NotAuthored] public bool isDualPart;

    /// <summary>May attack.</summary>
    [NotAuthored] public bool active;

    /// <summary>What the hand that holds it aims at.</summary>
    [NotAuthored] public QVActor? specificTarget;

    [NotAuthored] public Routine? attackRoutine;

    public float GetRange() => data.baseStats.range;

    /// <summary>Pistols count for both hands.</summary>
    public int GetTargets() => data.baseStats.targets + (data.masteryType == WeaponMasteryType.DualPistol ? 1 : 0);

    public WeaponBehaviourType GetBehaviourType() => data.masteryType switch
    {
        WeaponMasteryType.TwoHanded or WeaponMasteryType.DoubleBlade or WeaponMasteryType.SwordAndShield or WeaponMasteryType.Scythe =>
            WeaponBehaviourType.Melee,
        _ => WeaponBehaviourType.Ranged,
    };

    // The marked moments of the wielder's attack animation.

    [NotBuilt]
    public virtual void OnAttackStart() => NotBuilt.Report();

    [NotBuilt]
    public virtual void OnHit(AnimationEvent animationEvent) => NotBuilt.Report();

    [NotBuilt]
    public virtual void OnAttackEnd() => NotBuilt.Report();

    [NotBuilt]
    public virtual void PlayIdleAnimation() => NotBuilt.Report();

    /// <summary>Ends the running attack and its cooldown.</summary>
    [NotBuilt]
    public void CancelAndStopAttack() => NotBuilt.Report();
}
