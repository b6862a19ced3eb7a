using System.Numerics;

namespace Game;

// Sword and shield: valor makes abilities grow with the hero's health, fury with his armour.
public partial class SwordAndShieldTalents : TalentFamily
{
    // Talents that change the abilities of others.
    private const int BurningRadianceTalent = 180;
    private const int RadiantSlamTalent = 181;
    private const int ExplosiveThrowTalent = 187;
    private const int JusticeEnhancedTalent = 192;
    private const int PiercingValorTalent = 193;
    private const int BastionResilienceTalent = 194;

    private const int ShieldLayer = 6;
    private const double ShieldEffectSeconds = 2.5;

    // The shield's way, in seconds: out and back.
    private const float ShieldReach = 13;
    private const float ShieldOut = 1.1f;
    private const float ShieldBack = 0.8f;
    private const float ExplosionRadius = 5;

    /// <summary>Squared.</summary>
    private const float JusticeRange = 80;

    private const float JusticeRadius = 4.2f;
    private const float SlamShieldRadius = 4;
    private const float RadianceRadius = 5;

    /// <summary>The shield is in the air, or about to leave the arm.</summary>
    [NotAuthored] public bool shieldThrowInAction;

    /// <summary>One that was due while the shield was away. It comes when the shield is back, or throwing would cost more than it brings.</summary>
    private TalentEffectParams? slamWithoutShield;

    [NotAuthored] public bool bastionOnCooldown;

    // Numbers of learned talents that do nothing by themselves: the abilities that they change read them here.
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

