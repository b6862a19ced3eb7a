using System.Numerics;

namespace Game;

/// <summary>A trinket whose orbs circle its owner and damage enemies on contact. At rank Eternal, they cause an explosion once all three have hit.</summary>
public sealed class AstralOrbs : QVTrinket
{
    private const string Tag = "AstralOrb";
    private const float baseSpeed = 4, celestialSpeed = 8;
    private const float OrbitRadius = 3.5f, BurstRadius = 5;
    private const int OrbsToBurst = 3;

    /// <summary>Factor for the growth of the damage with rank and level. The orbs hit everybody who fights the hero again and again.</summary>
    private const float GrowthFactor = 0.1f;

    public TouchTriggerer astralOrb = null!;
    public SceneObject astralOrbExplode = null!;

    /// <summary>Damage bonus at rank Celestial and above, in percent.</summary>
    public float celestialDamageIncrease = 25;

    /// <summary>Damage of the explosion, as a percentage of an orb's damage.</summary>
    public float eternalExplosionDamage = 150;

    private readonly HashSet<TouchTriggerer> touchedOrbs = [];

    public float damagePercent => PowerPercent(7) * GrowthFactor + 7;

    public int orbCount => itemRank switch
    {
        < ItemRank.Epic => 1,
        < ItemRank.Divine => 2,
        _ => 3,
    };

    public float damage => ST.Percent(ST.Percent(owner.OrNull()?.GetDamage() ?? 0, damagePercent), isCelestial ? 100 + celestialDamageIncrease : 100);

    public bool isCelestial => itemRank >= ItemRank.Celestial;

    public string damageValue => ST.FormatNumber(damage);

    protected override void ItemChanged() => UpdateOrbits();

    protected override void Unequipped() => ST.ProjectileManager.KillOrbitsWithTag(Tag);

    /// <summary>Replaces all orbs, because an upgrade can change their number and speed.</summary>
    public void UpdateOrbits()
    {
        Log.Info($"Orbit count: {orbCount}");
        ST.ProjectileManager.KillOrbitsWithTag(Tag);
        for (int i = 0; i < orbCount; i++)
        {
            var orb = ST.ProjectileManager.AddOrbitProjectile(new()
            {
                projectilePrefab = astralOrb.Object,
                orbitRadius = OrbitRadius,
                isBackwards = true,
                bindingActor = owner,
                bindingTransform = owner.Transform,
                bindingOffset = Vector3.UnitY,
                angleOffset = i * 360f / orbCount,
                travelSpeed = isCelestial ? celestialSpeed : baseSpeed,
                animatedAppear = true,
                tag = Tag,
                ignoreRemovalOnDeath = true,
            });
            orb?.pooledProjectile.gameObject.Get<TouchTriggerer>()!.OnTouchTriggeredWithSelf += OrbitTouch;
        }
    }

    private void OrbitTouch(QVActor actor, TouchTriggerer triggerer)
    {
        if (!this.Alive() || actor.team != CharacterTeam.Enemy)
            return;
        owner.DealDamage(actor, damage, damageSource: damageSourceTag);
        if (itemRank < ItemRank.Eternal)
            return;
        touchedOrbs.Add(triggerer);
        if (touchedOrbs.Count != OrbsToBurst)
            return;
        touchedOrbs.Clear();
        var position = triggerer.Transform.Position;
        float burst = ST.Percent(damage, eternalExplosionDamage);
        ST.GameplayManager.ShowVfx(astralOrbExplode, position + Vector3.UnitY, Quaternion.Identity, 2);
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(position, BurstRadius))
            LabeledHit(hitActor, "Astral Orb Explode", burst);
    }
}
