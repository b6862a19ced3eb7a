namespace Game;

/// <summary>Base class of stone orbs. Instead of firing projectiles, they make the ground explode under each target.</summary>
public abstract class QVStoneOrb : QVRangedWeapon
{
    private const float BlastDelay = 0.225f;
    private const float BlastRadius = 1.5f;
    private const float BlastVfxSeconds = 4;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("StoneCast", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        foreach (var target in owner.targeter.activeTargets)
            Blast(target);
        this.CallAfter(() => PlaySound("StoneHit", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.2f);
        this.CallAfter(() => PlaySound("HitType1", volume: 1, lowestPitch: 0.85f, highestPitch: 1), 0.4f);
    }

    /// <summary>Returns the damage that a blast under an enemy deals to each enemy it hits. If negative, the owner's own damage is used.</summary>
    protected virtual float GetBlastDamage(QVActor enemy) => -1;

    /// <summary>Called for each enemy that a blast hits.</summary>
    /// <param name="aimedAt">The enemy that the blast was aimed at.</param>
    protected virtual void OnBlastHit(QVActor aimedAt, float damage) { }

    private void Blast(QVActor enemy)
    {
        if (!enemy.Alive())
            return;
        if (onHitVfx is { } burst)
            ST.GameplayManager.ShowVfx(burst, enemy.Transform.Position, Rotations.FromEuler(0, Rng.Between(0, 360), 0), BlastVfxSeconds);
        float damage = GetBlastDamage(enemy);
        this.CallAfter(
            () =>
            {
                if (!enemy.Alive() || enemy.isDead)
                    return;
                foreach (var near in ST.GameplayManager.GetEnemiesInArea(enemy.Transform.Position, BlastRadius))
                {
                    DealDamage(near, damage);
                    OnBlastHit(enemy, damage);
                }
            },
            BlastDelay);
    }
}

public sealed class QVWeaponCrudeStoneOrb : QVStoneOrb;

/// <summary>A stone orb that can burn its target. At rank Celestial and above, it deals more damage to bosses.</summary>
public sealed class QVWeaponObsidianOrb : QVStoneOrb
{
    private const float BlastDamage = 4;
    private const float BossFactor = 4;
    private const float BurnChance = 0.3f;
    private const float BurnFactor = 4;

    protected override float GetBlastDamage(QVActor enemy) =>
        BlastDamage * owner.GetDamage()
        * (itemRank >= ItemRank.Celestial && enemy is Enemy { IsBoss: true } ? BossFactor : 1);

    protected override void OnBlastHit(QVActor aimedAt, float damage)
    {
        if (Rng.Value < BurnChance)
            DealDamageOverTime(aimedAt, BurnFactor * damage, 2, 0.49f, DecayingDamageType.Fire);
    }
}
