using System.Collections;
using System.Numerics;

namespace Game;

public partial class QVHumanoidActor
{
    // Without a weapon, and for one that has vanished; ranges are squared.
    private const float UnarmedRange = 10;
    private const float LostWeaponRange = 20;

    private const float PunchCooldown = 0.75f;
    private const float PunchHit = 0.4f;
    private const float PunchReach = 1.5f;
    private const float PunchRadius = 2.5f;
    private const int PunchLayer = 6;

    /// <summary>Several weapons on one back lie side by side.</summary>
    private const float HolsterGap = 0.25f;

    /// <summary>The behaviours of the worn weapon; the first is the main one.</summary>
    public readonly List<QVWeapon> activeWeapons = [];

    [NotAuthored] public QVWeaponType activeWeaponType;
    [NotAuthored] public bool punchOnCooldown;

    private Routine? aimControllerRoutine;

    [NotAuthored] public bool isWeaponsHolstered { get; private set; }

    public Transform weaponBack => charTypeReferences.backSpot;

    /// <summary>None without a weapon, or when its object is gone.</summary>
    private QVWeapon? MainWeapon => activeWeapons.Count > 0 ? activeWeapons[0].OrNull() : null;

    public WeaponBehaviourType GetActiveWeaponBehaviourType() => MainWeapon?.GetBehaviourType() ?? WeaponBehaviourType.Melee;

    public bool IsAttacking() => MainWeapon?.attackRoutine is { IsOver: false };

    /// <summary>After every change of equipment.</summary>
    public void ItemRelatedUpdates(ItemGreaterType itemType)
    {
        if (itemType == ItemGreaterType.Weapon)
        {
            UpdateActiveWeapons();
            UpdateTargeterSpecs();
        }
        CalculateDamage();
    }

    public void UpdateActiveWeapons()
    {
        activeWeapons.Clear();
        if (inventory.Alive() && inventory.activeEquipment.GetValueOrDefault(EquipmentSlot.Weapon)?.itemInstance is { } parts)
            activeWeapons.AddRange(parts.OfType<QVWeapon>());
    }

    /// <summary>Fits the targeter to the weapon.</summary>
    public void UpdateTargeterSpecs()
    {
        if (!targeter.Alive())
            return;
        if (activeWeapons.Count == 0)
        {
            (targeter.targetDistance, targeter.maxTargetCount, targeter.targetingStyle) = (UnarmedRange, 1, TargetingStyle.Closest);
            return;
        }
        var data = activeWeapons[0].data;
        activeWeaponType = data.type;
        targeter.targetDistance = (MainWeapon?.GetRange() ?? LostWeaponRange) + stats.GetActualStatCapped(Stat.AttackRange);
        targeter.maxTargetCount = (MainWeapon?.GetTargets() ?? 1) + (int)MathF.Round(stats.GetActualStatCapped(Stat.ExtraAttackTargets));
        targeter.targetingStyle = data.targetingStyle;
    }

    // The marked moments of an attack animation.

    public void AttackStart()
    {
        foreach (var weapon in activeWeapons)
            weapon.OnAttackStart();
        RotateTowardsTargets();
    }

    public void AttackHit(AnimationEvent animationEvent)
    {
        OnAttackHitEvent();
        foreach (var weapon in activeWeapons)
            weapon.OnHit(animationEvent);
    }

    public void AttackHitStop() { }

    public void AttackEnd()
    {
        foreach (var weapon in activeWeapons)
            weapon.OnAttackEnd();
    }

    /// <summary>Lets the arms follow the enemies, or not. A wish is dropped while another waits for the game to begin.</summary>
    public void ActivateAimController(bool y)
    {
        if (aimControllerRoutine is not { IsOver: false })
            aimControllerRoutine = Run(SwitchAim(y));
    }

    /// <summary>Weapons to the back, or into the hands again. If they have gone meanwhile, the hands are free all the same.</summary>
    public void HolsterWeapons(bool active)
    {
        if (active == isWeaponsHolstered || active && activeWeapons.Count == 0)
            return;
        isWeaponsHolstered = active;
        if (active)
            Holster();
        else
            Draw();
    }

    public void PlayWeaponIdleAnimation() => this.CallAfter(() => MainWeapon?.PlayIdleAnimation(), 0);

    private void Holster()
    {
        animator.DisableLayers();
        animator.ResetLayerWeights();
        OnWeaponHolster?.Invoke();
        PutOnBack(activeWeapons);
    }

