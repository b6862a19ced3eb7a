using System.Collections;

namespace Game;

// When a weapon strikes.
public partial class QVWeapon
{
    private const float ShortestCooldown = 0.1f;
    private const float RecoilDuration = 0.2f;
    private const string AttackSpeed = "AttackSpeed";

    private static readonly Wait betweenLooks = Wait.Seconds(0.01);

    [NotAuthored] public bool onCooldown;

    /// <summary>Between the first and the last marked moment of a blow.</summary>
    [NotAuthored] public bool attackStarted;

    /// <summary>Runs while there is something to strike.</summary>
    [NotAuthored] public Routine? attackRoutine;

    // Forced attacks at a speed of their own, until so many have hit.
    [NotAuthored] public bool listenForAttackCount;
    [NotAuthored] public int resetAttackSpeedAfterAttackCount;

    private Call cooldown;
    private Action? endCooldown;

    private bool IsPistol => data.masteryType == WeaponMasteryType.DualPistol;

    private bool CanAttack => owner is PlayerController { team: CharacterTeam.Player, heroicLanding: false, AttackDisabledByAnActiveTalent: false }
        && active && !owner.isWeaponsHolstered && HasTargets && owner.CanDealDamage;

    private bool HasTargets => owner.targeter.Alive() && owner.targeter.activeTargets.Count > 0;

    /// <summary>Seconds between two attacks at the wielder's speed.</summary>
    public float GetCooldown()
    {
        float speed = owner.stats.GetActualStatCapped(Stat.AttackSpeed) / 100, usual = data.baseStats.cooldown;
        return MathF.Max(ShortestCooldown, speed > 0 ? usual / (1 + speed) : usual * (1 - speed));
    }

    public void StartAttackLoop()
    {
        if (attackRoutine is { IsOver: false })
            return;
        AdjustAttackSpeed(false, 1);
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

    /// <summary>An attack now, whatever the cooldown says.</summary>
    /// <param name="listenForAttackCount">Attack at another speed until so many hits have come. One that runs is not changed.</param>
    public void ForcedAttack(bool listenForAttackCount = false, int resetAttackSpeedAfterAttackCount = 0, float overrideMultiplier = 1)
    {
        if (listenForAttackCount && !this.listenForAttackCount)
        {
            (this.listenForAttackCount, this.resetAttackSpeedAfterAttackCount) = (true, resetAttackSpeedAfterAttackCount);
            AdjustAttackSpeed(true, overrideMultiplier);
        }
        PlayAttackAnim();
    }

    /// <summary>Ends the running attack and its cooldown.</summary>
    public void CancelAndStopAttack()
    {
        onCooldown = attackStarted = false;
        cooldown.Cancel();
        attackRoutine?.Stop();
        attackRoutine = null;
    }

    /// <summary>After something else has moved the body: the right animation again.</summary>
    public void PlayerRelatedAnimCallFromOutside()
    {
        if (!owner.CanOperate)
            return;
        if (owner.CanDealDamage && HasTargets)
            PlayAttackAnim();
        else
            PlayIdleAnimation();
    }

    // The marked moments of the wielder's attack animation.

    public virtual void OnAttackStart() => attackStarted = true;

    public virtual void OnHit(AnimationEvent? animationEvent)
    {
        if (!listenForAttackCount || --resetAttackSpeedAfterAttackCount > 0)
            return;
        listenForAttackCount = false;
        AdjustAttackSpeed(false, 1);
    }

    public virtual void OnAttackEnd()
    {
        attackStarted = false;
        PlayIdleAnimation();
    }

    /// <summary>A shot of one hand at its own target.</summary>
    public virtual void AttackSpecificTarget(QVActor target) { }

    public virtual void PlayIdleAnimation() => Play(data.IdleAnimation);

    private IEnumerator AttackLoop()
    {
        while (true)
        {
            Attack();
            yield return betweenLooks;
        }
    }

    private void Attack()
    {
        if (onCooldown)
            return;
        // Speed gained in the fight holds for pause and animation alike, or blows would begin anew before they land.
        if (!listenForAttackCount)
            AdjustAttackSpeed(false, 1);
        PlayAttackAnim();
        onCooldown = true;
        cooldown = Calls.After(this, GetCooldown(), endCooldown ??= () => onCooldown = false);
    }

    private void AdjustAttackSpeed(bool forced, float overrideMultiplier) =>
        owner.animator.animatorComponent.OrNull()?.SetFloat(AttackSpeed, forced ? overrideMultiplier : data.baseStats.cooldown / GetCooldown());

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

    /// <summary>Pistols have no clip: the arms aim by themselves, each hand fires when it may.</summary>
    private void Shoot()
    {
        if (specificTarget is not { CanBeTargeted: true } target || !owner.targeter.activeTargets.Contains(target) || owner.isWeaponsHolstered
            || owner.IsDead)
            return;
        owner.RotateTowardsTargets();
        AttackSpecificTarget(target);
        owner.aimController.OrNull()?.ShootHandKnockBack(isDualPart ? Hand.Right : Hand.Left, RecoilDuration);
        if (!isDualPart)
            owner.OnAttackHitEvent();
    }

    private void Play(WeaponAnimDefinition animation, bool isRepeated = true)
    {
        if (!owner.isWeaponsHolstered && !owner.IsDead && animation.animationName is { Length: > 0 } name)
            owner.animator.PlayAnim(name, isSpammable: isRepeated, isForced: isRepeated, layer: animation.animationLayer, layerWeight: animation.layerWeight);
    }
}