    /// <summary>The shield flies out and comes back, and strikes whom it meets on both ways.</summary>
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
            // A second throw of the same moment finds the shield in the air.
            if (ownerHumanoid is { activeWeapons: [{ secondaryPart.gameObject: var shield }, ..] } && shield.Alive())
            {
                if (shield.Transform.Parent is not null)
                    Fly(shield, burns ? "ShieldThrowBurn" : "ShieldThrow", Touch);
                return;
            }
            Log.Error("TalentAbilities: There is no shield to throw.");
            HaveShieldAgain();
        }

        void Touch(QVActor touched, Vector3 place)
        {
            Deal(touched, damage, parameters.talentId);
            ST.AudioManager.PlaySound("bluntsharphit");
            if (burns)
                touched.coreAbilities.DecayingDamage(
                    ST.Percent(damage, GetTalentModifierValue("BraveheartDivinePerk", 1)), 2, 0.5f,
                    DecayingDamageType.Fire, owner, "Throw Shield$$IconFrom++Item_87");
            if (!isExplosive || ++touches < neededTouches)
                return;
            touches = 0;
            Show("ShieldExplode", place, ShieldEffectSeconds);
            StrikeArea(place, ExplosionRadius, ExplosiveThrowCache.power, ExplosiveThrowTalent);
        }
    }

    /// <summary>Swords of light fall on enemies around.</summary>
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
            var place = enemy.Transform.Position;
            Show("JusticeRains", place, ShieldEffectSeconds);
            this.CallAfter(
                () =>
                {
                    DealArea(place, JusticeRadius, damage, parameters.talentId);
                    ST.AudioManager.PlaySound("StoneHit");
                },
                0.2f);
        }
    }

    /// <summary>A thrust through all who stand in a line.</summary>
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
                OnValorAbilityExecute?.Invoke();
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

    /// <summary>A blow with the shield at everybody ahead.</summary>
    public void ShieldSlam(TalentEffectParams parameters)
    {
        if (shieldThrowInAction)
        {
            slamWithoutShield = parameters;
            return;
        }
        abilities.QueueAnimated("SwordAndShield_ShieldBlast", ShieldLayer, Slam, end: abilities.AnimationCorrection);

        void Slam()
        {
            ShowAhead("ShieldSlam");
            var struck = ST.GameplayManager.GetEnemiesInArea(Center + Forward * 2, SlamShieldRadius);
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
            foreach (var enemy in struck)
            {
                Deal(enemy, damage, parameters.talentId);
                if (isRadiant)
                    Deal(enemy, radiance, RadiantSlamTalent);
            }
        }
    }

    /// <summary>A dome of light that grows and strikes whom it reaches; then it rests.</summary>
    public void Bastion(TalentEffectParams parameters)
    {
        if (bastionOnCooldown)
            return;
        float chance = parameters.chance, cooldown = parameters.cooldown;
        bool isBlessed = IsTalentModifierExists("BraveheartCelestial1Perk"), isResilient = owner.talents.IsTalentExists(BastionResilienceTalent);
        if (isBlessed || HasValor && isResilient)
        {
            // Of the pet's gift and what was learned the better counts: no point makes the bastion rarer.
            var (most, times, divisor) = isBlessed ? (65, 6, 2) : (0, 0, 0);
            var learned = isResilient ? BastionResilienceCache : default;
            chance = Math.Clamp(chance * MathF.Max(learned.chance, times), 0, Math.Max(learned.count, most));
            cooldown /= MathF.Max(learned.cooldown, divisor);
            OnValorAbilityExecute?.Invoke();
        }
        if (!Passes(chance))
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

    /// <summary>Light breaks out of the hero, the stronger the healthier he is.</summary>
    public void RadiantStrike(TalentEffectParams parameters)
    {
        ST.AudioManager.PlaySound("RadiantStrike");
        float health = owner.stats.GetActualStatCapped(Stat.MaxHp);
        float damage = Damage(parameters.power) * ST.Percent(health, parameters.chance);
        bool burns = owner.talents.IsTalentExists(BurningRadianceTalent);
        var fire = burningRadianceCache;
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(Center, RadianceRadius))
        {
            Deal(struck, damage, parameters.talentId);
            if (burns)
                Inflict(DecayingDamageType.Fire, struck, fire.power * ST.Percent(health, fire.chance), fire with { talentId = BurningRadianceTalent });
        }
        Show("RadiantStrike", Center, ShieldEffectSeconds);
        if (burns)
            Show("RadiantStrikeBurn", Center, ShieldEffectSeconds);
    }

    private float WithValor(float damage, float percent)
    {
        OnValorAbilityExecute?.Invoke();
        return damage * (1 + ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), percent));
    }

    private float WithFury(float damage, float percent)
    {
        OnFuryAbilityExecute?.Invoke();
        return damage * ArmorFactor(percent);
    }

    private float ArmorFactor(float percent) => 1 + ST.Percent(owner.stats.GetActualStatCapped(Stat.Armor), percent);

    private SceneObject? ShowAhead(string template) => Show(template, Center + Forward * 0.5f, ShieldEffectSeconds, Rotations.Look(Forward));

    private void HaveShieldAgain()
    {
        shieldThrowInAction = false;
        // He may have fallen, or taken up another weapon meanwhile.
        if (slamWithoutShield is { } slam && this.Alive() && !owner.IsDead && owner.talents.IsTalentExists(slam.talentId))
            ShieldSlam(slam);
        slamWithoutShield = null;
    }

    private void Fly(SceneObject shield, string light, Action<QVActor, Vector3> touch)
    {
        var way = shield.Transform;
        var size = way.LocalScale;
        var target = Center + Forward * ShieldReach;
        SetDontDestroyOnLoad(shield);
        ST.GameplayManager.CallAfter(HaveShieldAgain, ShieldOut + ShieldBack);

        way.LocalScale *= 1.5f;
        var glow = ST.MasteryManager.InstantiateTalentPrefab(light, way.Position);
        glow?.Transform.SetParent(way);
        var touching = ST.MasteryManager.InstantiateTalentPrefab("ShieldThrowTriggerer", way.Position);
        touching?.Transform.SetParent(way);
        touching?.Get<TouchTriggerer>()?.OnTouchTriggeredWithPos += touch;

        var start = way.Rotation;
        Tweens.Share(way, ShieldOut + ShieldBack, part => way.Rotation = Rotations.FromEuler(0, 1800 * part, 0) * start).Ease(Ease.Linear);
        way.TweenPosition(target, ShieldOut).Ease(Ease.OutQuad);
        this.CallAfter(Return, ShieldOut);

        void Return()
        {
            // Weapons may have been put away meanwhile, and the shield with them.
            if (shield.Alive() && way.Parent is null)
                way.TweenFollow(owner.centerTransform, Vector3.Zero, ShieldBack).Ease(Ease.InQuad);
            this.CallAfter(Catch, ShieldBack);
        }

        void Catch()
        {
            if (!shield.Alive())
                return;
            touching?.Destroy();
            if (glow.Alive())
            {
                // Its trails run out by themselves.
                glow.Transform.SetParent(null);
                glow.Transform.TweenScale(0, 0.15);
                glow.Destroy(2);
            }
            Tweens.Stop(way);
            if (way.Parent is null && ownerHumanoid is { activeWeapons: { Count: > 0 } weapons } bearer)
                bearer.TakeInHands(weapons);
            way.LocalScale = size;
        }
    }
}
