namespace Game;

/// <summary>Throws nothing: the ground bursts under every target.</summary>
public abstract class QVStoneOrb : QVRangedWeapon
{
    private const float BlastAfter = 0.225f;
    private const float BlastRadius = 1.5f;
    private const float BlastVfxLife = 4;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("StoneCast", 1, 0.85f, 1);
        foreach (var target in owner.targeter.activeTargets)
            Blast(target);
        this.CallAfter(() => PlaySound("StoneHit", 1, 0.85f, 1), 0.2f);
        this.CallAfter(() => PlaySound("HitType1", 1, 0.85f, 1), 0.4f);
    }

    /// <summary>What the blast at an enemy deals to each it reaches; below 0 the owner's own damage.</summary>
    protected virtual float DamageAgainst(QVActor enemy) => -1;

    protected virtual void Struck(QVActor aimedAt, float damage) { }

    private void Blast(QVActor enemy)
    {
        if (!enemy.Alive())
            return;
        if (onHitVfx is { } burst)
            ST.GameplayManager.ShowVfx(burst, enemy.Transform.Position, Rotations.FromEuler(0, Rng.Between(0, 360), 0), BlastVfxLife);
        float damage = DamageAgainst(enemy);
        this.CallAfter(
            () =>
            {
                if (!enemy.Alive() || enemy.isDead)
                    return;
                foreach (var near in ST.GameplayManager.GetEnemiesInArea(enemy.Transform.Position, BlastRadius))
                {
                    DealDamage(near, damage);
                    Struck(enemy, damage);
                }
            },
            BlastAfter);
    }
}

public sealed class QVWeaponCrudeStoneOrb : QVStoneOrb;

/// <summary>Strikes bosses harder, and sets fire to the one it was aimed at.</summary>
public sealed class QVWeaponObsidianOrb : QVStoneOrb
{
    private const float BlastDamage = 4;
    private const float BossFactor = 4;
    private const float BurnChance = 0.3f;
    private const float BurnFactor = 4;

    protected override float DamageAgainst(QVActor enemy) =>
        BlastDamage * owner.GetDamage()
        * (itemRank >= ItemRank.Celestial && enemy is Enemy { genericType: EnemyGenericType.BossMob } ? BossFactor : 1);

    protected override void Struck(QVActor aimedAt, float damage)
    {
        if (Rng.Value < BurnChance)
            Burn(aimedAt, BurnFactor * damage, 2, 0.49f, DecayingDamageType.Fire);
    }
}
