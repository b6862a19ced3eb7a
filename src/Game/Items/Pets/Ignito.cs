using System.Numerics;

namespace Game;

/// <summary>A spark that regularly calls down a meteor. At rank Eternal, it calls down several at the same time, which also burn enemies.</summary>
public sealed class Ignito : QVPet
{
    private const float MeteorDamageMultiplier = 4, BurnDamageMultiplier = 0.5f;
    private const float Radius = 5, Scatter = 5, FallSeconds = 0.6f, MeteorVfxSeconds = 5;

    public SceneObject? meteorVfxPrefab;

    /// <summary>How many attacks it takes to trigger the meteors.</summary>
    public float attackCount = 5;

    /// <summary>Number of meteors at rank Eternal.</summary>
    public float extraMeteorCount = 4;

    public float meteorDamage => GetDamage() * MeteorDamageMultiplier;

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHit, from: petInstance!.actor!.center.Position);
        if (attackCounter % attackCount != 0)
            return;
        float count = itemRank == ItemRank.Eternal ? extraMeteorCount : 1;
        for (int i = 0; i < count; i++)
        {
            // The first meteor falls exactly on the target, the others near it.
            var position = target.Transform.Position;
            if (i > 0)
                position = ST.OnGround(position + new Vector3(Rng.Between(-Scatter, Scatter), 0, Rng.Between(-Scatter, Scatter)));
            ShowVfx(meteorVfxPrefab, position, MeteorVfxSeconds);
            this.CallAfter(() => Land(position), FallSeconds);
        }
    }

    private void Land(Vector3 position)
    {
        var hitActors = ST.GameplayManager.GetEnemiesInArea(position, Radius);
        foreach (var hitActor in hitActors)
        {
            Hit(hitActor, meteorDamage, SourceOf("Ignito Meteor"));
            ShowVfx(hitVfxPrefab, hitActor.center.Position, hitCount: hitActors.Count);
            if (itemRank == ItemRank.Eternal)
                controller!.FollowerDealDot(hitActor, meteorDamage * BurnDamageMultiplier, 2, 0.5f, DecayingDamageType.Fire, damageSourceTag);
        }
    }
}
