namespace Game;

public partial class QVActor
{
    /// <summary>Factors for the body's colors while it flashes, by type of damage.</summary>
    private static readonly Color hitLight = new(1.55f, 1.3f, 1.02f), fireLight = new(2, 1.15f, 0.55f), poisonLight = new(1.05f, 1.75f, 0.6f),
        bleedLight = new(1.8f, 0.75f, 0.75f);

    /// <summary>
    /// `WeakLight`: strength (0 to 1) of the flash for damage over time and for bosses. `TickPush`: strength of the push for damage over time, compared to a
    /// normal hit.
    /// </summary>
    private const float WeakLight = 0.55f, TickPush = 0.12f;

    /// <summary>Factors for the push of bosses and of critical hits.</summary>
    private const float BossPush = 0.3f, CriticalPush = 1.35f;

    private Action? endFlashCooldown;
    private HitReaction? reaction;

    /// <summary>Animates the visible body when the actor is hit or killed.</summary>
    protected HitReaction Reaction
    {
        get
        {
            if (reaction.Alive())
                return reaction;
            reaction = Object.GetOrAdd<HitReaction>();
            reaction.SetUp(ReferenceEquals(bodyTransform, Transform) ? null : bodyTransform, rendererComponent.OrNull());
            return reaction;
        }
    }

    /// <summary>Makes the body bend away from the hit. If the player has enabled flashes, the bodies of enemies also flash.</summary>
    private void ShowHitReaction(QVActor? damager, float amount, DamageInfo? damageInfo, bool isCrit)
    {
        if (isDead)
            return;
        bool isHero = team == CharacterTeam.Player;
        bool isTick = damageInfo?.IsOverTime == true;
        float share = amount / MathF.Max(1, stats.GetActualStatCapped(Stat.MaxHp));
        float push = isTick ? TickPush : Math.Clamp(0.7f + 1.2f * share, 0.7f, 1.3f) * (isCrit ? CriticalPush : 1) * (isSpecialEffectHit ? BossPush : 1);
        if (damager.Alive())
            Reaction.Bend(damager.Transform.Position, push / BodySize, addsUp: isHero);
        if (!SaveManager.options.screenFlashesOn || isSpecialEffectHitOnCd || isHero)
            return;
        var light = damageInfo?.floatingTextType switch
        {
            FloatingTextType.Fire => fireLight,
            FloatingTextType.Poison => poisonLight,
            FloatingTextType.Bleed => bleedLight,
            _ => hitLight,
        };
        Reaction.Flash(isTick || isSpecialEffectHit ? Color.Lerp(Color.White, light, WeakLight) : light);
        isSpecialEffectHitOnCd = true;
        this.CallAfter(endFlashCooldown ??= () => isSpecialEffectHitOnCd = false, isSpecialEffectHit ? Rng.Between(0.05f, 0.15f) : 0.15f);
    }

    /// <summary>Size of the body. 1 is normal, and larger bodies move less when they are hit.</summary>
    protected virtual float BodySize => 1;
}
