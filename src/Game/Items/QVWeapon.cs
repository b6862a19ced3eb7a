using System.Numerics;

namespace Game;

/// <summary>
/// A weapon that an actor holds. It plays its attack animation as long as there are targets, and the events of that animation trigger the hits.
/// Weapons held in both hands have one component per hand. Only the first one grants bonuses.
/// </summary>
public partial class QVWeapon : QVItem
{
    /// <summary>A second object without its own component, such as the shield that belongs to a sword.</summary>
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

    /// <summary>Renders the weapon's model.</summary>
    public Renderer? rendererComponent;

    /// <summary>Whether this is the second component of a weapon that is held in both hands.</summary>
    [NotAuthored] public bool isDualPart;

    /// <summary>Whether the weapon may attack. Set for each pistol separately.</summary>
    [NotAuthored] public bool active;

    /// <summary>The target that the weapon's hand aims at, or null if there is none.</summary>
    [NotAuthored] public QVActor? specificTarget;

    /// <summary>The actor who holds the weapon.</summary>
    [NotAuthored]
    public new QVHumanoidActor owner
    {
        get => (QVHumanoidActor)base.owner;
        set => base.owner = value;
    }

    protected override ItemDefinition? Definition => data;

    protected override void FirstFrame()
    {
        if (dummyItem)
            return;
        active = true;
        ShowRank();
        itemData?.OnUpdate += ShowRank;
        if (isDualPart || !base.owner.Alive())
            return;
        base.FirstFrame();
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
        if (secondaryPart?.gameObject.Alive() == true)
            secondaryPart.gameObject.Destroy();
    }

    /// <summary>Adds the glow of the weapon's rank, which can change while the weapon is equipped.</summary>
    private void ShowRank()
    {
        if (rendererComponent is not null)
            WeaponGlow.Apply(rendererComponent, itemRank);
    }

    public float GetRange() => data.baseStats.range;

    /// <summary>Returns the number of enemies attacked at the same time. Pistols have one more target, because each hand aims on its own.</summary>
    public int GetTargets() => data.baseStats.targets + (IsPistol ? 1 : 0);

    public WeaponBehaviourType GetBehaviourType() => data.masteryType switch
    {
        WeaponMasteryType.TwoHanded or WeaponMasteryType.DoubleBlade or WeaponMasteryType.SwordAndShield or WeaponMasteryType.Scythe =>
            WeaponBehaviourType.Melee,
        _ => WeaponBehaviourType.Ranged,
    };

    public void CanShoot(bool isAllowed) => active = isAllowed;

    /// <summary>Hits a target with the weapon.</summary>
    /// <param name="damageOverride">Amount of damage. If it isn't positive, the owner's own damage is used.</param>
    public void DealDamage(QVActor receiver, float damageOverride = -1) =>
        owner.DealDamage(receiver, damageOverride > 0 ? damageOverride : -1, damageSource: damageSourceTag);
}
