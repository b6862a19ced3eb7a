namespace Game;

/// <summary>The reaper's pet. With a scythe in his owner's hand he lets bones grow, heals, and strengthens the flesh monstrosity.</summary>
public sealed class Baron : QVPet
{
    /// <summary>How much stronger its aura makes the flesh monstrosity, in percent.</summary>
    public const float eternalAbominationBuffStatic = 75;

    private const string AbominationAura = "BaronAbomination";
    private const float boneFieldDamageMultiplier = 5;
    private const float BoneRadius = 7, BoneSeconds = 0.2f, BoneVfxLife = 5;

    /// <summary>The share of his health that the unhurt owner gets.</summary>
    private const float LeastHeal = 0.001f;

    public SceneObject? boneFieldPrefab;

    /// <summary>Bones come with every so-manieth attack.</summary>
    public int boneFieldAttackCount = 6;

    /// <summary>Percent of the owner's health that he gets near death.</summary>
    public float celestialHealCap = 5;

    [NotAuthored] public bool divinePerkEnabled;
    [NotAuthored] public bool celestialPerkEnabled;
    [NotAuthored] public bool eternalPerkEnabled;

    public float eternalAbominationBuff => eternalAbominationBuffStatic;

    public float boneFieldDamage => GetDamage() * boneFieldDamageMultiplier;

    private static bool IsScytheActive => ST.MasteryManager.activeMasteryCache == WeaponMasteryType.Scythe;

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        itemData.OnUpdate += DoUpdates;
        ST.MasteryManager.OnMasteryChange += DoUpdates;
        owner.OnAttackHit += OnOwnerAttack;
        DoUpdates();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        base.Destroyed();
        if (!IsWorn)
            return;
        ST.MasteryManager.OnMasteryChange -= DoUpdates;
        if (!owner.Alive())
            return;
        if (eternalPerkEnabled)
            owner.RemoveAura(AbominationAura);
        itemData.OnUpdate -= DoUpdates;
        owner.OnAttackHit -= OnOwnerAttack;
    }

    /// <summary>Also when the scythe is taken in hand while he is there.</summary>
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

    /// <summary>Every second hit of the owner heals him, the more the worse he stands.</summary>
    private void OnOwnerAttack(int count)
    {
        if (!celestialPerkEnabled || count % 2 != 0)
            return;
        float missing = Math.Clamp(1 - owner.CurrentHealthPercent / 100, 0, 1);
        owner.coreAbilities.Heal(owner.stats.GetActualStatCapped(Stat.MaxHp) * float.Lerp(LeastHeal, celestialHealCap / 100, missing));
    }

    protected override void Strike(QVActor target)
    {
        Flash(Head);
        Shoot(target, ProjectileOnHit);
        if (!divinePerkEnabled || attackCounter % boneFieldAttackCount != 0)
            return;
        float damage = boneFieldDamage;
        var place = target.Transform.Position;
        Show(boneFieldPrefab, place, BoneVfxLife);
        ST.GameplayManager.CallAfter(() => StrikeArea(place, BoneRadius, damage, SourceOf("Baron Bone Eruption")), BoneSeconds);
    }
}
