namespace Game;

/// <summary>
/// A pet that belongs to the scythe mastery. At higher ranks, it makes bones erupt from the ground, heals its owner, and strengthens his flesh
/// monstrosity, all while he uses a scythe.
/// </summary>
public sealed class Baron : QVPet
{
    /// <summary>Damage bonus for the flesh monstrosity, in percent.</summary>
    public const float eternalAbominationBuffStatic = 75;

    private const string AbominationAura = "BaronAbomination";
    private const float boneFieldDamageMultiplier = 5;
    private const float BoneRadius = 7, BoneDelay = 0.2f, BoneVfxSeconds = 5;

    /// <summary>Minimum heal, as a fraction (0 to 1) of maximum health.</summary>
    private const float MinHeal = 0.001f;

    public SceneObject? boneFieldPrefab;

    /// <summary>How many attacks it takes to trigger an eruption of bones.</summary>
    public int boneFieldAttackCount = 6;

    /// <summary>Maximum heal, as a percentage of maximum health. Reached when the owner is almost dead.</summary>
    public float celestialHealCap = 5;

    [NotAuthored] public bool divinePerkEnabled;
    [NotAuthored] public bool celestialPerkEnabled;
    [NotAuthored] public bool eternalPerkEnabled;

    public float eternalAbominationBuff => eternalAbominationBuffStatic;

    public float boneFieldDamage => GetDamage() * boneFieldDamageMultiplier;

    private static bool IsScytheActive => ST.MasteryManager.activeMasteryCache == WeaponMasteryType.Scythe;

    protected override void Equipped()
    {
        base.Equipped();
        ST.MasteryManager.OnMasteryChange += DoUpdates;
        owner.OnAttackHit += OnOwnerAttack;
    }

    protected override void ItemChanged() => DoUpdates();

    protected override void Unequipped()
    {
        base.Unequipped();
        if (eternalPerkEnabled && owner.Alive())
            owner.RemoveAura(AbominationAura);
    }

    /// <summary>Updates which perks are active. Called when the pet or the owner's weapon mastery has changed.</summary>
    public void DoUpdates()
    {
        divinePerkEnabled = IsScytheActive && itemRank >= ItemRank.Divine;
        celestialPerkEnabled = IsScytheActive && itemRank >= ItemRank.Celestial;
        bool isEternal = IsScytheActive && itemRank >= ItemRank.Eternal;
        if (isEternal && !eternalPerkEnabled)
            owner.AddAura(AbominationAura);
        else if (!isEternal && eternalPerkEnabled)
            owner.RemoveAura(AbominationAura);
        eternalPerkEnabled = isEternal;
    }

    /// <summary>Heals the owner with every second attack. The less health he has, the more he is healed.</summary>
    private void OnOwnerAttack(int count)
    {
        if (!celestialPerkEnabled || count % 2 != 0)
            return;
        float missingHealth = Math.Clamp(1 - owner.CurrentHealthPercent / 100, 0, 1);
        owner.coreAbilities.Heal(owner.stats.GetActualStatCapped(Stat.MaxHp) * float.Lerp(MinHeal, celestialHealCap / 100, missingHealth));
    }

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHit);
        if (!divinePerkEnabled || attackCounter % boneFieldAttackCount != 0)
            return;
        float damage = boneFieldDamage;
        var position = target.Transform.Position;
        ShowVfx(boneFieldPrefab, position, BoneVfxSeconds);
        ST.GameplayManager.CallAfter(() => HitArea(position, BoneRadius, damage, SourceOf("Baron Bone Eruption")), BoneDelay);
    }
}
