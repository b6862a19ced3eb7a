using System.Collections;

namespace Game;

// Abilities that take the owner's whole body wait for each other, and his own attacks wait for them.
public partial class TalentAbilities
{
    /// <summary>An ability that waits for its turn.</summary>
    /// <param name="action">Run as it begins.</param>
    /// <param name="duration">Seconds until the next one may begin.</param>
    /// <param name="disableOwner">Stops the owner's attacks and his aim.</param>
    /// <param name="countsAttacks">The attacks that it takes count all the same.</param>
    public sealed class PistolAbility(Action? action, float duration, bool disableOwner, bool countsAttacks = false)
    {
        public readonly Action? action = action;
        public readonly float duration = duration;
        public readonly bool disableOwner = disableOwner;
        public readonly bool countsAttacks = countsAttacks;
    }

    public readonly Queue<PistolAbility> pistolAbilityQueue = [];
    [NotAuthored] public bool isPistolAbilityPlaying;

    /// <summary>Animated abilities that have begun so far.</summary>
    private int turns;

    /// <summary>How much faster than usual the owner fights: his abilities take as much less time.</summary>
    internal float AttackPace => 1 + MathF.Max(0, owner.stats.GetActualStatCapped(Stat.AttackSpeed)) / 100;

    /// <summary>Starts the next ability when none plays. Whoever falls has had his turn.</summary>
    public void DualPistolsUpdateTick()
    {
        if (owner.IsDead)
            pistolAbilityQueue.Clear();
        if (isPistolAbilityPlaying || !pistolAbilityQueue.TryDequeue(out var next) || Run(PlayPistolAbility(next)) is not { } playing)
            return;
        Run(ManageAttackDisablingCoroutine(playing));
        if (next.countsAttacks)
            Run(GoOnCountingAttacks(playing));
    }

    public IEnumerator PlayPistolAbility(PistolAbility ability)
    {
        var fighter = ability.disableOwner ? ownerHumanoid : null;
        fighter?.ActivateAimController(false);
        if (ability.disableOwner)
            StopAttacks();
        isPistolAbilityPlaying = true;
        ability.action?.Invoke();
        yield return Wait.Seconds(ability.duration);
        if (ST.MasteryManager.activeMasteryCache == WeaponMasteryType.DualPistol)
            fighter?.ActivateAimController(true);
        isPistolAbilityPlaying = false;
    }

    internal void StopAttacks()
    {
        foreach (var weapon in ownerHumanoid?.activeWeapons ?? [])
            weapon.CancelAndStopAttack();
    }

    /// <summary>After an ability has moved the body: what the weapon does now.</summary>
    public void AnimationCorrection()
    {
        if (ownerHumanoid is { activeWeapons: [var weapon, ..] } && weapon.Alive())
            weapon.PlayerRelatedAnimCallFromOutside();
    }

    /// <summary>Queues an ability whose clip marks the moment at which it strikes. Without such a clip nothing happens.</summary>
    /// <param name="layer">The animator's layer that shows the clip.</param>
    /// <param name="begin">As the clip begins; is told the seconds until the strike.</param>
    /// <param name="strike">At the clip's first event.</param>
    /// <param name="end">When the clip is over, unless the next ability has begun.</param>
    /// <param name="countsAttacks">The attacks that the clip takes count all the same: for an ability that would cost more than it brings.</param>
    internal void QueueAnimated(
        string clipName, int layer, Action strike, Action<float>? begin = null, Action? end = null, bool countsAttacks = false)
    {
        if (GetAnimationClip(clipName) is not { Events: [var mark, ..] } clip)
            return;
        float pace = AttackPace;
        pistolAbilityQueue.Enqueue(new(Play, clip.Length / pace, disableOwner: true, countsAttacks));

        void Play()
        {
            int turn = ++turns;
            owner.animator.animatorComponent.OrNull()?.SetFloat(ZavikAnimator.SpeedMultiplier, pace);
            owner.animator.PlayAnim(clipName, isUnInterruptable: true, isForced: true, layer: layer, doOnEnd: () =>
            {
                if (turn == turns)
                    end?.Invoke();
            });
            begin?.Invoke(mark.Time / pace);
            this.CallAfter(strike, mark.Time / pace);
        }
    }
}
