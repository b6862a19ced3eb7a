using System.Numerics;

namespace Game;

/// <summary>A snow bird that heals its owner in need. As long as an eternal one has not had to, its shots burst.</summary>
public sealed class Pingu : QVPet
{
    private const string HealCooldown = "PinguHeal";
    private const float BurstRadius = 3, BurstShare = 0.85f;

    /// <summary>Percent of the owner's health below which it heals him.</summary>
    public float pinguHpThreshold = 25;

    public float pinguCooldown = 35;

    public bool healOnCd => cooldownController.IsOnCooldown(HealCooldown);

    protected override void Strike(QVActor target)
    {
        Flash(Head);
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
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(hitPosition, BurstRadius))
        {
            Hit(struck, damage);
            Show(hitVfxPrefab, struck.center.Position);
        }
    }

    protected override void Frame()
    {
        // The dead need more than a pet: its heal waits for the living.
        if (!IsWorn || itemRank < ItemRank.Divine || owner.IsDead || owner.CurrentHealthPercent >= pinguHpThreshold || healOnCd)
            return;
        owner.coreAbilities.HealPercentage(100, true, true);
        ShowCooldown(pinguCooldown);
        cooldownController.StartCooldown(HealCooldown, pinguCooldown);
    }
}
