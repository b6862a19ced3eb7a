using System.Numerics;

namespace Game;

/// <summary>Throws a dagger at a target from behind the hero. With more stars the dagger also shatters and ignores armor.</summary>
public sealed class JewelEternalGarnet : JewelEffect
{
    private const float Cooldown = 3, ShatterRadius = 6;

    private float serratedDaggerAttackCount => Parameter();
    private float serratedDaggerDamagePercent => Parameter();
    private float serratedDaggerReducedAttackCount => Parameter();
    private float serratedDaggerShatterDamagePercent => Parameter();
    private float serratedDaggerBonusDamagePercent => Parameter();

    private bool isFiveStar => IsStarUnlocked(5);

    private float getDaggerAttackCount => IsStarUnlocked(2) ? serratedDaggerReducedAttackCount : serratedDaggerAttackCount;

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsDue(attackCount % getDaggerAttackCount == 0) || FirstTarget is not { } target)
            return;
        InitCooldown(Cooldown);
        var start = ST.GetRandomPositionBehind(player.Transform, distanceBehind: 5, lateralRange: 8, verticalRange: 4) + Vector3.UnitY * 2;
        SpawnVfx("EternalGarnet_DaggerSpawn", start, 1)?.Transform.LookAt(target.Transform.Position);
        float wobble = Rng.Between(-1, 1);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: true, ST.ContentManager.GetPrefabNonAsync(isFiveStar ? "EternalGarnet_DaggerMax" : "EternalGarnet_Dagger"), start, new(player, target),
            ProjectileOnHit, sideArcHeight: Rng.Between(-2, 2), arcHeight: Rng.Between(0, 3), travelSpeed: Rng.Between(8, 12), sineFrequency: wobble,
            sineAmplitude: wobble, easing: ZavikEase.InQuad, easingMagnitude: 1.1f));
    }

    private void ProjectileOnHit(ProjectileActors actors, Vector3 hitPos)
    {
        if (!actors.receiver.Alive() || actors.receiver.IsDead)
            return;
        float damage = GetDamage(serratedDaggerDamagePercent);
        if (isFiveStar)
            damage += ST.Percent(damage, serratedDaggerBonusDamagePercent);
        Hit(actors.receiver, damage, isFiveStar ? "Serrated Dagger (Pen.)" : "Serrated Dagger", penetrates: isFiveStar);
        if (!IsStarUnlocked(3))
            return;
        SpawnVfx(isFiveStar ? "EternalGarnet_DaggerShatterMax" : "EternalGarnet_DaggerShatter", hitPos + Vector3.UnitY * 2, 2);
        foreach (var actor in LivingEnemies(hitPos, ShatterRadius))
            Hit(actor, ST.Percent(damage, serratedDaggerShatterDamagePercent), "Serrated Dagger Shatter", penetrates: isFiveStar);
    }
}
