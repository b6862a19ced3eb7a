namespace Game.Tests;

/// <summary>Tests entering a mode, and leaving it again before the run begins.</summary>
public class ModeStartTests
{
    [Theory]
    [InlineData(GameMode.EternalRift)]
    [InlineData(GameMode.Labyrinth)]
    [InlineData(GameMode.BossTower)]
    [InlineData(GameMode.ProvingGrounds)]
    public void Escape_leaves_the_mode_before_the_run_begins(GameMode mode)
    {
        var hero = GameModes.CreateHero(level: 60);
        var hub = ST.GameplayManager;
        var questNpc = ST.QuestManager.AddQuestNpcForQuest(ST.QuestManager.GetQuestById(3)!)!;
        Action enter = mode switch
        {
            GameMode.EternalRift => () => hub.StartEternalRift(1, heroic: false, continueSession: false, forceStart: false),
            GameMode.Labyrinth => () => hub.StartLabyrinth(1),
            GameMode.BossTower => () => hub.StartBossTower(0),
            _ => hub.StartProvingGrounds,
        };
        enter();
        TestInput.WaitUntil(() => Scene.FindFirst<LeaveAtEntrance>() is not null, 60);
        TestInput.Wait(1.5);

        // A menu window that opens at the same time pauses the game. It is covered by the start window, so it can't be closed first.
        Time.Stopped.Set(this, true);
        TestInput.Tap(Key.Escape);
        TestInput.WaitUntil(() => Scene.FindFirst<LeaveAtEntrance>() is null, 8);
        Time.Stopped.Set(this, false);
        GameModes.WaitForOpenWorld();
        TestInput.WaitUntil(() => hero is { CanOperate: true, rb.IsKinematic: false }, 8);
        Assert.Null(Scene.FindFirst<LeaveAtEntrance>());
        Assert.Null(Scene.FindFirst<AnimatedTitle>());
        TestInput.WaitUntil(() => ST.MapManager.GetPois().ContainsKey(questNpc), 3, "the quest NPC is on the map again");
    }

    /// <summary>The labyrinth may have no ground at the hero's position in the open world.</summary>
    [Fact]
    public void Hero_waits_at_the_start_while_the_labyrinth_is_built()
    {
        var hero = GameModes.CreateHero(level: 60);
        ST.GameplayManager.StartLabyrinth(1);
        hero.rb.Position = new(6, -11, 245);
        TestInput.WaitUntil(() => ST.GameplayManager.labyrinthController.Ways is not null, 60);
        Assert.InRange(hero.rb.Position.Y, 0, 1);
    }

    /// <summary>Inside the mode, a dead hero wouldn't be offered a revival.</summary>
    [Fact]
    public void Dead_hero_cannot_enter_a_mode()
    {
        GameModes.CreateHero(level: 60).isDead = true;
        ST.GameplayManager.StartProvingGrounds();
        Assert.Equal(GameMode.OpenWorld, ST.GameplayManager.gameMode);
    }

    [Theory]
    [InlineData(LimitedUseageContent.Labyrinth, 3, true)]
    [InlineData(LimitedUseageContent.BossTower, 4, true)]
    [InlineData(LimitedUseageContent.ProvingGroundsDailyEntries, 3, false)]
    public void Sweeps_use_up_the_entries_of_the_day(LimitedUseageContent counter, int entries, bool givesPassXp)
    {
        GameModes.CreateHero(level: 60);
        var progress = ST.SaveManager.playerProgressData;
        progress.labyrinthData.completedLevels[1] = 10;
        progress.bossTowerData.highestCompletedLevel = 5;
        progress.provingGroundsData.lastCheckPoint = 10;
        int rewards = 0, passXpGains = 0;
        ST.SaveManager.playerAccountData.shopData.heroPass.OnHeroPassXpGain += () => passXpGains++;
        Action sweep;
        if (counter == LimitedUseageContent.Labyrinth)
        {
            var page = WindowHelper.Open<LabyrinthInterfaceController>(ST.UIManager.OpenLabyrinthPanel);
            page.OnSelectedLevelChanged(0);
            sweep = page.SweepButtonOnClick;
        }
        else if (counter == LimitedUseageContent.BossTower)
        {
            var page = WindowHelper.Open<BossTowerPanel>(ST.UIManager.OpenTheTowerPanel);
            page.SelectLevel(1);
            sweep = page.OnSweepClicked;
        }
        else
            sweep = WindowHelper.Open<ProvingGroundsInterface>(ST.UIManager.OpenProvingGroundsPanel).OnSweepButtonClicked;
        for (int i = 0; i <= entries; i++)
        {
            long before = Owned();
            sweep();
            rewards += Owned() > before ? 1 : 0;
        }
        Assert.Equal((entries, entries, givesPassXp ? entries : 0), (progress.GetUsedLimit(counter), rewards, passXpGains));

        static long Owned() => ST.CurrencyManager.PlayerCurrencyInventory.Values.Sum(static amount => (long)amount);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Boosts_are_paid_when_the_run_begins_and_only_if_affordable(int missing, bool areBothPaid)
    {
        GameModes.CreateHero(level: 60);
        SaveManager.options.confirmationOnGemSpend = false;
        var progress = ST.SaveManager.playerProgressData;
        foreach (var counter in (LimitedUseageContent[])[LimitedUseageContent.BossTowerDailySpeedBoost, LimitedUseageContent.BossTowerDailySlayerBoost])
        {
            progress.AddOrUpdateLimit(counter, 500, ResetType.IntervalInDailyMidnight, 0, 1);
            progress.UseLimit(counter);
        }
        const int damageBoostPrice = BossTowerController.BossTowerFeatureSettings.extraBossTowerBossDamageCost;
        long gems = BossTowerController.BossTowerFeatureSettings.extraBossTowerSpeedBoostCost + damageBoostPrice - missing;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, gems, triggerEvent: true);
        bool isReady = false;
        ST.UIManager.OpenBossTowerStartingUi(0, () => isReady = true);
        TestInput.Wait(1);
        var page = Scene.FindFirst<BossTowerStartingUiController>()!;
        TestInput.Click(page.speedBoost.button.Object);
        TestInput.Wait(0.5);
        Assert.Equal(areBothPaid, page.bossDamage.button.ValidateCosts());
        if (areBothPaid)
            TestInput.Click(page.bossDamage.button.Object);
        TestInput.Wait(0.5);
        Assert.Equal(gems, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        TestInput.Click("ReadyButton");
        Assert.True(isReady);
        Assert.Equal(areBothPaid ? 0 : damageBoostPrice - missing, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        Assert.Equal(
            (2, areBothPaid ? 2 : 1),
            (progress.GetUsedLimit(LimitedUseageContent.BossTowerDailySpeedBoost), progress.GetUsedLimit(LimitedUseageContent.BossTowerDailySlayerBoost)));
    }
}
