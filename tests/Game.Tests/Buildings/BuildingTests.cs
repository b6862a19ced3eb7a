using static Game.BuildingFeatureSettings;

namespace Game.Tests;

/// <summary>Tests resource buildings: construction and income by server time, and their windows.</summary>
public class BuildingTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly OrderedDictionary<string, BuildingData> owned = ST.SaveManager.playerWorldData.Buildings;

    public BuildingTests()
    {
        ZavikTimeManager.ServerTime = morning;
        TestGame.AddWorld();
    }

    private BuildingData AddBuilding(WorldBuildingType type, int level, string id = "house") => owned[id] = new(type) { level = level };

    private static void AdvanceClock(double hours)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddHours(hours);
        TestInput.Wait(1.1);
    }

    [Fact]
    public void Durations_costs_and_income_match_the_formulas()
    {
        Assert.Equal([1800, 2575, 45178, 270712, 273482, 315378, 315378, 315378], new[] { 1, 2, 10, 15, 16, 30, 0, 31 }.Select(GetBuildDurationForLevel));
        var data = new WorldBuildingPresentationData
        {
            baseGeneration = new()
            {
                [CurrencyType.Stone] = new() { baseAmount = 10 },
                [CurrencyType.Gem] = new()
                {
                    unlockLevel = 5,
                    baseAmount = 5,
                    isFixedIncrement = true,
                    fixedIncrementAmount = 2,
                    fixedIncrementLevelInterval = 5,
                },
            },
            buildingCost = new() { [CurrencyType.Oak] = new() { baseAmount = 100 }, [CurrencyType.Yew] = new() { afterLevel = 4, baseAmount = 7 } },
            buildingStatBuffs = new() { [Stat.Armor] = new() { baseAmount = 1 } },
        };
        Assert.Equal([10, 11, 28, 110], new[] { 1, 2, 10, 30 }.Select(level => GetGenerationAmountForLevel(data, level)[CurrencyType.Stone]));
        Assert.Equal([0, 5, 5, 7, 15], new[] { 4, 5, 9, 10, 30 }.Select(level => GetGenerationAmountForLevel(data, level).GetValueOrDefault(CurrencyType.Gem)));
        Assert.Equal([100, 222, 248, 634, 19939], new[] { 1, 2, 3, 10, 30 }.Select(level => GetConstructionCostForLevel(data, level)[CurrencyType.Oak]));
        Assert.Equal([0, 7], new[] { 4, 5 }.Select(level => GetConstructionCostForLevel(data, level).GetValueOrDefault(CurrencyType.Yew)));
        Assert.Equal([1, 2.1f, 2.21f, 3.36f], new[] { 1, 2, 3, 10 }.Select(level => GetBuildingStatBuffs(data, level)[Stat.Armor]));
    }

    [Theory]
    [InlineData(0.24, 0)]
    [InlineData(10.17, 40)]
    [InlineData(23.9, 95)]
    [InlineData(24 * 31, 96)]
    public void Income_accumulates_offline_for_up_to_one_day(double hours, int intervals)
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        AddBuilding(WorldBuildingType.Mine, 0, "site");
        AdvanceClock(hours);
        Assert.Equal((intervals, (long)intervals), (mine.accumulatedTimes, mine.accumulatedIncome.GetValueOrDefault(CurrencyType.Stone)));
        Assert.Equal(0, owned["site"].accumulatedTimes);

        var income = mine.GetAndConsumeAccumulatedIncome();
        Assert.Equal(intervals, income.GetValueOrDefault(CurrencyType.Stone));
        // The first check comes before the interval is over, as it does while the game is running.
        AdvanceClock(0.13);
        AdvanceClock(0.13);
        Assert.Equal(1, mine.accumulatedTimes);
    }

    /// <summary>The player starts the construction in the evening and returns in the morning.</summary>
    [Fact]
    public void Building_completed_offline_has_earned_income_since_then()
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 0);
        mine.StartConstruction(GetBuildDurationForLevel(1));
        AdvanceClock(10.51);
        AdvanceClock(0);
        Assert.Equal((1, 40), (mine.level, mine.accumulatedTimes));
    }

    [Fact]
    public void Construction_follows_server_time_and_raises_hero_stats()
    {
        TestInput.Wait(0.2);
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var mine = AddBuilding(WorldBuildingType.Mine, 0);
        int completedLevel = 0;
        mine.OnConstructionComplete += () => completedLevel = mine.level;
        mine.StartConstruction(GetBuildDurationForLevel(1));
        Assert.Throws<InvalidOperationException>(() => mine.StartConstruction(1));
        AdvanceClock(0.4);
        Assert.Equal((0, 360), (mine.level, mine.GetRemainingTime()));
        mine.SkipConstructionDuration();
        Assert.Equal((36, false), (mine.GetRemainingTime(), mine.CanSkip));
        mine.SkipConstructionDuration();
        AdvanceClock(0.011);
        Assert.Equal((1, false), (completedLevel, mine.isUnderConstruction));

        for (int level = 2; level <= 3; level++)
        {
            mine.StartConstruction(1);
            AdvanceClock(0.01);
        }
        Assert.Equal(armor + 0.1f + 0.21f + 0.22f, hero.stats.GetUnCappedStat(Stat.Armor), 0.001f);
        Assert.Equal(130, ST.GameplayManager.buildingsController.GetTotalBuildingHeroPowerContribution());
    }

    [Fact]
    public void Income_chest_can_be_collected_only_once()
    {
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        var site = Templates.Get("MineSite")!;
        var building = site.Instantiate(new System.Numerics.Vector3(30, 0, 0)).Get<WorldBuilding>()!;
        building.uniqueID = "w1_building_002";
        TestInput.Wait(0.2);
        var mine = owned["w1_building_002"];
        Assert.True(building.interact.icon.Object.Active);
        Assert.True(building.GetPoiStatus()!.Value.isDepleted);

        mine.StartConstruction(60);
        Assert.True(building.currentBuildingPrefab.Alive());
        TestInput.Wait(0.2);
        Assert.Equal("0.0%", building.interact.progressText.Text);
        AdvanceClock(1);
        Assert.Equal((1, false), (mine.level, building.interact.icon.Object.Active));
        Assert.True(building.interact.obstacleCollider.Enabled);

        AdvanceClock(5);
        var chest = building.interact.incomeCollectController;
        Assert.True(chest.Object.Active);
        var drops = new List<string>();
        ST.GameplayManager.OnLootDrop += _ => drops.Add("drop");
        chest.PickedUp();
        chest.PickedUp();
        Assert.Single(drops);
        Assert.False(chest.Object.Active);
    }

    [Fact]
    public void Building_list_can_say_where_each_site_is()
    {
        foreach (var kind in Data.All<WorldBuildingPresentationData>())
            Assert.True(StringTables.Has("Buildings", $"site_in_world_{kind.world}"), kind.Key);
    }

    [Fact]
    public void Building_list_shows_the_current_price_of_a_speed_up()
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        mine.isDiscovered = true;
        mine.StartConstruction(1800);
        ST.UIManager.OpenAllBuildingsPanel();
        TestInput.WaitUntil(() => Scene.FindFirst<AllBuildingsPanel>() is { ready: true });
        TestInput.Wait(0.6);
        AdvanceClock(0.25);
        Assert.Contains(">300<", Scene.FindFirst<BuildingCard>()!.priceText.Text);
    }

    [Fact]
    public void Open_level_overview_shows_that_a_level_was_completed()
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        mine.StartConstruction(1800);
        var panel = WindowHelper.Open<BuildingsPanel>(() => ST.UIManager.OpenBuildingsPanel("house", WorldBuildingType.Mine, openAllBuildingsOnClose: false));
        panel.OpenInspectDetails(BuildingsPanel.InspectDetailsTab.ConstructionTime, ignoreAnim: false);
        AdvanceClock(0.5);
        Assert.Equal(2, mine.level);
        var lines = panel.inspectDetailsContainer.Object.GetAllInChildren<StatLineController>();
        Assert.Contains(ST.Text("level_x", 3), lines.Single(line => line.mainLine.Text.Contains(ST.Text("next_level"))).mainLine.Text);
    }

    [Fact]
    public void Building_list_can_collect_income_and_start_and_speed_up_construction()
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        mine.isDiscovered = true;
        AddBuilding(WorldBuildingType.Woodcutter, 30, "done").isDiscovered = true;
        foreach (var (currency, amount) in BuildingDialogs.NextPrice(mine))
            ST.CurrencyManager.SetAmount(currency, amount, triggerEvent: false);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 2000, triggerEvent: false);
        AdvanceClock(3);
        ST.UIManager.OpenAllBuildingsPanel();
        TestInput.WaitUntil(() => Scene.FindFirst<AllBuildingsPanel>() is { ready: true });
        TestInput.Wait(0.6);
        var panel = Scene.FindFirst<AllBuildingsPanel>()!;
        panel.activeCards.Find(card => card.bindUid == "done")!.OnLootClaim();
        TestInput.Wait(2.5);
        Scene.FindFirst<GainedRewardsDisplayer>()?.Object.Destroy();
        TestInput.Wait(0.5);
        Assert.Equal(["house", "done"], panel.activeCards.Select(card => card.bindUid));

        TestInput.Click("ClaimButton");
        Assert.Equal(12, ST.CurrencyManager.GetAmount(CurrencyType.Stone));
        TestInput.Wait(2.5);
        Scene.FindFirst<GainedRewardsDisplayer>()?.Object.Destroy();
        TestInput.Wait(0.5);

        TestInput.Click("ActionButton");
        Confirm();
        Assert.True(mine.isUnderConstruction);
        Assert.Equal(0, ST.CurrencyManager.GetAmount(CurrencyType.Gold));
        TestInput.Click("ActionButton");
        Confirm();
        Assert.Equal((2000 - 859, 258), (ST.CurrencyManager.GetAmount(CurrencyType.Gem), mine.GetRemainingTime()));
    }

    [Theory]
    [InlineData(0, 0, false, true)]
    [InlineData(0, 0, true, true)]
    [InlineData(1, 0, false, false)]
    [InlineData(0, 1, false, false)]
    public void Upgrade_starts_only_if_the_player_can_pay_for_it(int missing, int spentMeanwhile, bool closesWindow, bool isStarted)
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        foreach (var (currency, amount) in BuildingDialogs.NextPrice(mine))
            ST.CurrencyManager.SetAmount(currency, amount - missing, triggerEvent: false);
        ST.UIManager.OpenBuildingsPanel("house", WorldBuildingType.Mine, openAllBuildingsOnClose: false);
        TestInput.WaitUntil(() => Scene.FindFirst<BuildingsPanel>().Alive());
        TestInput.Wait(1);
        var panel = Scene.FindFirst<BuildingsPanel>()!;
        Assert.Equal((missing == 0, missing == 0), (panel.constructionStartButton.Interactable, BuildingDialogs.WhatLacks(mine) is null));
        if (missing > 0)
            return;
        TestInput.Click(panel.constructionStartButton.Object);
        if (closesWindow)
            panel.Close();
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gold, spentMeanwhile);
        Confirm();
        Assert.Equal((isStarted, isStarted), (mine.isUnderConstruction, ST.CurrencyManager.GetAmount(CurrencyType.Oak) == 0));
    }

    /// <summary>The second woodcutter's yard is wider on one side. Portrait windows must not cut that side off.</summary>
    [Fact]
    public void Window_shows_the_building_in_its_center()
    {
        AddBuilding(WorldBuildingType.Woodcutter, 12);
        ST.UIManager.OpenBuildingsPanel("house", WorldBuildingType.Woodcutter, openAllBuildingsOnClose: false);
        TestInput.WaitUntil(() => Scene.FindFirst<BuildingsPanel>().Alive());
        TestInput.Wait(1);
        var stage = Scene.FindFirst<BuildingsPanel>()!.stageParent;
        var model = stage.Object.GetInChildren<MeshRenderer>()!;
        var center = stage.InversePoint(model.Transform.Point(model.LocalBounds.Center));
        Assert.Equal(0, MathF.Abs(center.X) + MathF.Abs(center.Z), 0.01f);
    }

    /// <summary>The construction is completed while the player is still being asked to confirm, so no gems may be spent.</summary>
    [Fact]
    public void Speeding_up_a_completed_construction_costs_nothing()
    {
        var mine = AddBuilding(WorldBuildingType.Mine, 1);
        mine.StartConstruction(600);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, triggerEvent: false);
        BuildingDialogs.AskToSpeedUp(mine);
        TestInput.Wait(1);
        AdvanceClock(1);
        Confirm();
        Assert.Equal((5000, 2), (ST.CurrencyManager.GetAmount(CurrencyType.Gem), mine.level));
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<GenericPopUp>().OrNull());
    }

    private static void Confirm()
    {
        TestInput.Wait(1);
        OnlineGame.TopPopUp!.buttons[^1].button.Press();
        TestInput.Wait(0.5);
    }
}
