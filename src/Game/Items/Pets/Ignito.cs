using System.Numerics;

namespace Game;

/// <summary>A spark that calls meteors down now and then; an eternal one a whole volley that burns.</summary>
public sealed class Ignito : QVPet
{
    private const float MeteorDamageMultiplier = 4, BurnDamageMultiplier = 0.5f;
    private const float Radius = 5, Scatter = 5, FallSeconds = 0.6f, MeteorVfxLife = 5;

    public SceneObject? meteorVfxPrefab;

    /// <summary>Meteors come with every so-manieth attack.</summary>
    public float attackCount = 5;

    /// <summary>In an eternal one's volley.</summary>
    public float extraMeteorCount = 4;

    public float meteorDamage => GetDamage() * MeteorDamageMultiplier;

    protected override void Strike(QVActor target)
    {
        Flash(Head);
        Shoot(target, ProjectileOnHit, from: petInstance!.actor!.center.Position);
        if (attackCounter % attackCount != 0)
            return;
        float count = itemRank == ItemRank.Eternal ? extraMeteorCount : 1;
        for (int i = 0; i < count; i++)
        {
            // The first one strikes true.
            var place = target.Transform.Position;
            if (i > 0)
                place = ST.OnGround(place + new Vector3(Rng.Between(-Scatter, Scatter), 0, Rng.Between(-Scatter, Scatter)));
            Show(meteorVfxPrefab, place, MeteorVfxLife);
            this.CallAfter(() => Land(place), FallSeconds);
        }
    }

    private void Land(Vector3 place)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, Radius))
        {
            Hit(struck, meteorDamage, SourceOf("Ignito Meteor"));
            Show(hitVfxPrefab, struck.center.Position);
            if (itemRank == ItemRank.Eternal)
                controller!.FollowerDealDot(struck, meteorDamage * BurnDamageMultiplier, 2, 0.5f, DecayingDamageType.Fire, damageSourceTag);
        }
    }
}
