namespace Game;

/// <summary>
/// Base class of objects that the hero uses by standing next to them until a ring is full. If he can't start or is interrupted, the ring starts again as soon
/// as he is free.
/// </summary>
public abstract class ProximityRing : Component
{
    /// <summary>Seconds without contact after which the hero counts as having been away. Longer than the longest frame, which takes 0.1 seconds.</summary>
    private const double AwaySeconds = 0.2;

    /// <summary>Whether the hero has come to use the object and hasn't finished yet.</summary>
    private bool isUsePending;

    /// <summary>Game time at which the hero was last next to the object. Null if he has left since.</summary>
    private double? lastTouch;

    protected static bool canBeInteracted => ST.Hero is { CanOperate: true };

    /// <summary>
    /// Whether the hero has just walked to the object. False if he was placed next to it, for example after a restart. When the game starts, he then enters its
    /// trigger a second time without having left it.
    /// </summary>
    protected bool HasWalkedHere => canBeInteracted && !(Time.Now - lastTouch < AwaySeconds);

    /// <summary>Returns whether the hero can use the object. Called when he enters its trigger.</summary>
    protected abstract bool CanBeUsed();

    protected abstract void Begin();

    /// <param name="maxDistanceSquared">Squared distance beyond which the ring is canceled.</param>
    protected void Fill(float seconds, Action onFull, float maxDistanceSquared = 6.5f, float upOffset = -3) => ST.UIManager.RadialProgress(
        seconds, 0, Transform.Position, () =>
        {
            isUsePending = false;
            onFull();
        }, ST.GameplayManager.player.Transform, Transform, upOffset, iconKey: null, distanceCheck: maxDistanceSquared);

    protected override void TriggerEntered(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        isUsePending = CanBeUsed();
        lastTouch = Time.Now;
        if (isUsePending && canBeInteracted)
            Begin();
    }

    protected override void TriggerStayed(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        lastTouch = Time.Now;
        if (isUsePending && ST.Hero is { HasFreeHands: true })
            Begin();
    }

    protected override void TriggerLeft(Collider other)
    {
        if (other.Object.IsHero())
        {
            isUsePending = false;
            lastTouch = null;
        }
    }
}
