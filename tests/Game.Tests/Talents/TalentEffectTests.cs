namespace Game.Tests;

public class TalentEffectTests
{
    private readonly PlayerController hero = TestGame.StartWithHero().SetHealth(1000);

    [Theory]
    [InlineData(3, 20, 180, 2, 2.6f, 60)]
    [InlineData(1, 0, 50, 4, 2, 30)]
    [InlineData(5, 0, 250, 0, 3.2f, 60)]
    public void Effect_values_depend_on_the_level(int level, float boost, float power, float interval, float duration, float chance)
    {
        hero.stats.SetStat(Stat.TalentBenefitBoost, boost);
        var effect = new SpecificAttackEffect
        {
            level = level,
            cachedOwner = hero,
            properties = new()
            {
                effectBasePower = 50,
                effectBaseEveryXSeconds = 4,
                effectBaseDuration = 2,
                effectBaseChance = 30,
                effectChanceCap = 60,
                effectBaseDurationPercentIncreasePerLevel = boost > 0 ? 4.166667f : 15,
            },
        };
        var parameters = effect.GetTalentEffectParams();
        Assert.Equal((power, interval, chance), (parameters.power, parameters.everyXSeconds, parameters.chance));
        Assert.Equal(duration, parameters.duration, 0.001f);
    }

    [Fact]
    public void Counts_are_rounded_down_and_extra_targets_are_not_boosted()
    {
        hero.stats.SetStat(Stat.TalentBenefitBoost, 45);
        var effect = new StatBoostEffect
        {
            cachedOwner = hero,
            properties = new() { effectBaseCount = 2, effectBasePower = 1, effectStatType = Stat.ExtraAttackTargets },
        };
        Assert.Equal((2, 1), (effect.EffectCount(), effect.EffectPower()));
        effect.level = 3;
        effect.properties.effectCountMasteryBoostDisabled = true;
        Assert.Equal((6, 3), (effect.EffectCount(), effect.EffectPower()));
    }

