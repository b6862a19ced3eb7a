using System.Numerics;

namespace Game;

/// <summary>A group of traps that are active while the hero is near.</summary>
public class TrapController : Component
{
    private const float StartDelay = 0.5f;

    /// <summary>A trap and its timing.</summary>
    [Authored]
    public sealed class TrapEntry
    {
        public WorldTrap? trap;

        /// <summary>Seconds between the start of the group and the trap's first attack.</summary>
        public float delayBeforeTrigger;
        public float delayBetweenTriggers = 3;
        [NotAuthored] public bool isTriggered;
        private Call next;

        /// <summary>Starts the trap after its delay, even if the hero has left in the meantime. It then runs until the next reset of the group.</summary>
        internal void StartLater(TrapController context) => Calls.After(context, delayBeforeTrigger, () =>
        {
            if (trap.Alive() && !isTriggered && context.isReady && context.Object.ActiveInHierarchy)
                StartTriggerLoop(context);
        });

        public void StartTriggerLoop(TrapController context)
        {
            StopTriggerLoop(context);
            isTriggered = true;
            Fire(context);
        }

        public void StopTriggerLoop(TrapController context)
        {
            next.Cancel();
            isTriggered = false;
        }

        private void Fire(TrapController context)
        {
            if (!trap.Alive())
                return;
            trap.Executed();
            next = Calls.After(context, delayBetweenTriggers, () => Fire(context));
        }
    }

    /// <summary>Whether the traps are ready from the start. Otherwise call <see cref="StartTrap"/>.</summary>
    public bool startOnAwake = true;

    /// <summary>Minimum number of seconds between starting and resetting the traps.</summary>
    public float activationCooldown = 0.5f;
    public List<TrapEntry> traps = [];

    /// <summary>Squared distance within which the hero starts the traps.</summary>
    public float distance = 2700;

    [NotAuthored] public bool isReady;
    [NotAuthored] public bool trapsAreReset = true;
    [NotAuthored] public bool trapsActive;
    [NotAuthored] public float lastActivationTime;

    private static PlayerController? player => ST.Hero;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.World, () => this.CallAfter(() => isReady |= startOnAwake, StartDelay));

    public void StartTrap() => isReady = true;

    public void StopTrap()
    {
        if (!isReady)
            return;
        isReady = false;
        ResetTraps();
    }

    protected override void Frame()
    {
        if (!isReady || player is not { } hero)
            return;
        bool isNear = Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) <= distance;
        if (isNear != trapsAreReset || Time.Now - lastActivationTime <= activationCooldown)
            return;
        lastActivationTime = (float)Time.Now;
        trapsAreReset = !isNear;
        if (isNear)
            TriggerTraps();
        else
            ResetTraps();
    }

    private void TriggerTraps()
    {
        trapsActive = true;
        foreach (var entry in traps)
            if (entry.trap.Alive() && !entry.isTriggered)
                entry.StartLater(this);
    }

    private void ResetTraps()
    {
        foreach (var entry in traps)
            entry.StopTriggerLoop(this);
        trapsActive = false;
    }
}
