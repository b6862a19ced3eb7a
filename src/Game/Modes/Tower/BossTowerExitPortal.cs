namespace Game;

/// <summary>The portal through which the hero leaves the tower.</summary>
public class BossTowerExitPortal : Component
{
    private bool triggered;

    protected override void TriggerEntered(Collider other)
    {
        if (triggered || !other.Object.IsHero())
            return;
        triggered = true;
        ST.GameplayManager.EndBossTower(null);
    }
}
