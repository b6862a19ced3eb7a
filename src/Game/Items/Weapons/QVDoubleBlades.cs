using System.Numerics;

namespace Game;

/// <summary>Base class of double blades. The two blades strike alternately, but only the component of the first one deals damage.</summary>
public abstract class QVDoubleBlades : QVMeleeWeapon
{
    protected abstract float RadiusFactor { get; }

    protected void AttackWithBlade(AnimationEvent? animationEvent)
    {
        bool isLeft = animationEvent?.Number is null or 0;
        Vector3 forward = owner.Forward, position = OwnerPosition + Vector3.UnitY;
        Slash(position + forward * 0.65f + owner.Right * (isLeft ? -0.25f : 0.25f), Rotations.Look(-forward), 1.5f, isLeft);
        if (Sweep(position + forward * 1.75f, SweepRadius(RadiusFactor)))
            this.CallAfter(() => PlaySound("BladeHit", volume: 0.6f, lowestPitch: 0.9f, highestPitch: 1), 0.1f);
    }
}

public sealed class QVWeaponIronBlades : QVDoubleBlades
{
    protected override float RadiusFactor => 0.9f;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        if (isDualPart)
            return;
        AttackWithBlade(animationEvent);
        PlaySound("BladeSwing", volume: 0.5f, lowestPitch: 0.8f, highestPitch: 1.1f);
    }
}

/// <summary>Double blades that sometimes hit all nearby enemies. At rank Eternal, they also increase bleed and poison damage.</summary>
public sealed class QVWeaponShadowBlades : QVDoubleBlades
{
    /// <summary>Chance of each attack to hit all nearby enemies, in percent.</summary>
    private const float StrikeChance = 25;

    private const float StrikeRadius = 6.5f;
    private const float StrikeDamage = 21;

    public SceneObject? slashStrike;

    /// <summary>Bonus to bleed and poison damage at rank Eternal, in percent.</summary>
    public float shadowBladesBuff = 200;

    private RankBonus? bonus;

    protected override float RadiusFactor => 1.15f;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (dummyItem || isDualPart || itemData is null)
            return;
        bonus = new(this, ItemRank.Eternal, shadowBladesBuff, Stat.BleedDamage, Stat.PoisonDamage);
        bonus.Enable();
    }

    protected override void Activated() => bonus?.Enable();

    protected override void Deactivated() => bonus?.Disable();

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        if (isDualPart)
            return;
        AttackWithBlade(animationEvent);
        PlaySound("ShadowBlade", volume: 1, lowestPitch: 0.9f, highestPitch: 1);
        if (Rng.Percent(StrikeChance))
            HitNearbyEnemies();
    }

    private void HitNearbyEnemies()
    {
        float amount = StrikeDamage * owner.GetDamage();
        slashStrike?.Instantiate(OwnerPosition, Quaternion.Identity).Destroy(1.5);
        foreach (var enemy in ST.GameplayManager.GetEnemiesInArea(OwnerPosition, StrikeRadius))
        {
            LabeledHit(enemy, "Slashing Strike", amount);
            if (itemRank < ItemRank.Celestial1)
                continue;
            DealDamageOverTime(enemy, amount, 2, 0.49f, DecayingDamageType.Bleed);
            DealDamageOverTime(enemy, amount, 3, 0.74f, DecayingDamageType.Poison);
        }
    }
}
