using System.Numerics;

namespace Game;

/// <summary>
/// A snow bird that heals its owner at low health if its rank is Divine or higher. At rank Eternal, its projectiles explode while the heal isn't on cooldown.
/// </summary>
public sealed class Pingu : QVPet
{
    private const string HealCooldown = "PinguHeal";
    private const float BurstRadius = 3, BurstShare = 0.85f;

    /// <summary>Percentage of the owner's health below which the bird heals him.</summary>
    public float pinguHpThreshold = 25;

    public float pinguCooldown = 35;

    public bool healOnCd => cooldownController.IsOnCooldown(HealCooldown);

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHitPingu);
    }

    private void ProjectileOnHitPingu(ProjectileActors actors, Vector3 hitPosition)
    {
        if (itemRank != ItemRank.Eternal || healOnCd)
        {
            ProjectileOnHit(actors, hitPosition);
            return;
        }
        if (!actors.receiver.Alive())
            return;
        float damage = GetDamage() * BurstShare;
        var hitActors = ST.GameplayManager.GetEnemiesInArea(hitPosition, BurstRadius);
        foreach (var hitActor in hitActors)
        {
            Hit(hitActor, damage);
            ShowVfx(hitVfxPrefab, hitActor.center.Position, hitCount: hitActors.Count);
        }
    }

    protected override void Frame()
    {
        // Don't waste the heal and its cooldown on a dead owner.
        if (!IsEquipped || itemRank < ItemRank.Divine || owner.IsDead || owner.CurrentHealthPercent >= pinguHpThreshold || healOnCd)
            return;
        owner.coreAbilities.HealPercentage(100, shouldVfx: true, shouldSfx: true);
        ShowCooldown(pinguCooldown);
        cooldownController.StartCooldown(HealCooldown, pinguCooldown);
    }
}
