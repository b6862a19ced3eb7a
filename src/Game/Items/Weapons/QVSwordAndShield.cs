using System.Numerics;

namespace Game;

/// <summary>Base class of swords with a shield on the other arm.</summary>
public abstract class QVSwordAndShield : QVMeleeWeapon
{
    public SceneObject shield = null!;
    public Vector3 shieldHolsteredPosition;
    public Vector3 shieldHolsteredRotation;
    public Vector3 shieldDrawnPosition;
    public Vector3 shieldDrawnRotation;

    protected override void Created() => secondaryPart = new()
    {
        gameObject = shield,
        holsteredPosition = shieldHolsteredPosition,
        holsteredRotation = shieldHolsteredRotation,
        onHandPosition = shieldDrawnPosition,
        onHandRotation = shieldDrawnRotation,
    };

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        Vector3 forward = owner.Forward, position = OwnerPosition + Vector3.UnitY;
        Slash(position + forward * 0.7f, Rotations.Look(-forward) * Rotations.FromEuler(0, 25, 0), 1.5f);
        if (Sweep(position + forward * 1.5f, SweepRadius(1.04f)))
            this.CallAfter(() => PlaySound("BladeHit", volume: 0.6f, lowestPitch: 0.9f, highestPitch: 1), 0.1f);
        PlaySound("BladeSwing", volume: 0.5f, lowestPitch: 0.8f, highestPitch: 1.1f);
    }
}

public sealed class QVWeaponIronSwordandShield : QVSwordAndShield;

/// <summary>A sword that deals extra damage to enemies with little health. At rank Divine1 and above, it kills normal enemies instantly instead.</summary>
public sealed class QVWeaponOathkeeper : QVSwordAndShield
{
    private const string UnworthyBonus = "Unworthy Bonus";
    private const float BurnChance = 0.3f;
    private const float BurnDamage = 30;

    public SceneObject? executeVfx;

    /// <summary>Percentage of health at or below which the sword's effects apply to an enemy.</summary>
    public float oathkeeperHpThreshold = 20;

    /// <summary>Extra damage, as a percentage of the damage just dealt.</summary>
    public float oathkeeperDamageIncrease = 30;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (dummyItem || isDualPart || itemData is null)
            return;
        owner.OnDamageDone.While(this, ApplyUnworthyBonus);
        owner.OnDecayingDamageDone.While(this, OnTick);
    }

    private void OnTick(DecayingDamageType type, float damage, string source, QVActor target) => ApplyUnworthyBonus(target, damage, source);

    private void ApplyUnworthyBonus(QVActor target, float damage, string? source)
    {
        if (!target.Alive() || target is not Enemy { CanTakeDamage: true, type: not EnemyType.PracticeDummy } enemy
            || enemy.genericType is EnemyGenericType.Crate or EnemyGenericType.LootGoblin
            || source == SourceOf(UnworthyBonus)
            || enemy.CurrentHealthPercent > oathkeeperHpThreshold)
            return;
        if (enemy.genericType != EnemyGenericType.NormalMob)
        {
            if (itemRank >= ItemRank.Celestial2 && Rng.Value < BurnChance)
                DealDamageOverTime(enemy, BurnDamage * owner.GetDamage(), 2, 0.49f, DecayingDamageType.Fire);
        }
        else if (itemRank >= ItemRank.Divine1)
        {
            executeVfx?.Instantiate(enemy.center.Position, Quaternion.Identity).Destroy(1.5);
            PlaySound("EchoStrike");
            enemy.InstantDeath();
            return;
        }
        LabeledHit(enemy, UnworthyBonus, ST.Percent(damage, oathkeeperDamageIncrease), ignoreAmplifications: true);
    }
}
