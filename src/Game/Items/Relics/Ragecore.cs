using System.Numerics;

namespace Game;

/// <summary>Every kill feeds its owner's rage, and the rage wants out.</summary>
public sealed class Ragecore : QVRelic
{
    private const int StacksEntry = 0, SlayerEntry = 1, SlayerCooldownEntry = 2;
    private const string slayerBuffCooldownKey = "RageCoreSlayerBuff";
    private const float ExplosionRadius = 6.5f, WoundShare = 0.75f, WoundSeconds = 3, WoundInterval = 0.49f;

    // Level 2: each kill strengthens for some seconds.
    public float percentPerMob = 2;
    public float perStackDuration = 5;
    public int maxStack = 50;

    // Level 3: a kill may heal.
    public float chanceHeal = 2;
    public float healPercent = 10;

    // Level 4: every so-manieth hit bursts.
    public int attackCount = 8;

    /// <summary>Percent of the owner's damage.</summary>
    public float damagePercent = 1000;

    // Level 5: wounds may make a slayer.
    public float chanceTick = 5;
    public float amountPercentSlayer = 10;
    public float amountCooldown = 30;
    public float amountDurationSlayer = 5;

    // Level 6.
    public int amountPenetration = 5;

    public SceneObject? explosionVfxPrefab;

    /// <summary>When each came, by the clock that nobody can set.</summary>
    private readonly Queue<double> _currentStacks = new();

    private bool isArmorPenetrationEnabled;
    private float nextStackCheck;

    public string slayerName => NameOf(Stat.Slayer);

    protected override void OnRelicDataUpdate()
    {
        StopListening();
        if (IsRelicLevelEnabled(2) || IsRelicLevelEnabled(3))
            owner.OnEnemyKill += OnKill;
        if (IsRelicLevelEnabled(4))
            owner.OnAttackHit += OnAttackHit;
        if (IsRelicLevelEnabled(5))
            owner.OnDecayingDamageDone += OnWoundTick;
        if (!IsRelicLevelEnabled(6) || isArmorPenetrationEnabled)
            return;
        isArmorPenetrationEnabled = true;
        owner.stats.AddStat(Stat.ArmorPenetration, amountPenetration);
    }

    protected override void EndPerks()
    {
        StopListening();
        if (isArmorPenetrationEnabled)
            owner.stats.RemoveStat(Stat.ArmorPenetration, amountPenetration);
        owner.stats.RemoveStat(Stat.AllDamage, percentPerMob * _currentStacks.Count);
        HideBuff(StacksEntry);
    }

    private void StopListening()
    {
        owner.OnEnemyKill -= OnKill;
        owner.OnAttackHit -= OnAttackHit;
        owner.OnDecayingDamageDone -= OnWoundTick;
    }

    private void OnKill(Enemy killed)
    {
        if (IsRelicLevelEnabled(2) && _currentStacks.Count < maxStack)
        {
            _currentStacks.Enqueue(Time.RealNow);
            owner.stats.AddStat(Stat.AllDamage, percentPerMob);
            ShowBuff(_currentStacks.Count, perStackDuration, NameOf(Stat.AllDamage), StacksEntry);
        }
        if (IsRelicLevelEnabled(3) && Rolls(chanceHeal))
            owner.coreAbilities.Heal(healPercent, true, true);
    }

    /// <summary>Once a second the old stacks go.</summary>
    protected override void Frame()
    {
        if (_currentStacks.Count == 0 || Time.Now < nextStackCheck)
            return;
        nextStackCheck = (float)Time.Now + 1;
        int before = _currentStacks.Count;
        while (_currentStacks.TryPeek(out double came) && Time.RealNow - came > perStackDuration)
            _currentStacks.Dequeue();
        if (_currentStacks.Count == before)
            return;
        owner.stats.RemoveStat(Stat.AllDamage, percentPerMob * (before - _currentStacks.Count));
        if (_currentStacks.Count == 0)
            HideBuff(StacksEntry);
        else
            auraTracker.UpdateStacks(damageSourceTag, _currentStacks.Count, StacksEntry);
    }

    private void OnAttackHit(int count)
    {
        if (count % attackCount != 0)
            return;
        var place = (ownerHumanoid?.targeter.GetCenterOfTargets() ?? owner.Transform.Position) + Vector3.UnitY * 0.75f;
        float damage = ST.Percent(owner.GetDamage(), damagePercent);
        Explode(explosionVfxPrefab, place);
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, ExplosionRadius))
        {
            LabelledHit(struck, "Ragecore Explosion", damage);
            foreach (var type in (ReadOnlySpan<DecayingDamageType>)[DecayingDamageType.Bleed, DecayingDamageType.Poison, DecayingDamageType.Fire])
                struck.coreAbilities.DecayingDamage(damage * WoundShare, WoundSeconds, WoundInterval, type, owner, SourceOf("Ragecore"));
        }
    }

    private void OnWoundTick(DecayingDamageType type, float amount, string key, QVActor target)
    {
        if (type is not (DecayingDamageType.Bleed or DecayingDamageType.Poison or DecayingDamageType.Fire)
            || Rng.Value * 100 >= chanceTick || cooldownController.IsOnCooldown(slayerBuffCooldownKey))
            return;
        cooldownController.StartCooldown(slayerBuffCooldownKey, amountCooldown);
        ShowBuff(0, amountDurationSlayer, slayerName, SlayerEntry);
        ShowCooldown(amountCooldown, slayerName, SlayerCooldownEntry);
        Lend(amountDurationSlayer, [(Stat.Slayer, amountPercentSlayer)]);
    }
}
