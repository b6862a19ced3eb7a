namespace Game.Tests;

/// <summary>Tests what the UI shows about a fight: active bonuses, cooldowns, stats, and damage by source.</summary>
public class CombatInfoTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly AuraTracker auras = ST.GameplayManager.auraTrackerController;

    public CombatInfoTests()
    {
        SaveManager.options = new() { auraTrackersOn = true, combatDetailsOn = true };
        ST.UIManager.headerController!.ShowCombatDetails();
        TestInput.Wait(0.1);
    }

    [Fact]
    public void Buff_and_cooldown_entries_disappear_when_they_end()
    {
        auras.AddAuraTracker(AuraType.Cooldown, "Talent_102", duration: 2, titleOverride: "Goblin");
        auras.AddAuraTracker(AuraType.Buff, "Talent_12", 1000);
        auras.AddAuraTracker(AuraType.Buff, "Talent_12", 2, index: 1);
        auras.AddAuraTracker(AuraType.Buff, "Talent_12", 3, 1);
        Assert.Equal(["Talent_102", "Talent_12", "1_Talent_12"], auras.activeAuras.Keys);
        Assert.Equal("3", auras.activeAuras["Talent_12"].auraContainerInstance.stacks.Text);
        TestInput.Wait(1.6);
        Assert.Equal(["Talent_102", "1_Talent_12"], auras.activeAuras.Keys.Order(StringComparer.Ordinal).Reverse());
        auras.UpdateCooldown("Talent_102", 0);
        auras.RemoveAuraTracker("Talent_12", 1);
        TestInput.Wait(0.6);
        Assert.Empty(auras.activeAuras);

        SaveManager.options.hideBuffTrackers = true;
        auras.AddAuraTracker(AuraType.Buff, "Talent_12");
        Assert.False(auras.IsAuraActive("Talent_12"));
    }

    [Fact]
    public void Aura_entries_do_not_overlap_each_other_or_the_boss_bar()
    {
        for (int i = 0; i < 7; i++)
            auras.AddAuraTracker(AuraType.Buff, "Talent_12", index: i);
        auras.AddAuraTracker(AuraType.Cooldown, "Talent_102", duration: 20);
        TestInput.Wait(0.1);
        var lastBuff = Edges(auras.activeAuras["6_Talent_12"].auraContainerInstance);
        Assert.True(Edges(auras.activeAuras["0_Talent_12"].auraContainerInstance).Top < Edges(ST.UIManager.bossHeaderController!.staggerSlider).Bottom);
        var cooldown = Edges(auras.activeAuras["Talent_102"].auraContainerInstance);
        Assert.True(cooldown.Top < lastBuff.Bottom);

        ST.UIManager.ShowInRaidPanel().Forget();
        TestInput.WaitUntil(() => Scene.FindFirst<InRaidPanel>() is not null, 3);
        TestInput.Wait(0.1);
        Assert.True(Edges(Scene.FindFirst<InRaidPanel>()!.raidInfo).Top < cooldown.Bottom);

        static (float Bottom, float Top) Edges(Component component)
        {
            var rect = (RectTransform)component.Transform;
            return (rect.ToScreen(rect.Area.Min).Y, rect.ToScreen(rect.Area.Max).Y);
        }
    }

    [Fact]
    public void Stat_details_show_the_effect_of_armor_and_attack_speed()
    {
        hero.stats.SetStat(Stat.Armor, 90);
        ST.UIManager.OpenCharStatsWindow();
        TestInput.WaitUntil(() => Scene.FindFirst<CharStatsWindow>() is { group.Interactable: true }, 3);
        var window = Scene.FindFirst<CharStatsWindow>()!;
        foreach (var (column, stat, effect) in new[]
            { (window.defensiveStatsContainer, Stat.Armor, "50%"), (window.attackStatsContainer, Stat.AttackSpeed, "1.33") })
        {
            string name = ST.ContentManager.GetStatName(stat) + "<";
            var line = column.Object.GetAllInChildren<StatLineController>().First(line => line.mainLine.Text.Contains(name));
            TestInput.Click(line.button!.Object);
            Assert.Contains(Scene.FindAll<Label>(), label => label.Text.Contains($">{effect}<"));
        }
    }

    [Fact]
    public void Stats_round_health_like_the_health_bar()
    {
        hero.stats.SetStat(Stat.MaxHp, 3051.6f);
        ST.UIManager.OpenCharStatsWindow();
        TestInput.WaitUntil(() => Scene.FindFirst<StatLineController>() is not null, 3);
        Assert.Contains(Scene.FindAll<StatLineController>(), line => line.mainLine.Text.Contains(">3052<"));
    }

    [Fact]
    public void Damage_meter_groups_damage_by_source()
    {
        var meter = ST.UIManager.headerController!.GetCombatDetails()!;
        var enemy = TestGame.AddEnemy(new(0, 0, 3), 100_000);
        hero.DealDamage(enemy, 100, damageSource: "Item_6");
        hero.DealDamage(enemy, 50, damageSource: "Item_6");
        enemy.coreAbilities.DecayingDamage(80, 1, 0.5f, DecayingDamageType.Fire, hero, "Talent_48");
        TestInput.Wait(1.2);
        Assert.Equal(["Item_6", "Fire//DOT#Talent_48"], meter.damageSources.Keys);
        Assert.Equal((2, meter.damageSources.Values.Sum()), (meter.damageHits["Item_6"], meter.GetTotalDamage()));
        hero.Teleport(new(4, 0, 0), isWithLoading: false);
        Assert.Equal(0, meter.GetTotalDamage());
    }
}
