namespace Game;

// Pets that strike plainly. What their ranks add, they add to the talents of their mastery.

/// <summary>The pistols' parrot.</summary>
public sealed class CapnSquawk : QVPet
{
    public float capnEpicDamage => Perk(ItemRank.Epic, 0);
    public float capnDivineDamageIncrease => Perk(ItemRank.Divine, 0);
    public float capnCelestialDamage => Perk(ItemRank.Celestial, 0);
    public float capnEternalDamage => Perk(ItemRank.Eternal, 0);

    protected override void Strike(QVActor target)
    {
        Flash(Head);
        Shoot(target, ProjectileOnHit);
    }
}

/// <summary>The double blades' ghost: its chains lash everybody around its target.</summary>
public sealed class LilChains : QVPet
{
    private const float Radius = 4;

    public float fanOfKnivesRadiusIncrease => Perk(ItemRank.Epic, 0);
    public float fanOfKnivesDamageIncrease => Perk(ItemRank.Epic, 1);
    public float gatheringShadowsDamage => Perk(ItemRank.Divine, 0);
    public float shadowColossusDamageIncrease => Perk(ItemRank.Celestial, 0);
    public float shadowColossusExtraDamage => Perk(ItemRank.Eternal, 0);

    protected override void Strike(QVActor target)
    {
        var place = target.Transform.Position;
        Flash(Head);
        Show(attackVfxPrefab, place, 2);
        StrikeArea(place, Radius, GetDamage());
    }
}

/// <summary>The greatsword's wisp: light bursts around its target.</summary>
public sealed class Lumie : QVPet
{
    private const float Radius = 5;

    public SceneObject? lumieBasicAttackExplosion;

    [NotAuthored] public LumieReferences? lumieReferences;

    public float radiantBurnDamage => Perk(ItemRank.Epic, 0);
    public float divineJudgmentDamageIncrease => Perk(ItemRank.Divine, 0);
    public float divineJudgmentSizeIncrease => Perk(ItemRank.Divine, 1);
    public float bladesOfJusticeProcChance => Perk(ItemRank.Eternal, 0);
    public float bladesOfJusticeDamagePercent => Perk(ItemRank.Eternal, 1);

    protected override void Strike(QVActor target)
    {
        lumieReferences ??= petInstance!.Get<LumieReferences>();
        lumieReferences?.handVfx.ForEach(static hand => hand.Play());
        Show(lumieBasicAttackExplosion, target.Transform.Position, 2);
        StrikeArea(target.center.Position, Radius, GetDamage());
    }
}

/// <summary>What the wisp needs of its body.</summary>
public sealed class LumieReferences : Component
{
    public List<ParticleSystem> handVfx = [];
}

/// <summary>The staff's cloud of stars: a small comet falls where its target stood.</summary>
public sealed class Nebby : QVPet
{
    private const float Radius = 5, FallSeconds = 0.3f;

    public float nebbyEpicDamageIncrease => Perk(ItemRank.Epic, 0);
    public float nebbyCometSizeIncrease => Perk(ItemRank.Divine, 0);
    public float nebbyCometAreaDecrease => Perk(ItemRank.Divine, 1);
    public float nebbyCometAfterAreaDamage => Perk(ItemRank.Celestial, 0);
    public float nebbyCometAfterAreaDuration => Perk(ItemRank.Celestial, 1);
    public float nebbyChanceToTriggerExtra => Perk(ItemRank.Eternal, 0);

    protected override void Strike(QVActor target)
    {
        float damage = GetDamage();
        var place = target.center.Position;
        Flash(Head);
        Show(attackVfxPrefab, target.Transform.Position, 2);
        this.CallAfter(() => StrikeArea(place, Radius, damage), FallSeconds);
    }
}

/// <summary>The orb's pebble: stamps on the ground before it.</summary>
public sealed class Warden : QVPet
{
    private const float Radius = 6, Ahead = 1.25f;

    public float epicBuff => Perk(ItemRank.Epic, 0);
    public float epicDuration => Perk(ItemRank.Epic, 1);
    public float divineDamageIncrease => Perk(ItemRank.Divine, 0);
    public float divineDamageIncreaseSingle => Perk(ItemRank.Divine, 1);
    public float celestialDamageIncrease => Perk(ItemRank.Celestial, 0);
    public float eternalDamageIncrease => Perk(ItemRank.Eternal, 0);
    public float eternalBurnPercent => Perk(ItemRank.Eternal, 1);
    public float eternalDuration => Perk(ItemRank.Eternal, 2);

    protected override void Strike(QVActor target)
    {
        var place = Body.Position + Body.Forward * Ahead;
        Flash(place, 2);
        StrikeArea(place, Radius, GetDamage());
    }
}
