using System.Numerics;

namespace Game;

/// <summary>A blade in each hand; they strike in turns, and the main one does the work of both.</summary>
public abstract class QVDoubleBlades : QVMeleeWeapon
{
    protected abstract float Reach { get; }

    protected void Strike(AnimationEvent? animationEvent)
    {
        bool isLeft = animationEvent?.Number is null or 0;
        Vector3 forward = owner.Forward, place = OwnerPlace + Vector3.UnitY;
        Slash(place + forward * 0.65f + owner.Right * (isLeft ? -0.25f : 0.25f), Rotations.Look(-forward), 1.5f, isLeft);
        if (Sweep(place + forward * 1.75f, SweepRadius(Reach)))
            this.CallAfter(() => PlaySound("BladeHit", 0.6f, 0.9f, 1), 0.1f);
    }
}

public sealed class QVWeaponIronBlades : QVDoubleBlades
{
    protected override float Reach => 0.9f;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        if (isDualPart)
            return;
        Strike(animationEvent);
        PlaySound("BladeSwing", 0.5f, 0.8f, 1.1f);
    }
}

/// <summary>Now and then they strike everybody around, and perfect ones make wounds and poison worse.</summary>
public sealed class QVWeaponShadowBlades : QVDoubleBlades
{
    /// <summary>In percent.</summary>
    private const float StrikeChance = 25;

    private const float StrikeRadius = 6.5f;
    private const float StrikeDamage = 21;

    public SceneObject? slashStrike;

    /// <summary>Bleeding and poison damage of an eternal pair.</summary>
    public float shadowBladesBuff = 200;

    private RankBuff? buff;

    protected override float Reach => 1.15f;

    protected override void Started()
    {
        base.Started();
        if (dummyItem || isDualPart || itemData is null)
            return;
        buff = new(this, ItemRank.Eternal, shadowBladesBuff, Stat.BleedDamage, Stat.PoisonDamage);
        buff.Enable();
    }

    protected override void Activated() => buff?.Enable();

    protected override void Deactivated() => buff?.Disable();

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        if (isDualPart)
            return;
        Strike(animationEvent);
        PlaySound("ShadowBlade", 1, 0.9f, 1);
        if (Rng.Value * 100 < StrikeChance)
            StrikeAround();
    }

    private void StrikeAround()
    {
        float amount = StrikeDamage * owner.GetDamage();
        slashStrike?.Instantiate(OwnerPlace, Quaternion.Identity).Destroy(1.5);
        foreach (var enemy in ST.GameplayManager.GetEnemiesInArea(OwnerPlace, StrikeRadius))
        {
            LabelledHit(enemy, "Slashing Strike", amount);
            if (itemRank < ItemRank.Celestial1)
                continue;
            Burn(enemy, amount, 2, 0.49f, DecayingDamageType.Bleed);
            Burn(enemy, amount, 3, 0.74f, DecayingDamageType.Poison);
        }
    }
}
