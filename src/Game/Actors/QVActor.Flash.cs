namespace Game;

public partial class QVActor
{
    /// <summary>Light that multiplies the body's own colours: a grey wolf stays grey, and flares up.</summary>
    private static readonly Color struck = new(1.55f, 1.3f, 1.02f), burnt = new(2, 1.15f, 0.55f), poisoned = new(1.05f, 1.75f, 0.6f),
        bleeding = new(1.8f, 0.75f, 0.75f);

    /// <summary>What ticks of lasting damage and blows against bosses have of the light, and what ticks have of the push.</summary>
    private const float WeakLight = 0.55f, TickPush = 0.12f;

    private const float BossPush = 0.3f, CriticalPush = 1.35f;

    private Action? endFlashCooldown;
    private BlowReaction? reaction;

    /// <summary>Lights, bends and throws the visible body.</summary>
    protected BlowReaction Reaction
    {
        get
        {
            if (reaction.Alive())
                return reaction;
            reaction = Object.GetOrAdd<BlowReaction>();
            reaction.SetUp(ReferenceEquals(bodyTransform, Transform) ? null : bodyTransform, rendererComponent.OrNull());
            return reaction;
        }
    }

    /// <summary>The body shows that it was struck: it lights up, if the player wants that, and is bent away from the blow.</summary>
    private void AnswerToBlow(QVActor? damager, float amount, FloatingTextType type, bool isCrit)
    {
        if (isDead || !isSpecialEffectHit && team == CharacterTeam.Player)
            return;
        bool isTick = type is FloatingTextType.Bleed or FloatingTextType.Poison or FloatingTextType.Fire;
        float share = amount / MathF.Max(1, stats.GetActualStatCapped(Stat.MaxHp));
        float push = isTick ? TickPush : Math.Clamp(0.7f + 1.2f * share, 0.7f, 1.3f) * (isCrit ? CriticalPush : 1) * (isSpecialEffectHit ? BossPush : 1);
        if (damager.Alive())
            Reaction.Bend(damager.Transform.Position, push / BodySize);
        if (!SaveManager.options.screenFlashesOn || isSpecialEffectHitOnCd)
            return;
        var light = type switch
        {
            FloatingTextType.Fire => burnt,
            FloatingTextType.Poison => poisoned,
            FloatingTextType.Bleed => bleeding,
            _ => struck,
        };
        Reaction.Flash(isTick || isSpecialEffectHit ? Color.Lerp(Color.White, light, WeakLight) : light);
        isSpecialEffectHitOnCd = true;
        this.CallAfter(endFlashCooldown ??= () => isSpecialEffectHitOnCd = false, isSpecialEffectHit ? Rng.Between(0.05f, 0.15f) : 0.15f);
    }

    /// <summary>1 for a body of usual size: heavy ones are moved less.</summary>
    protected virtual float BodySize => 1;
}
