using System.Collections;
using System.Numerics;

namespace Game;

public partial class QVHumanoidActor
{
    // Squared attack ranges without a weapon, and with a weapon whose object is missing.
    private const float SquaredUnarmedRange = 10;
    private const float SquaredLostWeaponRange = 20;

    private const float PunchCooldown = 0.75f;
    private const float PunchHitDelay = 0.4f;
    private const float PunchDistance = 1.5f;
    private const float PunchRadius = 2.5f;
    private const int PunchLayer = 6;

    /// <summary>Distance in units between two weapons on the hero's back.</summary>
    private const float HolsterGap = 0.25f;

    /// <summary>The parts of the equipped weapon. The first one is the main part.</summary>
    public readonly List<QVWeapon> activeWeapons = [];

    [NotAuthored] public QVWeaponType activeWeaponType;
    [NotAuthored] public bool punchOnCooldown;

    private Routine? aimControllerRoutine;

    [NotAuthored] public bool isWeaponsHolstered { get; private set; }

    public Transform weaponBack => charTypeReferences.backSpot;

    /// <summary>The main part of the equipped weapon, or null if there is none or its object is missing.</summary>
    private QVWeapon? MainWeapon => activeWeapons.Count > 0 ? activeWeapons[0].OrNull() : null;

    /// <summary>Not used by the game.</summary>
    public WeaponBehaviourType GetActiveWeaponBehaviourType() => MainWeapon?.GetBehaviourType() ?? WeaponBehaviourType.Melee;

    public bool IsAttacking() => MainWeapon?.attackRoutine is { IsOver: false };

    /// <summary>Call this after every change of equipment.</summary>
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

    /// <summary>Adjusts the targeter to the weapon's range and number of targets.</summary>
    public void UpdateTargeterSpecs()
    {
        if (!targeter.Alive())
            return;
        if (activeWeapons.Count == 0)
        {
            targeter.targetDistance = SquaredUnarmedRange;
            targeter.maxTargetCount = 1;
            targeter.targetingStyle = TargetingStyle.Closest;
            return;
        }
        var data = activeWeapons[0].data;
        activeWeaponType = data.type;
        targeter.targetDistance = (MainWeapon?.GetRange() ?? SquaredLostWeaponRange) + stats.GetActualStatCapped(Stat.AttackRange);
        targeter.maxTargetCount = (MainWeapon?.GetTargets() ?? 1) + (int)MathF.Round(stats.GetActualStatCapped(Stat.ExtraAttackTargets));
        targeter.targetingStyle = data.targetingStyle;
    }

    // Called by events of the attack animations.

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

    /// <summary>Not used by the game.</summary>
    public void AttackHitStop() { }

    public void AttackEnd()
    {
        foreach (var weapon in activeWeapons)
            weapon.OnAttackEnd();
    }

    /// <summary>Turns aiming with the arms on or off. Before the game has started, only the first call counts. It takes effect when the game starts.</summary>
    public void ActivateAimController(bool isOn)
    {
        if (aimControllerRoutine is not { IsOver: false })
            aimControllerRoutine = Run(SwitchAim(isOn));
    }

    /// <summary>Puts the hero's weapons on his back, or back into his hands. While he gathers, they stay on his back, because he holds a tool.</summary>
    public void HolsterWeapons(bool active)
    {
        if (active == isWeaponsHolstered || (active ? activeWeapons.Count == 0 : ST.GameplayManager.professionController.PerformingAction))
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
        OnWeaponHolster.Raise();
        PutOnBack(activeWeapons);
    }

    private void PutOnBack(List<QVWeapon> weapons)
    {
        for (int i = 0; i < weapons.Count; i++)
        {
            var weapon = weapons[i];
            var data = weapon.data;
            var position = Vector3.Zero;
            var rotation = Vector3.Zero;
            if (data.holsterOverride)
            {
                if (data.masteryType == WeaponMasteryType.SwordAndShield && ShieldOf(weapon) is { } shield)
                    Put(shield.gameObject.Transform, weaponBack, shield.holsteredPosition, shield.holsteredRotation);
                position = data.holsterLocalPosition;
                rotation = data.holsterRotation;
            }
            Put(weapon.Transform, weaponBack, position, rotation);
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

    /// <summary>
    /// Places a weapon that the hero has just equipped. While his weapons are holstered, for example because he is climbing, it goes on his back.
    /// </summary>
    public void PlaceEquippedWeapon(List<QVWeapon> weapons)
    {
        if (isWeaponsHolstered)
            PutOnBack(weapons);
        else
            TakeInHands(weapons);
    }

    /// <summary>Puts the parts of a weapon into the hero's hands, as defined in the weapon's data.</summary>
    public void TakeInHands(List<QVWeapon> weapons)
    {
        var hands = weapons[0].data.holdingHands;
        var dresser = charTypeReferences.charDresser;
        for (int i = 0; i < weapons.Count; i++)
        {
            var weapon = weapons[i];
            Vector3 position = weapon.data.localPosition, rotation = weapon.data.rotation;
            // The second weapon of a pair mirrors the first one.
            if (i > 0)
            {
                position *= new Vector3(-1, 1, 1);
                rotation *= new Vector3(1, -1, -1);
            }
            Put(weapon.Transform, dresser.GetHandTransform(hands[i]), position, rotation);
            if (i > 0)
                weapon.Transform.LocalRotation *= Rotations.FromEuler(0, 180, 0);
        }
        if (weapons[0].data.masteryType == WeaponMasteryType.SwordAndShield && ShieldOf(weapons[0]) is { } shield)
            Put(shield.gameObject.Transform, dresser.GetHandTransform(shield.hand), shield.onHandPosition, shield.onHandRotation);
    }

    private static void Put(Transform item, Transform parent, Vector3 position, Vector3 rotation)
    {
        // Don't keep the world pose, so that the weapon scales with the body.
        item.SetParent(parent, keepWorldPose: false);
        item.LocalPosition = position;
        item.LocalEulerAngles = rotation;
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
        // Don't wait if the game is already running, because the next call may come in the next frame.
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
                foreach (var enemy in ST.GameplayManager.GetEnemiesInArea(Transform.Position + Transform.Forward * PunchDistance + Vector3.UnitY, PunchRadius))
                    DealDamage(enemy, damageSource: "Punch");
            },
            PunchHitDelay);
    }
}