    [Fact]
    public void Stat_bonus_is_added_once_and_removed_completely()
    {
        var talent = Learn(new() { statEffects = [new() { properties = new() { effectBasePower = 5, effectStatType = Stat.Dodge } }] }, 3);
        hero.talents.AddTalent(talent, 3);
        Assert.Equal(15, hero.stats.GetUnCappedStat(Stat.Dodge));
        hero.stats.SetStat(Stat.TalentBenefitBoost, 100);
        hero.talents.ClearAllTalents();
        talent.RemoveEffect();
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Dodge));
    }

    [Fact]
    public void Effect_for_low_health_lasts_as_long_as_health_is_low()
    {
        var raging = new ConditionalEffect
        {
            condition = ConditionalEffectCondition.IsHpBelow,
            conditionTarget = "Rage",
            properties = Bonus(Stat.Armor, 10, count: 30),
        };
        Learn(new() { conditionalEffects = [raging] });
        // The event for a new health limit contains a percentage. The effect must not mistake it for low health.
        hero.stats.SetStat(Stat.CurrentHpLimit, 90);
        Assert.False(IsOn());
        hero.stats.SetStat(Stat.CurrentHp, 300);
        Assert.True(IsOn() && hero.IsAuraExists("Rage"));
        hero.stats.SetStat(Stat.CurrentHp, 301);
        Assert.False(IsOn() || hero.IsAuraExists("Rage"));

        bool IsOn() => hero.stats.GetUnCappedStat(Stat.Armor) == 10;
    }

    [Fact]
    public void Effect_of_a_core_ability_lasts_for_its_cooldown_and_is_not_extended()
    {
        var properties = Bonus(Stat.Armor, 10);
        properties.effectBaseCooldown = 5;
        Learn(new()
        {
            conditionalEffects = [new() { condition = ConditionalEffectCondition.OnStatAbilityTrigger, conditionTarget = "Crit", properties = properties }],
        });
        hero.coreAbilities.OnStatAbilityTrigger.Raise("Dodge");
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Armor));
        hero.coreAbilities.OnStatAbilityTrigger.Raise("Crit");
        TestInput.Wait(3);
        hero.coreAbilities.OnStatAbilityTrigger.Raise("Crit");
        Assert.Equal(10, hero.stats.GetUnCappedStat(Stat.Armor));
        TestInput.Wait(2.1);
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Armor));
    }

    [Fact]
    public void Active_aura_also_triggers_effects_that_are_learned_later()
    {
        hero.AddAura("Rage");
        Learn(new()
        {
            conditionalEffects = [new() { condition = ConditionalEffectCondition.DuringAura, conditionTarget = "Rage", properties = Bonus(Stat.Armor, 10) }],
        });
        Assert.Equal(10, hero.stats.GetUnCappedStat(Stat.Armor));
        hero.RemoveAura("Rage");
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Armor));
    }

    [Fact]
    public void Aura_is_shown_even_if_the_hero_has_never_used_an_ability()
    {
        HeroGround.Enter();
        SaveManager.options.auraTrackersOn = true;
        ST.GameplayManager.player.AddAura("Enrage");
        Assert.True(ST.GameplayManager.auraTrackerController.IsAuraActive(TalentAbilities.EnrageAuraKey));
    }

    [Fact]
    public void Ability_triggers_every_few_hits_until_its_talent_is_removed()
    {
        Learn(new() { id = 4, attackEffects = [new() { targetAttackCount = 4, methodName = "LoneWolf", properties = new() { effectBasePower = 7 } }] });
        var triggered = new List<int>();
        for (int hit = 1; hit <= 12; hit++)
        {
            hero.talentAbilities.Of<BowTalents>().loneWolfParams = default;
            if (hit == 9)
                hero.talents.ClearAllTalents();
            hero.OnAttackHitEvent();
            if (hero.talentAbilities.Of<BowTalents>().loneWolfParams is { power: 7, talentId: 4 })
                triggered.Add(hit);
        }
        Assert.Equal([4, 8], triggered);
    }

    [Fact]
    public void Unknown_ability_is_logged_once_and_the_stat_bonus_still_applies()
    {
        Log.Clear();
        Learn(new()
        {
            conditionalEffects = [new() { condition = ConditionalEffectCondition.OnSelected, methodName = "Missing", properties = Bonus(Stat.Armor, 10) }],
        });
        Assert.Equal(10, hero.stats.GetUnCappedStat(Stat.Armor));
        Assert.Equal(["Method Missing not found on TalentAbilities"], Log.Entries.Where(e => e.Level == LogLevel.Error).Select(e => e.Text));
    }

    [Theory]
    [InlineData("InflictBleed", 0, 0)]
    [InlineData("InflictBleed", 100, 1)]
    [InlineData("InflictBleed", 30, 0.3f)]
    [InlineData("InflictPoison", 0, 1)]
    [InlineData("InflictPoison", 30, 0.3f)]
    public void Bleeding_and_poison_are_applied_with_the_given_chance(string ability, float chance, float share)
    {
        Rng.Seed(5);
        hero.cachedDamage = 10;
        int ticks = 0;
        hero.OnDecayingDamageDone += (_, _, _, _) => ticks++;
        for (int i = 0; i < 200; i++)
            TalentAbilities.FindHandler(ability)!(
                hero.talentAbilities,
                new() { chance = chance, power = 100, duration = 1, everyXSeconds = -1, OnDamageDone_whoTookDamage = TestGame.AddEnemy(new(i * 9, 0, 500)) });
        // There are at most ten ticks per second, however short the interval is.
        TestInput.Wait(0.15);
        Assert.Equal(share, ticks / 200f, 0.08f);
    }

    private static TalentEffectConstruct Bonus(Stat stat, float power, int count = 0) => new()
    {
        effectStatType = stat,
        effectBasePower = power,
        effectBaseCount = count,
    };

    private Talent Learn(TalentData data, int level = 1)
    {
        var talent = new Talent { data = data.DeepCopy() };
        hero.talents.AddTalent(talent, level);
        return talent;
    }
}
