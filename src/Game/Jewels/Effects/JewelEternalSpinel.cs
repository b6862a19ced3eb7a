using System.Numerics;

namespace Game;

/// <summary>Lightning strikes the hero's targets. With more stars it also leaves shocked ground, strikes twice and can stagger bosses.</summary>
public sealed class JewelEternalSpinel : JewelEffect
{
    /// <summary>Key of the cooldown for staggering bosses. It is stored in the save, so removing the jewel doesn't reset it.</summary>
    private const string StunCooldown = "SpinelBossStun";
    private const float Radius = 4, EchoDelay = 0.4f, HitDelay = 0.12f, MinInterval = 0.05f;

    public enum LightningType
    {
        PrimaryStrike = 0,
        EchoStrike = 1,
    }

    private float lightningStrikeAttackCount => Parameter();
    private float lightningStrikeDamagePercent => Parameter();
    private float shockedGroundDamagePercent => Parameter();
    private float shockedGroundDamageInterval => Parameter();
    private float shockedGroundDuration => Parameter();
    private float lightningStrikeEchoDamagePercent => Parameter();
    private float lightningStrikeStunChance => Parameter();
    private float lightningStrikeStunCooldown => Parameter();

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsNth(attackCount, lightningStrikeAttackCount))
            return;
        var position = GetCenterOfTargets();
        StrikeLightning(position, LightningType.PrimaryStrike);
        if (IsStarUnlocked(3))
            DelayedAction(() => StrikeLightning(position, LightningType.EchoStrike), EchoDelay);
    }

    private void StrikeLightning(Vector3 strikePos, LightningType strikeType)
    {
        SpawnVfx("EternalSpinel_LightningCrash", strikePos, 1.5f);
        float damage = GetDamage(lightningStrikeDamagePercent), tick = ST.Percent(damage, shockedGroundDamagePercent);
        bool isPrimary = strikeType == LightningType.PrimaryStrike;
        DelayedAction(() =>
        {
            foreach (var actor in ST.GameplayManager.GetEnemiesInArea(strikePos, Radius))
                if (isPrimary)
                {
                    Hit(actor, damage, "Spinel Lightning Strike");
                    TryStun(actor);
                }
                else
                    Hit(actor, ST.Percent(damage, lightningStrikeEchoDamagePercent), "Spinel Lightning Echo");
            if (isPrimary && IsStarUnlocked(2))
                SpawnArea(
                    "EternalSpinel_LightningField", strikePos, shockedGroundDuration, MathF.Max(MinInterval, shockedGroundDamageInterval),
                    actor => Hit(actor, tick, "Shocked Ground"));
        }, HitDelay);
    }

    private void TryStun(QVActor actor)
    {
        if (!IsStarUnlocked(5) || !actor.Alive() || actor.IsDead || !actor.CanBeTargeted || !actor.CanTakeDamage)
            return;
        var cooldowns = ST.GameplayManager.cooldownController;
        if (cooldowns.IsOnCooldown(StunCooldown) || !Rng.Percent(lightningStrikeStunChance) || actor is not EnemyBoss boss || !boss.ForcedStagger())
            return;
        ST.GameplayManager.auraTrackerController.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey("Spinel Stun"), duration: lightningStrikeStunCooldown);
        cooldowns.StartCooldown(StunCooldown, lightningStrikeStunCooldown);
    }
}
