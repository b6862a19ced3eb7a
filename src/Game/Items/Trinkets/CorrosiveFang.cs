namespace Game;

/// <summary>A trinket that increases poison damage. At rank Eternal, the owner's bleeds and poisons can also grant him a bonus.</summary>
public sealed class CorrosiveFang : QVTrinket
{
    private const Stat statType = Stat.Overkill;
    private const float CooldownSeconds = 2;

    /// <summary>Chance of each damage tick to grant the bonus, in percent.</summary>
    public float buffChance = 4;

    public float buffAmount = 15;
    public float buffDuration = 8;

    /// <summary>Shown on the owner for the duration of the bonus.</summary>
    public SceneObject? vfxPrefab;

    [NotAuthored] public bool onCooldown;

    public string buffName => NameOf(statType);

    protected override void Equipped() => owner.OnDecayingDamageDone += OnDecayingDamageDone;

    private void OnDecayingDamageDone(DecayingDamageType type, float amount, string key, QVActor target)
    {
        if (type is not (DecayingDamageType.Bleed or DecayingDamageType.Poison) || onCooldown || itemRank < ItemRank.Eternal || !Rng.Percent(buffChance))
            return;
        onCooldown = true;
        if (vfxPrefab is { } vfx)
            vfx.Instantiate(owner.Transform.Position, rotation: null, owner.Transform).Destroy(buffDuration);
        ShowBuff(buffAmount, buffDuration, ContentDatabase.GetFormattedStatBonusText(statType, buffAmount, includeIcon: false), 0);
        owner.stats.AddTemporaryBonus(statType, buffAmount, buffDuration, () =>
        {
            if (!this.Alive())
                return;
            ShowCooldown(CooldownSeconds, index: 1);
            this.CallAfter(() => onCooldown = false, CooldownSeconds);
        });
    }
}
