using System.Numerics;

namespace Game;

/// <summary>Releases a poison nova around a target. With more stars it also reduces armor, and poisoned enemies explode when they die.</summary>
public sealed class JewelEternalCinnabar : JewelEffect
{
    private const string poisonNovaDebuffAuraKey = "EternalCinnabar_PoisonNova";
    private const float Cooldown = 3.25f, NovaRadius = 7, DeathExplodeScaleComparedToMainNova = 0.75f, MaxExplosionDelay = 0.1f;
    private const int maxConcurrentExplodes = 20;

    public enum NovaStyle
    {
        Big = 0,

        /// <summary>The nova around a poisoned enemy that has died.</summary>
        Small = 1,
    }

    private float poisonNovaAttackCount => Parameter();
    private float poisonNovaDamagePercent => Parameter();
    private float poisonNovaPoisonDotDamagePercent => Parameter();
    private float poisonNovaPoisonTickRate => Parameter();
    private float poisonNovaPoisonDuration => Parameter();
    private float poisonNovaTargetCap => Parameter();
    private float poisonNovaArmorReduction => Parameter();
    private float poisonNovaBonusDamage => Parameter();
    private float poisonNovaBonusDamageHP => Parameter();
    private float poisonNovaExplodeDamage => Parameter();

    private int activeExplodes;

    /// <summary>Enemies whose armor has been reduced. Their armor is restored when the jewel is removed.</summary>
    private readonly HashSet<QVActor> markedActors = [];

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsDue(IsNth(attackCount, poisonNovaAttackCount)) || FirstTarget is not { } target)
            return;
        InitCooldown(Cooldown);
        TriggerPoisonNova(NovaStyle.Big, target.Transform.Position);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (GameLoop.IsEnding)
            return;
        foreach (var actor in markedActors)
            CleanupActor(actor);
        markedActors.Clear();
    }

    private void TriggerPoisonNova(NovaStyle style, Vector3 pos)
    {
        bool isSmall = style == NovaStyle.Small;
        float size = isSmall ? DeathExplodeScaleComparedToMainNova : 1;
        var center = pos + Vector3.UnitY * 1.5f;
        if (SpawnVfx("EternalCinnabar_PoisonNova", center, 2.5f) is { } effect && isSmall)
            effect.Transform.LocalScale = new(size);
        float basic = GetDamage(poisonNovaDamagePercent);
        int hits = 0;
        foreach (var actor in ST.GameplayManager.GetEnemiesInArea(center, NovaRadius * size))
        {
            if (!actor.Alive() || actor.IsDead)
                continue;
            if (poisonNovaTargetCap <= hits++)
                break;
            float hit = basic;
            if (IsStarUnlocked(3) && actor.CurrentHealthPercent > poisonNovaBonusDamageHP)
                hit += ST.Percent(basic, poisonNovaBonusDamage);
            if (isSmall)
                hit = ST.Percent(hit, poisonNovaExplodeDamage);
            Hit(actor, hit, "Cinnabar Poison Nova");
            Afflict(
                actor, ST.Percent(hit, poisonNovaPoisonDotDamagePercent), poisonNovaPoisonDuration, poisonNovaPoisonTickRate, DecayingDamageType.Poison,
                "Poison Nova");
            Mark(actor);
        }
    }

    private void Mark(QVActor actor)
    {
        if (!IsStarUnlocked(2) || !actor.Alive() || actor.IsDead || actor.IsAuraExists(poisonNovaDebuffAuraKey))
            return;
        actor.AddAura(poisonNovaDebuffAuraKey);
        actor.stats.RemoveStat(Stat.Armor, poisonNovaArmorReduction);
        if (IsStarUnlocked(5))
            actor.OnDeathProvideSelf += OnActorDeath;
        markedActors.RemoveWhere(static marked => !marked.Alive());
        markedActors.Add(actor);
    }

    private void OnActorDeath(QVActor dead)
    {
        if (!this.Alive())
            return;
        dead.OnDeathProvideSelf -= OnActorDeath;
        markedActors.Remove(dead);
        if (activeExplodes >= maxConcurrentExplodes)
            return;
        activeExplodes++;
        var position = dead.Transform.Position;
        DelayedAction(() =>
        {
            TriggerPoisonNova(NovaStyle.Small, position);
            activeExplodes--;
        }, Rng.Between(0, MaxExplosionDelay));
    }

    private void CleanupActor(QVActor actor)
    {
        if (!actor.Alive())
            return;
        actor.OnDeathProvideSelf -= OnActorDeath;
        if (!actor.IsAuraExists(poisonNovaDebuffAuraKey))
            return;
        actor.RemoveAura(poisonNovaDebuffAuraKey);
        actor.stats.AddStat(Stat.Armor, poisonNovaArmorReduction);
    }
}
