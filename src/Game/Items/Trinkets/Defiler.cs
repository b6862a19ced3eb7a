using System.Numerics;

namespace Game;

/// <summary>
/// A trinket that sometimes defiles the ground under enemies the owner hits. Defiled ground damages enemies. At rank Celestial and above, it also grants
/// bonuses to the owner.
/// </summary>
public sealed class Defiler : QVTrinket
{
    /// <summary>Chance of each hit to defile the ground, in percent.</summary>
    private const float appearChance = 1;

    private const float damageInterval = 0.5f;
    private const float DivineSize = 1.5f, GrowthPerTick = 0.1f, FadeSeconds = 0.7f;

    public FlamethrowerController defilePrefab = null!;

    // Increases at rank Divine and above, in percent.
    public float divineSizeIncrease = 50;
    public float divineDamageIncrease = 15;

    // Bonuses for the owner while he stands on defiled ground.
    public float eternalBuff = 15;
    public float celestialHpRegen = 1000;

    public float duration = 6;

    /// <summary>Maximum number of defiled areas at the same time.</summary>
    public int maxDefiles = 3;

    [NotAuthored] public int currentDefiles;

    public float damagePercent => PowerPercent(7) + 7;

    public float damage => ST.Percent(ST.Percent(owner.OrNull()?.GetDamage() ?? 0, damagePercent), isDivine ? 100 + divineDamageIncrease : 100);

    public bool isDivine => itemRank >= ItemRank.Divine;
    public bool isCelestial => itemRank >= ItemRank.Celestial;
    public bool isEternal => itemRank >= ItemRank.Eternal;

    /// <summary>Not used by the game.</summary>
    public float tickPerSecond => damageInterval;
    public string damageValue => ST.FormatNumber(damage);

    protected override void Equipped() => owner.OnDamageDone += OnDamageDone;

    protected override void Unequipped()
    {
        if (owner.Alive())
            RemoveBuffs();
    }

    private void OnDamageDone(QVActor target, float amount, string? key)
    {
        if (currentDefiles < maxDefiles && target.Alive() && Rng.Percent(appearChance))
            Defile(target.Transform.Position + Vector3.UnitY * 0.1f);
    }

    public void Defile(Vector3 position)
    {
        var pool = defilePrefab.Instantiate(position, Quaternion.Identity);
        if (isDivine)
            pool.Transform.LocalScale *= DivineSize;
        pool.triggerInterval = damageInterval;
        pool.OnTriggersStay += ProcessStay;
        pool.OnTriggererExit += OnTriggererExit;
        pool.OnDestroyed += RemoveBuffs;
        pool.Object.Destroy(duration + FadeSeconds);
        currentDefiles++;
        this.CallAfter(
            () =>
            {
                currentDefiles--;
                if (pool.Alive())
                    pool.disabled = true;
            },
            duration);
    }

    private void ProcessStay(Collider collider, FlamethrowerController pool)
    {
        // Defiled ground remains when the trinket is unequipped, but it no longer has any effect.
        if (!this.Alive() || collider.Get<QVActor>() is not { IsDead: false } actor)
            return;
        if (actor.team == CharacterTeam.Enemy)
            owner.DealDamage(actor, damage, damageSource: damageSourceTag);
        else if (actor.team == CharacterTeam.Player && isCelestial)
            GrantBonuses(pool);
    }

    private void GrantBonuses(FlamethrowerController pool)
    {
        Grant(Stat.HpRegen, celestialHpRegen, 0);
        if (!isEternal)
            return;
        Grant(Stat.Overkill, eternalBuff, 1);
        Tweens.Stop(pool.Transform);
        pool.Transform.TweenScale(pool.Transform.LocalScale + new Vector3(GrowthPerTick), damageInterval).Ease(Ease.Linear);
    }

    private void Grant(Stat stat, float amount, int index)
    {
        ShowBuff(amount, 0, ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false), index);
        SetBonus(stat, amount);
    }

    private void OnTriggererExit(Collider collider)
    {
        if (collider.Get<QVActor>()?.team == CharacterTeam.Player)
            RemoveBuffs();
    }

    private void RemoveBuffs()
    {
        SetBonus(Stat.HpRegen, 0);
        SetBonus(Stat.Overkill, 0);
        HideBuff(0);
        HideBuff(1);
    }
}
