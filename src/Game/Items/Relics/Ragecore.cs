using System.Numerics;

namespace Game;

/// <summary>A relic that strengthens its owner with each kill and regularly adds an explosion to his attacks.</summary>
public sealed class Ragecore : QVRelic
{
    private const int StacksEntry = 0, SlayerEntry = 1, SlayerCooldownEntry = 2;
    private const string slayerBuffCooldownKey = "RageCoreSlayerBuff";
    private const float ExplosionRadius = 6.5f, DotShare = 0.75f, DotSeconds = 3, DotInterval = 0.49f;

    // Level 2: each kill increases the owner's damage for a few seconds.
    public float percentPerMob = 2;
    public float perStackDuration = 5;
    public int maxStack = 50;

    // Level 3: kills can heal the owner.
    public float chanceHeal = 2;

    /// <summary>Amount of health. Not a percentage, despite its name.</summary>
    public float healPercent = 10;

    // Level 4: an explosion each time the owner has attacked this many times.
    public int attackCount = 8;

    /// <summary>Damage of the explosion, as a percentage of the owner's damage.</summary>
    public float damagePercent = 1000;

    // Level 5: the owner's damage over time can grant him a bonus against bosses.
    public float chanceTick = 5;
    public float amountPercentSlayer = 10;
    public float amountCooldown = 30;
    public float amountDurationSlayer = 5;

    // Level 6: a permanent bonus.
    public int amountPenetration = 5;

    public SceneObject? explosionVfxPrefab;

    /// <summary>The times at which the current stacks were gained, according to <see cref="Time.RealNow"/>. Oldest first.</summary>
    private readonly Queue<double> _currentStacks = new();

    private float nextStackCheck;

    public string slayerName => NameOf(Stat.Slayer);

    protected override void OnRelicDataUpdate()
    {
        Unsubscribe();
        if (IsRelicLevelEnabled(2) || IsRelicLevelEnabled(3))
            owner.OnEnemyKill += OnKill;
        if (IsRelicLevelEnabled(4))
            owner.OnAttackHit += OnAttackHit;
        if (IsRelicLevelEnabled(5))
            owner.OnDecayingDamageDone += OnDamageOverTime;
        SetBonus(Stat.ArmorPenetration, IsRelicLevelEnabled(6) ? amountPenetration : 0);
    }

    protected override void EndPerks()
    {
        Unsubscribe();
        HideBuff(StacksEntry);
    }

    private void Unsubscribe()
    {
        owner.OnEnemyKill -= OnKill;
        owner.OnAttackHit -= OnAttackHit;
        owner.OnDecayingDamageDone -= OnDamageOverTime;
    }

    private void OnKill(Enemy killed)
    {
        if (IsRelicLevelEnabled(2) && _currentStacks.Count < maxStack)
        {
            _currentStacks.Enqueue(Time.RealNow);
            SetBonus(Stat.AllDamage, percentPerMob * _currentStacks.Count);
            ShowBuff(_currentStacks.Count, perStackDuration, NameOf(Stat.AllDamage), StacksEntry);
        }
        if (IsRelicLevelEnabled(3) && Rng.Percent(chanceHeal))
            owner.coreAbilities.Heal(healPercent, shouldVfx: true, shouldSfx: true);
    }

    protected override void Frame()
    {
        // Check once per second whether stacks have expired.
        if (_currentStacks.Count == 0 || Time.Now < nextStackCheck)
            return;
        nextStackCheck = (float)Time.Now + 1;
        int before = _currentStacks.Count;
        while (_currentStacks.TryPeek(out double gainedAt) && Time.RealNow - gainedAt > perStackDuration)
            _currentStacks.Dequeue();
        if (_currentStacks.Count == before)
            return;
        SetBonus(Stat.AllDamage, percentPerMob * _currentStacks.Count);
        if (_currentStacks.Count == 0)
            HideBuff(StacksEntry);
        else
            auraTracker.UpdateStacks(damageSourceTag, _currentStacks.Count, StacksEntry);
    }

    private void OnAttackHit(int count)
    {
        if (count % attackCount != 0)
            return;
        var position = (ownerHumanoid?.targeter.GetCenterOfTargets() ?? owner.Transform.Position) + Vector3.UnitY * 0.75f;
        float damage = ST.Percent(owner.GetDamage(), damagePercent);
        ShowExplosion(explosionVfxPrefab, position);
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(position, ExplosionRadius))
        {
            LabeledHit(hitActor, "Ragecore Explosion", damage);
            foreach (var type in (ReadOnlySpan<DecayingDamageType>)[DecayingDamageType.Bleed, DecayingDamageType.Poison, DecayingDamageType.Fire])
                hitActor.coreAbilities.DecayingDamage(damage * DotShare, DotSeconds, DotInterval, type, owner, SourceOf("Ragecore"));
        }
    }

    private void OnDamageOverTime(DecayingDamageType type, float amount, string key, QVActor target)
    {
        if (type is not (DecayingDamageType.Bleed or DecayingDamageType.Poison or DecayingDamageType.Fire)
            || !Rng.Percent(chanceTick) || cooldownController.IsOnCooldown(slayerBuffCooldownKey))
            return;
        cooldownController.StartCooldown(slayerBuffCooldownKey, amountCooldown);
        ShowBuff(0, amountDurationSlayer, slayerName, SlayerEntry);
        ShowCooldown(amountCooldown, slayerName, SlayerCooldownEntry);
        owner.stats.AddTemporaryBonus(Stat.Slayer, amountPercentSlayer, amountDurationSlayer);
    }
}
