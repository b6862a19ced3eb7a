using static Game.AffixController;

namespace Game.Tests;

public class AffixTests
{
    private readonly PlayerController hero = TestGame.StartWithHero().SetHealth(1000);
    private readonly List<float> hits = [];

    public AffixTests()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.actualDamageTakenPrevented = true;
        hero.OnGetHitProvidesDamage += hits.Add;
        AddGround(0);
    }

    private static AffixController Affixes => ST.GameplayManager.affixController;

    private static UIManager UI => ST.UIManager;

    /// <summary>Adds a square of ground that ends 40 units from the center.</summary>
    private static void AddGround(float height)
    {
        var ground = SceneObject.Create("Ground");
        ground.Layer = Layer.Ground;
        ground.Transform.Position = new(0, height - 1, 0);
        ground.Add<BoxCollider>().Size = new(80, 2, 80);
    }

    [Theory]
    [InlineData(AffixType.SawBlades, 7, 14, 750, "grind")]
    [InlineData(AffixType.ChokingClouds, 6.5, 18, 200, "poison")]
    [InlineData(AffixType.ShadesOfVengeance, 4, 12, 100_000, "dark")]
    [InlineData(AffixType.Spikes, 5, 15, 750, "stone")]
    [InlineData(AffixType.LightningStrikes, 7.5, 20, 750, "thunder")]
    [InlineData(AffixType.BeamsOfDoom, 6, 17, 700, "beam")]
    public void Hazard_hits_inside_its_danger_zone_and_ends_with_the_mode(AffixType affix, double delay, double longDelay, float damage, string sound)
    {
        Affixes.StartAffix(affix);
        Affixes.StartAffix(affix);
        Assert.Equal(delay, SecondsUntilDangerZone(), 0.05);
        hero.Transform.Position = Affixes.activeIndicators[0].Transform.Position;
        TestInput.WaitUntil(() => hits.Count > 0, 4);
        Assert.Equal(damage, hits[0], 0.01f);

        Affixes.RestartAffixes(initialAppearDelayedUsed: true);
        Affixes.RestartAffixes(initialAppearDelayedUsed: true);
        TestInput.Wait(0.1);
        Assert.Contains(Audio.Played, played => played.Clip == sound);
        Assert.Empty(Affixes.activeAffixObjects);
        Assert.Equal(longDelay, 0.1 + SecondsUntilDangerZone(), 0.1);

        ST.GameplayManager.SwitchGameMode(GameMode.Labyrinth);
        hits.Clear();
        TestInput.Wait(22);
        Assert.Equal(
            (0, 0, 0, 0), (hits.Count, Affixes.activeAffixes.Count, Affixes.activeAffixObjects.Count, Scene.FindAll<AffixIndicatorController>().Count));

        static double SecondsUntilDangerZone() => TestInput.WaitUntil(() => Affixes.activeIndicators.Count > 0);
    }

    [Theory]
    [InlineData(GameMode.EternalRift, 0)]
    [InlineData(GameMode.BossTower, 20)]
    public void Hazards_deal_less_damage_in_the_rift_and_with_resilience(GameMode mode, float resilience)
    {
        ST.GameplayManager.gameMode = mode;
        hero.stats.SetStat(Stat.Resilience, resilience);
        Affixes.StartAffix(AffixType.LightningStrikes);
        TestInput.WaitUntil(() => hits.Count > 0);
        Assert.Equal(600, hits[0], 0.01f);
    }

    /// <summary>If the danger zone were at the hero's height, it would seem to mark other ground.</summary>
    [Theory]
    [InlineData(AffixType.SawBlades)]
    [InlineData(AffixType.ChokingClouds)]
    [InlineData(AffixType.ShadesOfVengeance)]
    [InlineData(AffixType.Spikes)]
    [InlineData(AffixType.LightningStrikes)]
    [InlineData(AffixType.BeamsOfDoom)]
    public void Danger_zone_is_on_the_ground_while_the_hero_jumps(AffixType affix)
    {
        AddGround(1);
        hero.Transform.Position = new(0, 4, 0);
        hero.isGrounded = false;
        Affixes.StartAffix(affix);
        TestInput.WaitUntil(() => Affixes.activeIndicators.Count > 0);
        Assert.Equal(1.2f, Affixes.activeIndicators[0].Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void Spikes_do_not_float_beyond_the_edge_of_an_arena()
    {
        hero.Transform.Position = new(39, 0, 0);
        Affixes.StartAffix(AffixType.Spikes);
        TestInput.WaitUntil(() => Affixes.activeIndicators.Count > 0);
        Assert.All(Affixes.activeIndicators, static zone => Assert.InRange(zone.Transform.Position.X, 0, 43));
    }

    [Fact]
    public void Spike_deals_damage_only_while_it_emerges()
    {
        Affixes.StartAffix(AffixType.Spikes);
        TestInput.WaitUntil(() => Affixes.activeAffixObjects.Count > 0);
        TestInput.Wait(0.15);
        hero.Transform.Position = Affixes.activeAffixObjects[0].Transform.Position;
        TestInput.Wait(0.5);
        Assert.Empty(hits);
    }

    [Fact]
    public void Stat_changes_end_with_the_affixes()
    {
        var enemy = TestGame.AddEnemy(new(20, 0, 0));
        var destroyed = TestGame.AddEnemy(new(22, 0, 0));
        for (int i = 0; i < 2; i++)
        {
            Affixes.StartAffix(AffixType.Fortified);
            Affixes.StartAffix(AffixType.ChallengersBurden);
            Assert.Equal((50f, 25f), Strengths());
            Affixes.RestartAffixes(initialAppearDelayedUsed: false);
            TestInput.Wait(0.1);
            Assert.Equal((50f, 25f), Strengths());
            destroyed.Object.DestroyNow();
            Affixes.ResetAffixes();
            Assert.Equal((0f, 0f), Strengths());
        }

        (float, float) Strengths() => (enemy.stats.GetActualStatCapped(Stat.Armor), hero.stats.GetActualStatCapped(Stat.IncreasedDamageTaken));
    }

    [Fact]
    public void Fortified_also_applies_to_enemies_that_spawn_later()
    {
        EnemyField.Start(EnemyType.Wolf);
        Affixes.StartAffix(AffixType.Fortified);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(30, 0, 0));
        Assert.Equal(50, wolf.stats.GetActualStatCapped(Stat.Armor));
    }

    [Fact]
    public void Random_affixes_are_all_different()
    {
        Assert.Equal(2, Affixes.GetRandomUniqueAffixTypes(2).Distinct().Count());
        Assert.Equal(Enum.GetValues<AffixType>(), Affixes.GetRandomUniqueAffixTypes(10).Order());
        Assert.Empty(Affixes.GetRandomUniqueAffixTypes(0));
    }

    [Fact]
    public void Affix_chip_opens_on_a_click_and_closes_on_the_next_one()
    {
        var chip = Templates.Get("AffixChip")!.Instantiate(UI.MainCanvasRect).Get<AffixContainerController>()!;
        ((RectTransform)chip.Transform).AnchoredPosition = new(-500, 0);
        chip.SetData(AffixType.Fortified);
        Time.Scale = 0;
        TestInput.Click(chip.Object);
        Assert.Contains("50", chip.descriptionText.Text);
        TestInput.Click(new System.Numerics.Vector2(540, 700));
        Assert.True(chip.isExpanded);
        TestInput.Wait(0.3);
        Assert.InRange(chip.details.ScreenArea.Min.X, -100, 30);
        TestInput.Click(new System.Numerics.Vector2(540, 700));
        Assert.Equal((false, false), (chip.isExpanded, chip.details.Object.ActiveInHierarchy));

        TestInput.Click(chip.Object);
        Assert.True(chip.isExpanded);
        chip.Object.Active = false;
        Assert.False(chip.details.Object.ActiveInHierarchy);

        chip.Object.Active = true;
        TestInput.Click(chip.Object);
        Assert.True(chip.isExpanded);
        chip.Object.Destroy();
        GameLoop.Step(0);
        Assert.False(chip.details.Alive());
    }
}
