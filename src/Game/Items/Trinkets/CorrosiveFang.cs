namespace Game;

/// <summary>An eternal one lets bleeding and poisoned enemies drive their tormentor on.</summary>
public sealed class CorrosiveFang : QVTrinket
{
    private const Stat statType = Stat.Overkill;
    private const float RestSeconds = 2;

    /// <summary>In percent, for each tick.</summary>
    public float buffChance = 4;

    public float buffAmount = 15;
    public float buffDuration = 8;

    /// <summary>On the owner as long as it lasts.</summary>
    public SceneObject? vfxPrefab;

    [NotAuthored] public bool onCooldown;

    public string buffName => NameOf(statType);

    protected override void Started()
    {
        base.Started();
        if (IsWorn)
            owner.OnDecayingDamageDone += OnDecayingDamageDone;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (IsWorn && owner.Alive())
            owner.OnDecayingDamageDone -= OnDecayingDamageDone;
    }

    private void OnDecayingDamageDone(DecayingDamageType type, float amount, string key, QVActor target)
    {
        if (type is not (DecayingDamageType.Bleed or DecayingDamageType.Poison) || onCooldown || itemRank < ItemRank.Eternal || !Rolls(buffChance))
            return;
        onCooldown = true;
        if (vfxPrefab is { } vfx)
            vfx.Instantiate(owner.Transform.Position, null, owner.Transform).Destroy(buffDuration);
        ShowBuff(buffAmount, buffDuration, ContentDatabase.GetFormattedStatBonusText(statType, buffAmount, false), 0);
        Lend(buffDuration, [(statType, buffAmount)], () =>
        {
            if (!this.Alive())
                return;
            ShowCooldown(RestSeconds, index: 1);
            this.CallAfter(() => onCooldown = false, RestSeconds);
        });
    }
}
