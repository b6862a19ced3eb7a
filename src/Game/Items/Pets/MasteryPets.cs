namespace Game;

// Pets with a simple attack. Their ranks improve the talents of one mastery.

/// <summary>A parrot that belongs to the dual pistols mastery.</summary>
public sealed class CapnSquawk : QVPet
{
    public float capnEpicDamage => PerkValue(ItemRank.Epic, 0);
    public float capnDivineDamageIncrease => PerkValue(ItemRank.Divine, 0);
    public float capnCelestialDamage => PerkValue(ItemRank.Celestial, 0);
    public float capnEternalDamage => PerkValue(ItemRank.Eternal, 0);

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHit);
    }
}

/// <summary>A ghost that belongs to the double blades mastery. Its chains hit all enemies around its target.</summary>
public sealed class LilChains : QVPet
{
    private const float Radius = 4;

    public float fanOfKnivesRadiusIncrease => PerkValue(ItemRank.Epic, 0);
    public float fanOfKnivesDamageIncrease => PerkValue(ItemRank.Epic, 1);
    public float gatheringShadowsDamage => PerkValue(ItemRank.Divine, 0);
    public float shadowColossusDamageIncrease => PerkValue(ItemRank.Celestial, 0);
    public float shadowColossusExtraDamage => PerkValue(ItemRank.Eternal, 0);

    protected override void AttackTarget(QVActor target)
    {
        var position = target.Transform.Position;
        ShowMuzzleVfx(Head);
        ShowVfx(attackVfxPrefab, position, 2);
        HitArea(position, Radius, GetDamage());
    }
}

/// <summary>A wisp that belongs to the two-handed mastery. It creates explosions of light around its target.</summary>
public sealed class Lumie : QVPet
{
    private const float Radius = 5;

    public SceneObject? lumieBasicAttackExplosion;

    [NotAuthored] public LumieReferences? lumieReferences;

    public float radiantBurnDamage => PerkValue(ItemRank.Epic, 0);
    public float divineJudgmentDamageIncrease => PerkValue(ItemRank.Divine, 0);
    public float divineJudgmentSizeIncrease => PerkValue(ItemRank.Divine, 1);
    public float bladesOfJusticeProcChance => PerkValue(ItemRank.Eternal, 0);
    public float bladesOfJusticeDamagePercent => PerkValue(ItemRank.Eternal, 1);

    protected override void AttackTarget(QVActor target)
    {
        lumieReferences ??= petInstance!.Get<LumieReferences>();
        lumieReferences?.handVfx.ForEach(static hand => hand.Play());
        ShowVfx(lumieBasicAttackExplosion, target.Transform.Position, 2);
        HitArea(target.center.Position, Radius, GetDamage());
    }
}

/// <summary>The parts of the wisp's model that <see cref="Lumie"/> uses.</summary>
public sealed class LumieReferences : Component
{
    public List<ParticleSystem> handVfx = [];
}

/// <summary>A cloud of stars that belongs to the magic staff mastery. It drops small comets on its targets.</summary>
public sealed class Nebby : QVPet
{
    private const float Radius = 5, FallSeconds = 0.3f;

    public float nebbyEpicDamageIncrease => PerkValue(ItemRank.Epic, 0);
    public float nebbyCometSizeIncrease => PerkValue(ItemRank.Divine, 0);
    public float nebbyCometAreaDecrease => PerkValue(ItemRank.Divine, 1);
    public float nebbyCometAfterAreaDamage => PerkValue(ItemRank.Celestial, 0);
    public float nebbyCometAfterAreaDuration => PerkValue(ItemRank.Celestial, 1);
    public float nebbyChanceToTriggerExtra => PerkValue(ItemRank.Eternal, 0);

    protected override void AttackTarget(QVActor target)
    {
        float damage = GetDamage();
        var position = target.center.Position;
        ShowMuzzleVfx(Head);
        ShowVfx(attackVfxPrefab, target.Transform.Position, 2);
        this.CallAfter(() => HitArea(position, Radius, damage), FallSeconds);
    }
}

/// <summary>A pebble that belongs to the stone orb mastery. It stomps on the ground in front of it.</summary>
public sealed class Warden : QVPet
{
    private const float Radius = 6, Ahead = 1.25f;

    public float epicBuff => PerkValue(ItemRank.Epic, 0);
    public float epicDuration => PerkValue(ItemRank.Epic, 1);
    public float divineDamageIncrease => PerkValue(ItemRank.Divine, 0);
    public float divineDamageIncreaseSingle => PerkValue(ItemRank.Divine, 1);
    public float celestialDamageIncrease => PerkValue(ItemRank.Celestial, 0);
    public float eternalDamageIncrease => PerkValue(ItemRank.Eternal, 0);
    public float eternalBurnPercent => PerkValue(ItemRank.Eternal, 1);
    public float eternalDuration => PerkValue(ItemRank.Eternal, 2);

    protected override void AttackTarget(QVActor target)
    {
        var position = Body.Position + Body.Forward * Ahead;
        ShowMuzzleVfx(position, 2);
        HitArea(position, Radius, GetDamage());
    }
}
