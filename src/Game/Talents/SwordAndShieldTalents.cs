using System.Numerics;

namespace Game;

/// <summary>
/// Abilities of the sword and shield mastery. Their damage grows with the hero's maximum health while he has the aura of valor, and with his armor
/// while he has the aura of fury.
/// </summary>
public partial class SwordAndShieldTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int BurningRadianceTalent = 180;
    private const int RadiantSlamTalent = 181;
    private const int ExplosiveThrowTalent = 187;
    private const int JusticeEnhancedTalent = 192;
    private const int PiercingValorTalent = 193;
    private const int BastionResilienceTalent = 194;

    private const int ShieldLayer = 6;
    private const double ShieldEffectSeconds = 2.5;

    // How far the thrown shield flies, and how long it takes to fly out and back, in seconds.
    private const float ShieldDistance = 13;
    private const float ShieldOutSeconds = 1.1f;
    private const float ShieldBackSeconds = 0.8f;
    private const float ExplosionRadius = 5;

    /// <summary>Squared distance within which Justice Rains finds enemies.</summary>
    private const float JusticeRange = 80;

    private const float JusticeRadius = 4.2f;
    private const float SlamShieldRadius = 4;
    private const float RadianceRadius = 5;

    /// <summary>Whether the shield is being thrown or is in the air.</summary>
    [NotAuthored] public bool shieldThrowInAction;

    /// <summary>
    /// A shield slam that was triggered while the shield was in the air, or null. It is performed when the shield is back. Otherwise throwing the shield
    /// could reduce the hero's total damage.
    /// </summary>
    private TalentEffectParams? delayedSlam;

    [NotAuthored] public bool bastionOnCooldown;

    // Parameters of learned talents that only change other abilities.
    [NotAuthored] public TalentEffectParams ExplosiveThrowCache;
    [NotAuthored] public TalentEffectParams JusticeEnhancedCache;
    [NotAuthored] public TalentEffectParams PiercingValorCache;
    [NotAuthored] public TalentEffectParams BastionResilienceCache;

    private bool HasValor => owner.IsAuraExists("ValorAura");

    private bool HasFury => owner.IsAuraExists("FuryAura");

    public void ExplosiveThrow(TalentEffectParams parameters) => ExplosiveThrowCache = parameters;

    public void JusticeEnhanced(TalentEffectParams parameters) => JusticeEnhancedCache = parameters;

    public void PiercingValor(TalentEffectParams parameters) => PiercingValorCache = parameters;

    public void BastionResilience(TalentEffectParams parameters) => BastionResilienceCache = parameters;

    /// <summary>Throws the shield, which damages enemies on its way out and back.</summary>
    public void ShieldThrow(TalentEffectParams parameters)
    {
        if (shieldThrowInAction)
            return;
        bool isExplosive = owner.talents.IsTalentExists(ExplosiveThrowTalent), isBlessed = IsTalentModifierExists("BraveheartDivinePerk"), burns = false;
        float damage = 0;
        int touches = 0, neededTouches = 0;
        abilities.QueueAnimated(
            "SwordAndShield_ThrowShield", ShieldLayer, Throw, end: abilities.AnimationCorrection, begin: _ =>
            {
                shieldThrowInAction = true;
                ST.AudioManager.PlaySound("ShieldThrow1");
            });

        void Throw()
        {
            ST.AudioManager.PlaySound("ShieldThrowSwing");
            damage = Damage(parameters.power);
            neededTouches = ExplosiveThrowCache.count;
            if (HasValor)
            {
                damage = WithValor(damage, parameters.chance);
                burns = isBlessed;
            }
            if (HasFury)
            {
                damage = WithFury(damage, parameters.chance);
                neededTouches -= (int)GetTalentModifierValue("BraveheartDivinePerk", 0);
            }
            ShowAhead("ShieldSlam");
            if (ownerHumanoid is { activeWeapons: [{ secondaryPart.gameObject: var shield }, ..] } && shield.Alive())
            {
                // If the ability was triggered twice at the same time, the shield is already in the air the second time.
                if (shield.Transform.Parent is not null)
                    Fly(shield, burns ? "ShieldThrowBurn" : "ShieldThrow", Touch);
                return;
            }
            Log.Error("TalentAbilities: There is no shield to throw.");
            OnShieldReturned();
        }

        void Touch(QVActor actor, Vector3 position)
        {
            Deal(actor, damage, parameters.talentId);
            ST.AudioManager.PlaySound("bluntsharphit");
            if (burns)
                actor.coreAbilities.DecayingDamage(
                    ST.Percent(damage, GetTalentModifierValue("BraveheartDivinePerk", 1)), 2, 0.5f,
                    DecayingDamageType.Fire, owner, "Throw Shield$$IconFrom++Item_87");
            if (!isExplosive || ++touches < neededTouches)
                return;
            touches = 0;
            Show("ShieldExplode", position, ShieldEffectSeconds);
            StrikeArea(position, ExplosionRadius, ExplosiveThrowCache.power, ExplosiveThrowTalent);
        }
    }

    /// <summary>Drops swords of light on nearby enemies.</summary>
    public void JusticeRains(TalentEffectParams parameters)
    {
        int swords = parameters.count + (int)GetTalentModifierValue("BraveheartEternalPerk", 0);
        abilities.QueueAnimated("SwordAndShield_RadiantExplosion", ShieldLayer, Rain, end: abilities.AnimationCorrection);

        void Rain()
        {
            if (ST.PickRandomEnemies(owner.Transform.Position, JusticeRange, swords) is not { } judged)
                return;
            float damage = Damage(parameters.power);
            Show("JusticeRainOwner", owner.Transform.Position - Vector3.UnitY * 0.65f, ShieldEffectSeconds);
            ST.AudioManager.PlaySound("JusticeRain");
            if (owner.talents.IsTalentExists(JusticeEnhancedTalent) && HasFury)
                damage = WithFury(damage, JusticeEnhancedCache.chance);
            foreach (var enemy in judged)
                this.CallAfter(() => Fall(enemy, damage), Rng.Between(0.1f, 0.75f));
        }

        void Fall(Enemy enemy, float damage)
        {
            if (!enemy.Alive())
                return;
            var position = enemy.Transform.Position;
            Show("JusticeRains", position, ShieldEffectSeconds);
            this.CallAfter(
                () =>
                {
                    DealArea(position, JusticeRadius, damage, parameters.talentId);
                    ST.AudioManager.PlaySound("StoneHit");
                },
                0.2f);
        }
    }

    /// <summary>Pierces all enemies in a line in front of the hero.</summary>
    public void PiercingStrike(TalentEffectParams parameters)
    {
        bool bleeds = IsTalentModifierExists("BraveheartEternalPerk");
        abilities.QueueAnimated("SwordAndShield_PiercingStrike", ShieldLayer, Thrust, end: abilities.AnimationCorrection);

        void Thrust()
        {
            ST.AudioManager.PlaySound("PiercingStrike");
            float damage = ArmorFactor(parameters.chance) * Damage(parameters.power);
            if (owner.talents.IsTalentExists(PiercingValorTalent) && HasValor)
            {
                damage += ST.Percent(damage, PiercingValorCache.power);
                OnValorAbilityExecute.Raise();
            }
            if (ShowAhead("PiercingStrike")?.Get<TouchTriggerer>() is not { } lance)
                return;
            lance.OnTouchTriggered += Pierce;
            this.CallAfter(() => lance.isDisabled = true, 0.1f);

            void Pierce(QVActor pierced)
            {
                if (bleeds)
                    pierced.coreAbilities.DecayingDamage(
                        ST.Percent(damage, GetTalentModifierValue("BraveheartEternalPerk", 1)), 2, 0.5f, DecayingDamageType.Bleed, owner,
                        "Piercing Strike$$IconFrom++Item_87");
                Deal(pierced, damage, parameters.talentId);
            }
        }
    }

    /// <summary>Hits all enemies in front of the hero with the shield.</summary>
    public void ShieldSlam(TalentEffectParams parameters)
    {
        if (shieldThrowInAction)
        {
            delayedSlam = parameters;
            return;
        }
        abilities.QueueAnimated("SwordAndShield_ShieldBlast", ShieldLayer, Slam, end: abilities.AnimationCorrection);

        void Slam()
        {
            ShowAhead("ShieldSlam");
            var hitActors = ST.GameplayManager.GetEnemiesInArea(Center + Forward * 2, SlamShieldRadius);
            bool isRadiant = owner.talents.IsTalentExists(RadiantSlamTalent);
            float damage = Damage(parameters.power), radiance = Damage(radiantSlamCache.power);
            if (HasFury)
            {
                damage = WithFury(damage, parameters.chance);
                radiance *= ArmorFactor(radiantSlamCache.chance);
            }
            if (isRadiant)
                ShowAhead("RadiantSlam");
            ST.AudioManager.PlaySound("ShieldSlam");
            foreach (var enemy in hitActors)
            {
                Deal(enemy, damage, parameters.talentId);
                if (isRadiant)
                    Deal(enemy, radiance, RadiantSlamTalent);
            }
        }
    }

    /// <summary>Has a chance to create a growing dome of light, which damages the enemies that it reaches.</summary>
    public void Bastion(TalentEffectParams parameters)
    {
        if (bastionOnCooldown)
            return;
        float chance = parameters.chance, cooldown = parameters.cooldown;
        bool isBlessed = IsTalentModifierExists("BraveheartCelestial1Perk"), isResilient = owner.talents.IsTalentExists(BastionResilienceTalent);
        if (isBlessed || HasValor && isResilient)
        {
            // Use the better of the pet's and the talent's values. Otherwise spending points on the talent could make the bastion appear less often.
            var (maxChance, chanceFactor, cooldownDivisor) = isBlessed ? (65, 6, 2) : (0, 0, 0);
            var learned = isResilient ? BastionResilienceCache : default;
            chance = Math.Clamp(chance * MathF.Max(learned.chance, chanceFactor), 0, Math.Max(learned.count, maxChance));
            cooldown /= MathF.Max(learned.cooldown, cooldownDivisor);
            OnValorAbilityExecute.Raise();
        }
        if (!Rng.Percent(chance))
            return;
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), duration: cooldown);
        bastionOnCooldown = true;
        this.CallAfter(() => bastionOnCooldown = false, cooldown);
        if (Show("Bastion", Center, 2) is not { } dome)
            return;
        ST.AudioManager.PlaySound("Bastion");
        dome.Transform.TweenScale(2.5f, 1.95).Ease(Ease.OutQuad);
        float damage = Damage(parameters.power);
        dome.Get<TouchTriggerer>()?.OnTouchTriggered += reached => Deal(reached, damage, parameters.talentId);
    }

    /// <summary>Damages all nearby enemies with light. The damage grows with the hero's maximum health.</summary>
    public void RadiantStrike(TalentEffectParams parameters)
    {
        ST.AudioManager.PlaySound("RadiantStrike");
        float health = owner.stats.GetActualStatCapped(Stat.MaxHp);
        float damage = Damage(parameters.power) * ST.Percent(health, parameters.chance);
        bool burns = owner.talents.IsTalentExists(BurningRadianceTalent);
        var fire = burningRadianceCache;
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(Center, RadianceRadius))
        {
            Deal(hitActor, damage, parameters.talentId);
            if (burns)
                Inflict(DecayingDamageType.Fire, hitActor, fire.power * ST.Percent(health, fire.chance), fire with { talentId = BurningRadianceTalent });
        }
        Show("RadiantStrike", Center, ShieldEffectSeconds);
        if (burns)
            Show("RadiantStrikeBurn", Center, ShieldEffectSeconds);
    }

    private float WithValor(float damage, float percent)
    {
        OnValorAbilityExecute.Raise();
        return damage * (1 + ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), percent));
    }

    private float WithFury(float damage, float percent)
    {
        OnFuryAbilityExecute.Raise();
        return damage * ArmorFactor(percent);
    }

    private float ArmorFactor(float percent) => 1 + ST.Percent(owner.stats.GetActualStatCapped(Stat.Armor), percent);

    private SceneObject? ShowAhead(string template) => Show(template, Center + Forward * 0.5f, ShieldEffectSeconds, Rotations.Look(Forward));

    private void OnShieldReturned()
    {
        shieldThrowInAction = false;
        // The hero may have died or changed his weapon in the meantime.
        if (delayedSlam is { } slam && this.Alive() && !owner.IsDead && owner.talents.IsTalentExists(slam.talentId))
            ShieldSlam(slam);
        delayedSlam = null;
    }

    private void Fly(SceneObject shield, string light, Action<QVActor, Vector3> touch)
    {
        var shieldTransform = shield.Transform;
        var size = shieldTransform.LocalScale;
        var target = Center + Forward * ShieldDistance;
        SetDontDestroyOnLoad(shield);
        ST.GameplayManager.CallAfter(OnShieldReturned, ShieldOutSeconds + ShieldBackSeconds);

        shieldTransform.LocalScale *= 1.5f;
        var glow = ST.MasteryManager.InstantiateTalentPrefab(light, shieldTransform.Position);
        glow?.Transform.SetParent(shieldTransform);
        var touching = ST.MasteryManager.InstantiateTalentPrefab("ShieldThrowTriggerer", shieldTransform.Position);
        touching?.Transform.SetParent(shieldTransform);
        touching?.Get<TouchTriggerer>()?.OnTouchTriggeredWithPos += touch;

        var start = shieldTransform.Rotation;
        Tweens.Progress(shieldTransform, ShieldOutSeconds + ShieldBackSeconds, progress =>
            shieldTransform.Rotation = Rotations.FromEuler(0, 1800 * progress, 0) * start).Ease(Ease.Linear);
        shieldTransform.TweenPosition(target, ShieldOutSeconds).Ease(Ease.OutQuad);
        this.CallAfter(Return, ShieldOutSeconds);

        void Return()
        {
            // The weapons may have been holstered in the meantime, including the shield.
            if (shield.Alive() && shieldTransform.Parent is null)
                shieldTransform.TweenFollow(owner.centerTransform, Vector3.Zero, ShieldBackSeconds).Ease(Ease.InQuad);
            this.CallAfter(Catch, ShieldBackSeconds);
        }

        void Catch()
        {
            if (!shield.Alive())
                return;
            touching?.Destroy();
            if (glow.Alive())
            {
                // Let the trails fade out.
                glow.Transform.SetParent(null);
                glow.Transform.TweenScale(0, 0.15);
                glow.Destroy(2);
            }
            Tweens.Stop(shieldTransform);
            if (shieldTransform.Parent is null && ownerHumanoid is { activeWeapons: { Count: > 0 } weapons } humanoid)
                humanoid.TakeInHands(weapons);
            shieldTransform.LocalScale = size;
        }
    }
}
