using System.Numerics;

namespace Game;

/// <summary>
/// A weapon in the hand. While there are targets it plays its attack at the wielder's pace; the marked moments of that animation do the work.
/// A weapon for two hands has a part in each: the second one only helps.
/// </summary>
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

    /// <summary>The model that is drawn.</summary>
    public Renderer? rendererComponent;

    /// <summary>The second object of a weapon for two hands.</summary>
    [NotAuthored] public bool isDualPart;

    /// <summary>May attack. Of pistols each hand by itself.</summary>
    [NotAuthored] public bool active;

    /// <summary>What the hand that holds it aims at.</summary>
    [NotAuthored] public QVActor? specificTarget;

    /// <summary>The wielder.</summary>
    [NotAuthored]
    public new QVHumanoidActor owner
    {
        get => (QVHumanoidActor)base.owner;
        set => base.owner = value;
    }

    protected override ItemDefinition? Definition => data;

    protected override void Started()
    {
        if (dummyItem)
            return;
        active = true;
        ShowRank();
        itemData?.OnUpdate += ShowRank;
        if (isDualPart || !base.owner.Alive())
            return;
        AddBonuses();
        if (!owner.isWeaponsHolstered)
            Play(data.IdleAnimation, isRepeated: false);
    }

    protected override void Frame()
    {
        if (dummyItem || !base.owner.Alive())
            return;
        if (CanAttack)
            StartAttackLoop();
        else
            StopAttackLoop();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        itemData?.OnUpdate -= ShowRank;
        if (secondaryPart?.gameObject.Alive() == true)
            secondaryPart.gameObject.Destroy();
    }

    /// <summary>It may be forged while it is held.</summary>
    private void ShowRank()
    {
        if (rendererComponent is not null)
            WeaponGlow.PutOn(rendererComponent, itemRank);
    }

    public float GetRange() => data.baseStats.range;

    /// <summary>Pistols count for both hands.</summary>
    public int GetTargets() => data.baseStats.targets + (IsPistol ? 1 : 0);

    public WeaponBehaviourType GetBehaviourType() => data.masteryType switch
    {
        WeaponMasteryType.TwoHanded or WeaponMasteryType.DoubleBlade or WeaponMasteryType.SwordAndShield or WeaponMasteryType.Scythe =>
            WeaponBehaviourType.Melee,
        _ => WeaponBehaviourType.Ranged,
    };

    public void CanShoot(bool a) => active = a;

    /// <summary>A hit of the weapon; without an amount it is the wielder's own damage.</summary>
    public void DealDamage(QVActor receiver, float damageOverride = -1) =>
        owner.DealDamage(receiver, damageOverride > 0 ? damageOverride : -1, damageSource: damageSourceTag);
}
