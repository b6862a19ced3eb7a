namespace Game;

/// <summary>Takes the hero a moment: a ring fills while he stands there. Whoever is kept from it or interrupted begins as soon as he can.</summary>
public abstract partial class ProximityRing : Component
{
    /// <summary>He has come for it and not finished.</summary>
    private bool isAwaited;

    protected static bool canBeInteracted => ST.Hero is { CanOperate: true };

    /// <summary>Whether it is for him who comes now.</summary>
    protected abstract bool Invites();

    protected abstract void Begin();

    /// <param name="reach">The largest distance, squared.</param>
    protected void Fill(float seconds, Action onFull, float reach = 6.5f, float upOffset = -3) => ST.UIManager.RadialProgress(
        seconds, 0, Transform.Position, () =>
        {
            isAwaited = false;
            onFull();
        }, ST.GameplayManager.player.Transform, Transform, upOffset, iconKey: null, distanceCheck: reach);

    protected override void TriggerEntered(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        isAwaited = Invites();
        if (isAwaited && canBeInteracted)
            Begin();
    }

    protected override void TriggerStayed(Collider other)
    {
        if (isAwaited && other.Object.IsHero() && ST.Hero is { HasFreeHands: true })
            Begin();
    }

    protected override void TriggerLeft(Collider other) => isAwaited &= !other.Object.IsHero();
}