    private void PutOnBack(List<QVWeapon> weapons)
    {
        for (int i = 0; i < weapons.Count; i++)
        {
            var weapon = weapons[i];
            var data = weapon.data;
            var place = Vector3.Zero;
            var turn = Vector3.Zero;
            if (data.holsterOverride)
            {
                if (data.masteryType == WeaponMasteryType.SwordAndShield && ShieldOf(weapon) is { } shield)
                    Put(shield.gameObject.Transform, weaponBack, shield.holsteredPosition, shield.holsteredRotation);
                (place, turn) = (data.holsterLocalPosition, data.holsterRotation);
            }
            Put(weapon.Transform, weaponBack, place, turn);
            weapon.Transform.Position += weapon.Transform.Up * (i * HolsterGap);
        }
    }

    private void Draw()
    {
        animator.EnableLayers();
        if (activeWeapons.Count == 0)
        {
            animator.ResetLayerWeights();
            return;
        }
        TakeInHands(activeWeapons);
        PlayWeaponIdleAnimation();
    }

    /// <summary>Takes a weapon that he has just put on. Whoever swims or works has his hands full.</summary>
    public void TakeUp(List<QVWeapon> weapons)
    {
        if (isWeaponsHolstered)
            PutOnBack(weapons);
        else
            TakeInHands(weapons);
    }

    /// <summary>Places the parts of a weapon where its definition wants them.</summary>
    public void TakeInHands(List<QVWeapon> weapons)
    {
        var hands = weapons[0].data.holdingHands;
        var dresser = charTypeReferences.charDresser;
        for (int i = 0; i < weapons.Count; i++)
        {
            var weapon = weapons[i];
            Vector3 place = weapon.data.localPosition, turn = weapon.data.rotation;
            // The second one of a pair is the first one's mirror image.
            if (i > 0)
                (place, turn) = (place * new Vector3(-1, 1, 1), turn * new Vector3(1, -1, -1));
            Put(weapon.Transform, dresser.GetHandTransform(hands[i]), place, turn);
            if (i > 0)
                weapon.Transform.LocalRotation *= Rotations.FromEuler(0, 180, 0);
        }
        if (weapons[0].data.masteryType == WeaponMasteryType.SwordAndShield && ShieldOf(weapons[0]) is { } shield)
            Put(shield.gameObject.Transform, dresser.GetHandTransform(shield.hand), shield.onHandPosition, shield.onHandRotation);
    }

    private static void Put(Transform thing, Transform parent, Vector3 place, Vector3 turn)
    {
        // Grows with the body that holds it.
        thing.SetParent(parent, keepWorldPose: false);
        thing.LocalPosition = place;
        thing.LocalEulerAngles = turn;
    }

    private static QVWeapon.SecondaryWeaponPart? ShieldOf(QVWeapon weapon)
    {
        if (weapon.secondaryPart is { } shield && shield.gameObject.Alive())
        {
            Tweens.Stop(shield.gameObject.Transform);
            return shield;
        }
        Log.Error("No secondary part found for sword and shield");
        return null;
    }

    private IEnumerator SwitchAim(bool isOn)
    {
        // In play at once: the next wish may follow in the next frame.
        if (!IsInPlay())
            yield return Wait.Until(IsInPlay);
        if (!aimController.Alive())
            yield break;
        aimController.Enabled = isOn;
        if (isOn)
            aimController.Enable();
        else
            aimController.Disable();

        static bool IsInPlay() => ST.GameplayManager.Alive() && ST.GameplayManager.IsInGame();
    }

    private void PunchWithoutWeapon()
    {
        if (activeWeapons.Count > 0 || punchOnCooldown || !HasTargets || AttackDisabledByAnActiveTalent || !CanDealDamage
            || this is PlayerController { heroicLanding: true })
            return;
        punchOnCooldown = true;
        this.CallAfter(() => punchOnCooldown = false, PunchCooldown);
        RotateTowardsTargets();
        animator.PlayAnim("Punch", isSpammable: true, layer: PunchLayer);
        this.CallAfter(
            () =>
            {
                foreach (var struck in ST.GameplayManager.GetEnemiesInArea(Transform.Position + Transform.Forward * PunchReach + Vector3.UnitY, PunchRadius))
                    DealDamage(struck, damageSource: "Punch");
            },
            PunchHit);
    }
}
