using System.Numerics;

namespace Game;

/// <summary>A staff whose shots are followed by jaws of fire. They bite all enemies at the target and deal more damage to bosses.</summary>
public sealed class QVWeaponIncendius : QVRangedWeapon
{
    private const float BiteDamage = 5;
    private const float BiteRadius = 3;
    private const float BiteDelay = 0.6f;
    private const float BossFactor = 3;

    public SceneObject? incendiusBite;

    /// <summary>Bonus to fire damage over time at rank Celestial2 and above, in percent.</summary>
    public float incendiusBurnBuff = 75;

    private RankBonus? bonus;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (dummyItem || itemData is null)
            return;
        bonus = new(this, ItemRank.Celestial2, incendiusBurnBuff, Stat.FireDotDamage);
        bonus.Enable();
    }

    protected override void Activated() => bonus?.Enable();

    protected override void Deactivated() => bonus?.Disable();

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("IncendiusAttack", volume: 1, lowestPitch: 0.8f, highestPitch: 1);
        foreach (var target in owner.targeter.activeTargets)
        {
            if (!target.Alive() || target.isDead)
                continue;
            AddGuidedProjectile(target, 7, ease: ZavikEase.InQuad);
            Bite(target.center.Position);
        }
    }

    private void Bite(Vector3 position)
    {
        incendiusBite?.Instantiate(position, Quaternion.Identity).Destroy(1.5);
        float damage = BiteDamage * owner.GetDamage();
        this.CallAfter(
            () =>
            {
                foreach (var enemy in ST.GameplayManager.GetEnemiesInArea(position, BiteRadius))
                {
                    if (!enemy.Alive() || enemy.isDead)
                        continue;
                    float amount = enemy is Enemy { IsBoss: true } ? damage * BossFactor : damage;
                    LabeledHit(enemy, "Incendius Bite", amount);
                    if (itemRank >= ItemRank.Celestial1)
                        DealDamageOverTime(enemy, amount, 2, 0.49f, DecayingDamageType.Fire);
                }
                PlaySound("IncendiusBite", volume: 1, lowestPitch: 0.8f, highestPitch: 1);
            },
            BiteDelay);
    }
}
