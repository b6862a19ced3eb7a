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

    protected override ItemDefinition? Definition => data;

    /// <summary>The second object of a weapon for two hands.</summary>
    [NotAuthored] public bool isDualPart;

    /// <summary>May attack.</summary>
    [NotAuthored] public bool active;

    /// <summary>What the hand that holds it aims at.</summary>
    [NotAuthored] public QVActor? specificTarget;

    [NotAuthored] public Routine? attackRoutine;

    /// <summary>The wielder.</summary>
    public new QVHumanoidActor owner
    {
        get => (QVHumanoidActor)base.owner;
        set => base.owner = value;
    }

    /// <summary>Seconds between two attacks at the wielder's speed.</summary>
    [NotBuilt]
    public float GetCooldown()
    {
        NotBuilt.Report();
        return data.baseStats.cooldown;
    }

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

    [NotBuilt]
    public virtual void AttackSpecificTarget(QVActor target) => NotBuilt.Report();

    public void CanShoot(bool a) => active = a;

    /// <summary>A hit of the weapon; without an amount it is the wielder's own damage.</summary>
    [NotBuilt]
    public void DealDamage(QVActor receiver, float damageOverride = -1) => NotBuilt.Report();

    /// <summary>An attack now, whatever the cooldown says.</summary>
    /// <param name="listenForAttackCount">Attack at another speed until so many hits have come.</param>
    [NotBuilt]
    public void ForcedAttack(bool listenForAttackCount = false, int resetAttackSpeedAfterAttackCount = 0, float overrideMultiplier = 1) => NotBuilt.Report();

    /// <summary>After something else has moved the body: the right animation again.</summary>
    [NotBuilt]
    public void PlayerRelatedAnimCallFromOutside() => NotBuilt.Report();

    /// <summary>Ends the running attack and its cooldown.</summary>
    [NotBuilt]
    public void CancelAndStopAttack() => NotBuilt.Report();
}
