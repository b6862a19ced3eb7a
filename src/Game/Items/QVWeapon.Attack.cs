using System.Collections;

namespace Game;

// The timing of attacks.
public partial class QVWeapon
{
    private const float MinCooldown = 0.1f;
    private const float RecoilSeconds = 0.2f;
    private const string AttackSpeedParameter = "AttackSpeed";

    private static readonly Wait checkInterval = Wait.Seconds(0.01);

    [NotAuthored] public bool onCooldown;

    /// <summary>Whether an attack is in progress: from the first to the last event of its animation.</summary>
    [NotAuthored] public bool attackStarted;

    /// <summary>The routine that attacks again and again while there are targets. Null while there are none.</summary>
    [NotAuthored] public Routine? attackRoutine;

    // Whether forced attacks currently have their own speed, and the number of attacks left until the normal speed returns.
    [NotAuthored] public bool listenForAttackCount;
    [NotAuthored] public int resetAttackSpeedAfterAttackCount;

    private Call cooldown;
    private Action? endCooldown;

    private bool IsPistol => data.masteryType == WeaponMasteryType.DualPistol;

    private bool CanAttack => owner is PlayerController { team: CharacterTeam.Player, heroicLanding: false, AttackDisabledByAnActiveTalent: false }
        && active && !owner.isWeaponsHolstered && HasTargets && owner.CanDealDamage;

    private bool HasTargets => owner.targeter.Alive() && owner.targeter.activeTargets.Count > 0;

    /// <summary>Returns the seconds between attacks at the owner's attack speed.</summary>
    public float GetCooldown()
    {
        float speed = owner.stats.GetActualStatCapped(Stat.AttackSpeed) / 100, baseCooldown = data.baseStats.cooldown;
        return MathF.Max(MinCooldown, speed > 0 ? baseCooldown / (1 + speed) : baseCooldown * (1 - speed));
    }

    public void StartAttackLoop()
    {
        if (attackRoutine is { IsOver: false })
            return;
        AdjustAttackSpeed(forced: false, 1);
        attackRoutine = Run(AttackLoop());
    }

    public void StopAttackLoop()
    {
        if (attackRoutine is null)
            return;
        if (!attackStarted)
            PlayIdleAnimation();
        attackRoutine.Stop();
        attackRoutine = null;
    }

    /// <summary>Attacks immediately, even during the cooldown.</summary>
    /// <param name="listenForAttackCount">Whether to change the attack speed. Has no effect while a previous change is still active.</param>
    /// <param name="resetAttackSpeedAfterAttackCount">Number of attacks after which the normal speed returns.</param>
    /// <param name="overrideMultiplier">Factor for the speed of the attack animation.</param>
    public void ForcedAttack(bool listenForAttackCount = false, int resetAttackSpeedAfterAttackCount = 0, float overrideMultiplier = 1)
    {
        if (listenForAttackCount && !this.listenForAttackCount)
        {
            this.listenForAttackCount = true;
            this.resetAttackSpeedAfterAttackCount = resetAttackSpeedAfterAttackCount;
            AdjustAttackSpeed(forced: true, overrideMultiplier);
        }
        PlayAttackAnim();
    }

    /// <summary>Stops attacking and ends the cooldown.</summary>
    public void CancelAndStopAttack()
    {
        onCooldown = attackStarted = false;
        cooldown.Cancel();
        attackRoutine?.Stop();
        attackRoutine = null;
    }

    /// <summary>Plays the weapon's animation again after another one has interrupted it.</summary>
    public void PlayerRelatedAnimCallFromOutside()
    {
        if (!owner.CanOperate)
            return;
        if (owner.CanDealDamage && HasTargets)
            PlayAttackAnim();
        else
            PlayIdleAnimation();
    }

    // Called by the events of the owner's attack animation.

    public virtual void OnAttackStart() => attackStarted = true;

    public virtual void OnHit(AnimationEvent? animationEvent)
    {
        if (!listenForAttackCount || --resetAttackSpeedAfterAttackCount > 0)
            return;
        listenForAttackCount = false;
        AdjustAttackSpeed(forced: false, 1);
    }

    public virtual void OnAttackEnd()
    {
        attackStarted = false;
        PlayIdleAnimation();
    }

    /// <summary>Fires a pistol at the target that its hand aims at. Other weapons don't use this method.</summary>
    public virtual void AttackSpecificTarget(QVActor target) { }

    public virtual void PlayIdleAnimation() => Play(data.IdleAnimation);

    private IEnumerator AttackLoop()
    {
        while (true)
        {
            Attack();
            yield return checkInterval;
        }
    }

    private void Attack()
    {
        if (onCooldown)
            return;
        // Attack speed can change during the fight. If the animation didn't keep up with the cooldown, the next attack would start before this one hits.
        if (!listenForAttackCount)
            AdjustAttackSpeed(forced: false, 1);
        PlayAttackAnim();
        onCooldown = true;
        cooldown = Calls.After(this, GetCooldown(), endCooldown ??= () => onCooldown = false);
    }

    private void AdjustAttackSpeed(bool forced, float overrideMultiplier) =>
        owner.animator.animatorComponent.OrNull()?.SetFloat(AttackSpeedParameter, forced ? overrideMultiplier : data.baseStats.cooldown / GetCooldown());

    private void PlayAttackAnim()
    {
        if (IsPistol)
            Shoot();
        else if (!isDualPart)
            Play(data.AttackAnimation with
            {
                animationName = owner.isUsingMountAnimations && data.MountedAttackAnimation.animationName is { Length: > 0 } mounted
                    ? mounted
                    : data.AttackAnimation.animationName,
            });
    }

    /// <summary>Fires a pistol. Pistols have no attack animation, because the arms are moved by the <see cref="AimController"/>.</summary>
    private void Shoot()
    {
        if (specificTarget is not { CanBeTargeted: true } target || !owner.targeter.activeTargets.Contains(target) || owner.isWeaponsHolstered
            || owner.IsDead)
            return;
        owner.RotateTowardsTargets();
        AttackSpecificTarget(target);
        owner.aimController.OrNull()?.ShootHandKnockBack(isDualPart ? Hand.Right : Hand.Left, RecoilSeconds);
        if (!isDualPart)
            owner.OnAttackHitEvent();
    }

    private void Play(WeaponAnimDefinition animation, bool isRepeated = true)
    {
        if (!owner.isWeaponsHolstered && !owner.IsDead && animation.animationName is { Length: > 0 } name)
            owner.animator.PlayAnim(name, isSpammable: isRepeated, isForced: isRepeated, layer: animation.animationLayer, layerWeight: animation.layerWeight);
    }
}
