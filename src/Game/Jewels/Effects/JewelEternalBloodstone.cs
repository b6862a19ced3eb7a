namespace Game;

/// <summary>Spikes break out of the ground under the hero's targets. With more stars they also slow enemies and cause an earthquake.</summary>
public sealed class JewelEternalBloodstone : JewelEffect
{
    private const float Cooldown = 5, Radius = 8, SpikeDelay = 0.3f;

    private float earthSpikePerAttackCount => Parameter();
    private float earthSpikeDamagePercent => Parameter();
    private float earthSpikeBleedDuration => Parameter();
    private float earthSpikeBleedTickRate => Parameter();
    private float earthSpikeBleedDamagePercent => Parameter();
    private float earthSpikeSlowPercent => Parameter();
    private float earthSpikeSlowDuration => Parameter();
    private float earthQuakeDamagePercent => Parameter();
    private float earthQuakeTickRate => Parameter();
    private float earthQuakeTargetCap => Parameter();
    private float earthQuakeDuration => Parameter();
    private float earthQuakeBleedDamagePercent => Parameter();
    private float earthQuakeBleedDuration => Parameter();
    private float earthQuakeBleedTickRate => Parameter();

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsDue(attackCount % earthSpikePerAttackCount == 0))
            return;
        InitCooldown(Cooldown);
        var center = GetCenterOfTargets();
        SpawnVfx("EternalBloodstone_EarthSpike", center, 2.5f);
        float spike = GetDamage(earthSpikeDamagePercent), quake = GetDamage(earthQuakeDamagePercent);
        DelayedAction(() =>
        {
            var hitActors = ST.GameplayManager.GetEnemiesInArea(center, Radius);
            if (IsStarUnlocked(3))
            {
                var (vfx, duration) = IsStarUnlocked(5)
                    ? ("EternalBloodstone_EarthquakeLong", earthQuakeDuration) : ("EternalBloodstone_EarthquakeShort", 2 * earthQuakeTickRate);
                SpawnArea(vfx, center, duration, earthQuakeTickRate, actor => Hit(actor, quake, "Bloodstone Earthquake"))?.maxTargets = earthQuakeTargetCap;
            }
            foreach (var actor in hitActors)
            {
                Hit(actor, spike, "Bloodstone Earth Spike");
                Afflict(
                    actor, ST.Percent(spike, earthSpikeBleedDamagePercent), earthSpikeBleedDuration, earthSpikeBleedTickRate, DecayingDamageType.Bleed,
                    "Earth Spike Bleed");
                if (IsStarUnlocked(2))
                    actor.SetSlow(earthSpikeSlowPercent, earthSpikeSlowDuration);
                if (IsStarUnlocked(5))
                    Afflict(
                        actor, ST.Percent(quake, earthQuakeBleedDamagePercent), earthQuakeBleedDuration, earthQuakeBleedTickRate, DecayingDamageType.Bleed,
                        "Earthquake Bleed");
            }
        }, SpikeDelay);
    }
}
