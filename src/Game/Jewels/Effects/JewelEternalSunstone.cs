using System.Numerics;

namespace Game;

/// <summary>Summons hydras behind the hero. They spit fire at his first target.</summary>
public sealed class JewelEternalSunstone : JewelEffect
{
    private const string HydraIdleState = "Idle", HydraAttackState = "Attack", Poof = "EnemyDeathPoof";
    private const float SquaredRange = 400, TurnSpeed = 5, MinInterval = 0.05f;

    private float spawnEveryAttackCount => Parameter();
    private float hydraDamagePercent => Parameter();
    private float hydraBurnDamagePercent => Parameter();
    private float hydraDuration => Parameter();
    private float hydraMaxCount => Parameter();
    private float hydraBurnTickRate => Parameter();
    private float hydraBurnDuration => Parameter();
    private float hydraAttackInterval => Parameter();
    private float hydraExtendedDuration => Parameter();
    private float hydraIncreasedCount => Parameter();
    private float hydraExplodeDamage => Parameter();
    private float hydraExplodeBurnDamage => Parameter();
    private float hydraExplodeBurnTickRate => Parameter();
    private float hydraExplodeBurnDuration => Parameter();
    private float hydraExplodeArea => Parameter();

    private int getMaxHydras => (int)(IsStarUnlocked(3) ? hydraIncreasedCount : hydraMaxCount);

    private float getHydraDuration => IsStarUnlocked(2) ? hydraExtendedDuration : hydraDuration;

    /// <summary>The current hydras, oldest first.</summary>
    private readonly List<HydraInstance> activeHydras = [];

    private sealed class HydraInstance(Animator anim, float timeLeft)
    {
        public readonly Animator anim = anim;
        public float timeLeft = timeLeft, attackCdLeft;
    }

    protected override void OnAttackHit(int attackCount)
    {
        // If the maximum number of hydras is reached, the new one isn't skipped. It appears at the first attack after another hydra has disappeared.
        if (!IsDue(IsNth(attackCount, spawnEveryAttackCount)) || activeHydras.Count >= getMaxHydras)
            return;
        InitCooldown(0);
        var position = ST.OnGround(ST.GetRandomPositionBehind(player.Transform, distanceBehind: 5, lateralRange: 8, verticalRange: 0));
        float duration = getHydraDuration;
        SpawnVfx(Poof, position, 1);
        DelayedAction(() => SpawnVfx(Poof, position, 1), duration);
        if (SpawnVfx("EternalSunstone_Hydra", position, duration)?.GetInChildren<Animator>() is { } animator)
            activeHydras.Add(new(animator, duration));
    }

    protected override void Frame()
    {
        if (activeHydras.Count == 0 || player.IsDead)
            return;
        var target = FirstTarget;
        for (int i = activeHydras.Count - 1; i >= 0; i--)
        {
            var hydra = activeHydras[i];
            hydra.timeLeft -= Time.Step;
            if (hydra.anim.Alive() && hydra.timeLeft > 0)
            {
                Fight(hydra, target);
                continue;
            }
            PoofAndDestroy(hydra);
            activeHydras.RemoveAt(i);
        }
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (!GameLoop.IsEnding)
            activeHydras.ForEach(PoofAndDestroy);
        activeHydras.Clear();
    }

    private void Fight(HydraInstance hydra, QVActor? target)
    {
        hydra.attackCdLeft -= Time.Step;
        if (target is null)
        {
            if (hydra.anim.CurrentState().Name != HydraIdleState)
                hydra.anim.Play(HydraIdleState);
            return;
        }
        var body = hydra.anim.Transform;
        var direction = target.Transform.Position - body.Position;
        if (direction.Flat().LengthSquared() > 1e-6f)
            body.Rotation = Quaternion.Slerp(body.Rotation, Rotations.Look(direction.Flat()), Math.Clamp(Time.Step * TurnSpeed, 0, 1));
        if (hydra.attackCdLeft > 0 || direction.LengthSquared() > SquaredRange)
            return;
        hydra.attackCdLeft = MathF.Max(MinInterval, hydraAttackInterval);
        hydra.anim.Play(HydraAttackState);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: true, ST.ContentManager.GetPrefabNonAsync("EternalSunstone_Fireball"), body.Position + Vector3.UnitY * 1.5f, new(player, target),
            ProjectileOnHit, travelSpeed: 7));
    }

    private static void PoofAndDestroy(HydraInstance hydra)
    {
        if (!hydra.anim.Alive())
            return;
        SpawnVfx(Poof, hydra.anim.Transform.Position, 1);
        hydra.anim.Object.Destroy();
    }

    private void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!this.Alive() || !actors.receiver.Alive() || actors.receiver.IsDead)
            return;
        float damage = GetDamage(hydraDamagePercent);
        Hit(actors.receiver, damage, "Sunstone Hydra");
        Afflict(actors.receiver, ST.Percent(damage, hydraBurnDamagePercent), hydraBurnDuration, hydraBurnTickRate, DecayingDamageType.Fire, "Hydra Burn");
        SpawnVfx(IsStarUnlocked(5) ? "EternalSunstone_FireballHit_AOE" : "EternalSunstone_FireballHit", hitPosition, 1.5f);
        if (!IsStarUnlocked(5))
            return;
        float burst = ST.Percent(damage, hydraExplodeDamage);
        foreach (var actor in LivingEnemies(hitPosition, hydraExplodeArea))
        {
            Hit(actor, burst, "Sunstone Hydra Explode");
            Afflict(
                actor, ST.Percent(burst, hydraExplodeBurnDamage), hydraExplodeBurnDuration,
                hydraExplodeBurnTickRate, DecayingDamageType.Fire, "Hydra Explode Burn");
        }
    }
}
