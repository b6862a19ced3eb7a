using static Game.BuildingFeatureSettings;

namespace Game.Tests;

/// <summary>Resource buildings by the server's clock: rising, earning while nobody plays, and their windows by touch.</summary>
public class BuildingTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = Armed.Hero();
    private readonly OrderedDictionary<string, BuildingData> owned = ST.SaveManager.playerWorldData.Buildings;

    public BuildingTests()
    {
        ZavikTimeManager.ServerTime = morning;
        ST.UIManager.loading.Object.Active = false;
        SceneObject.Create("World").Add<WorldManager>().world = SceneObject.Create("Ground").Transform;
    }

    private BuildingData Own(WorldBuildingType type, int level, string id = "house") => owned[id] = new(type) { level = level };

    private static void Pass(double hours)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddHours(hours);
        Playing.Run(1.1);
    }

    [Fact]
    public void Numbers_stand_as_written()
    {
        Assert.Equal([1800, 2575, 45178, 270712, 273482, 315378, 315378, 315378], new[] { 1, 2, 10, 15, 16, 30, 0, 31 }.Select(GetBuildDurationForLevel));
        var kind = new WorldBuildingPresentationData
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
        Assert.Equal([10, 11, 28, 110], new[] { 1, 2, 10, 30 }.Select(level => GetGenerationAmountForLevel(kind, level)[CurrencyType.Stone]));
        Assert.Equal([0, 5, 5, 7, 15], new[] { 4, 5, 9, 10, 30 }.Select(level => GetGenerationAmountForLevel(kind, level).GetValueOrDefault(CurrencyType.Gem)));
        Assert.Equal([100, 222, 248, 634, 19939], new[] { 1, 2, 3, 10, 30 }.Select(level => GetConstructionCostForLevel(kind, level)[CurrencyType.Oak]));
        Assert.Equal([0, 7], new[] { 4, 5 }.Select(level => GetConstructionCostForLevel(kind, level).GetValueOrDefault(CurrencyType.Yew)));
        Assert.Equal([1, 2.1f, 2.21f, 3.36f], new[] { 1, 2, 3, 10 }.Select(level => GetBuildingStatBuffs(kind, level)[Stat.Armor]));
    }

    [Theory]
    [InlineData(0.24, 0)]
    [InlineData(10.17, 40)]
    [InlineData(23.9, 95)]
    [InlineData(24 * 31, 96)]
    public void Income_gathers_while_nobody_plays_up_to_a_day(double hours, int times)
    {
        var mine = Own(WorldBuildingType.Mine, 1);
        Own(WorldBuildingType.Mine, 0, "site");
        Pass(hours);
        Assert.Equal((times, (long)times), (mine.accumulatedTimes, mine.accumulatedIncome.GetValueOrDefault(CurrencyType.Stone)));
        Assert.Equal(0, owned["site"].accumulatedTimes);

        var income = mine.GetAndConsumeAccumulatedIncome();
        Assert.Equal(times, income.GetValueOrDefault(CurrencyType.Stone));
        Pass(0.26);
        Assert.Equal(1, mine.accumulatedTimes);
    }

    /// <summary>He begins it in the evening and comes back in the morning.</summary>
    [Fact]
    public void A_house_that_was_finished_overnight_has_earned_since_then()
    {
        var mine = Own(WorldBuildingType.Mine, 0);
        mine.StartConstruction(GetBuildDurationForLevel(1));
        Pass(10.51);
        Pass(0);
        Assert.Equal((1, 40), (mine.level, mine.accumulatedTimes));
    }

    [Fact]
    public void A_house_rises_by_the_clock_and_strengthens_the_hero()
    {
        Playing.Run(0.2);
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var mine = Own(WorldBuildingType.Mine, 0);
        int finished = 0;
        mine.OnConstructionComplete += () => finished = mine.level;
        mine.StartConstruction(GetBuildDurationForLevel(1));
        Assert.Throws<InvalidOperationException>(() => mine.StartConstruction(1));
        Pass(0.4);
        Assert.Equal((0, 360), (mine.level, mine.GetRemainingTime()));
        mine.SkipConstructionDuration();
        Assert.Equal((36, false), (mine.GetRemainingTime(), mine.CanSkip));
        mine.SkipConstructionDuration();
        Pass(0.011);
        Assert.Equal((1, false), (finished, mine.isUnderConstruction));

        for (int level = 2; level <= 3; level++)
        {
            mine.StartConstruction(1);
            Pass(0.01);
        }
        Assert.Equal(armor + 0.1f + 0.21f + 0.22f, hero.stats.GetUnCappedStat(Stat.Armor), 0.001f);
        Assert.Equal(130, ST.GameplayManager.buildingsController.GetTotalBuildingHeroPowerContribution());
    }

    [Fact]
    public void The_chest_in_the_world_bursts()
    {
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        var site = Templates.Get("MineSite")!;
        var house = site.Instantiate(new System.Numerics.Vector3(30, 0, 0)).Get<WorldBuilding>()!;
        house.uniqueID = "w1_building_002";
        Playing.Run(0.2);
        var mine = owned["w1_building_002"];
        Assert.True(house.interact.icon.Object.Active);
        Assert.True(house.GetPoiStatus()!.Value.isDepleted);

        mine.StartConstruction(60);
        Assert.True(house.currentBuildingPrefab.Alive());
        Playing.Run(0.2);
        Assert.Equal("0.0%", house.interact.progressText.Text);
        Pass(1);
        Assert.Equal((1, false), (mine.level, house.interact.icon.Object.Active));
        Assert.True(house.interact.obstacleCollider.Enabled);

        Pass(5);
        var chest = house.interact.incomeCollectController;
        Assert.True(chest.Object.Active);
        var dropped = new List<string>();
        ST.GameplayManager.OnLootDrop += _ => dropped.Add("drop");
        chest.PickedUp();
        chest.PickedUp();
        Assert.Single(dropped);
        Assert.False(chest.Object.Active);
    }

    [Fact]
    public void The_list_collects_builds_and_hurries_by_touch()
    {
        var mine = Own(WorldBuildingType.Mine, 1);
        mine.isDiscovered = true;
        Own(WorldBuildingType.Woodcutter, 30, "done").isDiscovered = true;
        foreach (var (currency, amount) in BuildingDialogs.NextPrice(mine))
            ST.CurrencyManager.SetAmount(currency, amount, false);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 2000, false);
        Pass(3);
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
        Answer();
        Assert.True(mine.isUnderConstruction);
        Assert.Equal(0, ST.CurrencyManager.GetAmount(CurrencyType.Gold));
        TestInput.Click("ActionButton");
        Answer();
        Assert.Equal((2000 - 859, 258), (ST.CurrencyManager.GetAmount(CurrencyType.Gem), mine.GetRemainingTime()));
    }

    [Theory]
    [InlineData(0, 0, false, true)]
    [InlineData(0, 0, true, true)]
    [InlineData(1, 0, false, false)]
    [InlineData(0, 1, false, false)]
    public void The_next_level_costs_its_price(int missing, int spentMeanwhile, bool closesHalfway, bool isStarted)
    {
        var mine = Own(WorldBuildingType.Mine, 1);
        foreach (var (currency, amount) in BuildingDialogs.NextPrice(mine))
            ST.CurrencyManager.SetAmount(currency, amount - missing, false);
        ST.UIManager.OpenBuildingsPanel("house", WorldBuildingType.Mine, false);
        TestInput.WaitUntil(() => Scene.FindFirst<BuildingsPanel>().Alive());
        TestInput.Wait(1);
        var panel = Scene.FindFirst<BuildingsPanel>()!;
        Assert.Equal((missing == 0, missing == 0), (panel.constructionStartButton.Interactable, BuildingDialogs.WhatLacks(mine) is null));
        if (missing > 0)
            return;
        TestInput.Click(panel.constructionStartButton.Object);
        if (closesHalfway)
            panel.Close();
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gold, spentMeanwhile);
        Answer();
        Assert.Equal((isStarted, isStarted), (mine.isUnderConstruction, ST.CurrencyManager.GetAmount(CurrencyType.Oak) == 0));
    }

    /// <summary>The gems stay when the house is ready before the player says yes.</summary>
    [Fact]
    public void Nobody_pays_to_hurry_what_is_done()
    {
        var mine = Own(WorldBuildingType.Mine, 1);
        mine.StartConstruction(600);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, false);
        BuildingDialogs.AskToSpeedUp(mine);
        TestInput.Wait(1);
        Pass(1);
        Answer();
        Assert.Equal((5000, 2), (ST.CurrencyManager.GetAmount(CurrencyType.Gem), mine.level));
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<GenericPopUp>().OrNull());
    }

    private static void Answer()
    {
        TestInput.Wait(1);
        OnlineWorld.TopPopUp!.buttons[^1].button.Press();
        TestInput.Wait(0.5);
    }
}
