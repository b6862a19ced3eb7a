using System.Collections;

namespace Game;

// Animated abilities are played one after another. The owner doesn't attack in the meantime.
public partial class TalentAbilities
{
    /// <summary>An ability in the queue.</summary>
    /// <param name="action">Called when the ability starts.</param>
    /// <param name="duration">Seconds until the next ability can start.</param>
    /// <param name="disableOwner">Whether the owner stops aiming and attacking when the ability starts.</param>
    /// <param name="countsAttacks">Whether to count the attacks that the owner would have made during the ability.</param>
    public sealed class PistolAbility(Action? action, float duration, bool disableOwner, bool countsAttacks = false)
    {
        public readonly Action? action = action;
        public readonly float duration = duration;
        public readonly bool disableOwner = disableOwner;
        public readonly bool countsAttacks = countsAttacks;
    }

    public readonly Queue<PistolAbility> pistolAbilityQueue = [];
    [NotAuthored] public bool isPistolAbilityPlaying;

    /// <summary>Number of animated abilities that have started so far.</summary>
    private int startedCount;

    /// <summary>Speed factor (1 or more) for the owner's abilities, which depends on his attack speed.</summary>
    internal float AttackSpeedFactor => 1 + MathF.Max(0, owner.stats.GetActualStatCapped(Stat.AttackSpeed)) / 100;

    /// <summary>Starts the next ability in the queue if none is playing. Clears the queue if the owner is dead.</summary>
    public void DualPistolsUpdateTick()
    {
        if (owner.IsDead)
            pistolAbilityQueue.Clear();
        if (isPistolAbilityPlaying || !pistolAbilityQueue.TryDequeue(out var next) || Run(PlayPistolAbility(next)) is not { } playing)
            return;
        Run(ManageAttackDisablingCoroutine(playing));
        if (next.countsAttacks)
            Run(KeepCountingAttacks(playing));
    }

    public IEnumerator PlayPistolAbility(PistolAbility ability)
    {
        var humanoid = ability.disableOwner ? ownerHumanoid : null;
        humanoid?.ActivateAimController(false);
        if (ability.disableOwner)
            StopAttacks();
        isPistolAbilityPlaying = true;
        ability.action?.Invoke();
        yield return Wait.Seconds(ability.duration);
        if (ST.MasteryManager.activeMasteryCache == WeaponMasteryType.DualPistol)
            humanoid?.ActivateAimController(true);
        isPistolAbilityPlaying = false;
    }

    internal void StopAttacks()
    {
        foreach (var weapon in ownerHumanoid?.activeWeapons ?? [])
            weapon.CancelAndStopAttack();
    }

    /// <summary>Plays the weapon's animation again after an ability has interrupted it.</summary>
    public void AnimationCorrection()
    {
        if (ownerHumanoid is not { activeWeapons: [var weapon, ..] } || !weapon.Alive())
            return;
        weapon.PlayerRelatedAnimCallFromOutside();
        // While a window covers the game, the line above does nothing. The hero would keep the ability's pose until his next attack. Animations of the whole
        // body, such as that of a landing, have already replaced the pose.
        if (!owner.CanOperate && owner.animator.previousLayer > 0)
            weapon.PlayIdleAnimation();
    }

    /// <summary>Queues an ability with an animation, whose first event marks the moment of the hit. Does nothing if there is no such animation.</summary>
    /// <param name="layer">The animation layer that plays the clip.</param>
    /// <param name="begin">Called when the animation starts. Argument: the seconds until <paramref name="strike"/> is called.</param>
    /// <param name="strike">Called at the moment of the hit.</param>
    /// <param name="end">Called at the end of the animation, unless another ability has started by then.</param>
    /// <param name="countsAttacks">
    /// Whether to count the attacks that the owner would have made during the animation. Otherwise frequent abilities could reduce his total damage.
    /// </param>
    internal void QueueAnimated(
        string clipName, int layer, Action strike, Action<float>? begin = null, Action? end = null, bool countsAttacks = false)
    {
        if (GetAnimationClip(clipName) is not { Events: [var hitEvent, ..] } clip)
            return;
        float speedFactor = AttackSpeedFactor;
        pistolAbilityQueue.Enqueue(new(Play, clip.Length / speedFactor, disableOwner: true, countsAttacks));

        void Play()
        {
            int number = ++startedCount;
            owner.animator.animatorComponent.OrNull()?.SetFloat(ZavikAnimator.SpeedMultiplier, speedFactor);
            owner.animator.PlayAnim(clipName, isUnInterruptable: true, isForced: true, layer: layer, doOnEnd: () =>
            {
                if (number == startedCount)
                    end?.Invoke();
            });
            begin?.Invoke(hitEvent.Time / speedFactor);
            this.CallAfter(strike, hitEvent.Time / speedFactor);
        }
    }
}
