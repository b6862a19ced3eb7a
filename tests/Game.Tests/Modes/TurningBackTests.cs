namespace Game.Tests;

/// <summary>Who enters a mode by mistake goes home from its first page, by key alone or by a touch.</summary>
public class TurningBackTests
{
    [Theory]
    [InlineData(GameMode.EternalRift)]
    [InlineData(GameMode.Labyrinth)]
    [InlineData(GameMode.BossTower)]
    [InlineData(GameMode.ProvingGrounds)]
    public void Escape_leads_home_before_anything_has_begun(GameMode mode)
    {
        var hero = InMode.Hero();
        var hub = ST.GameplayManager;
        var giver = ST.QuestManager.AddQuestNpcForQuest(ST.QuestManager.GetQuestById(3)!)!;
        Action enter = mode switch
        {
            GameMode.EternalRift => () => hub.StartEternalRift(1, false, false, false),
            GameMode.Labyrinth => () => hub.StartLabyrinth(1),
            GameMode.BossTower => () => hub.StartBossTower(0),
            _ => hub.StartProvingGrounds,
        };
        enter();
        TestInput.WaitUntil(() => Scene.FindFirst<LeaveAtEntrance>() is not null, 60);
        TestInput.Wait(1.5);

        // A page of the menu that came in the same moment stops the game, lies below, and can't be closed before.
        Time.Stopped.Set(this, true);
        TestInput.Tap(Key.Escape);
        TestInput.WaitUntil(() => Scene.FindFirst<LeaveAtEntrance>() is null, 8);
        Time.Stopped.Set(this, false);
        InMode.ComeHome();
        TestInput.WaitUntil(() => hero is { CanOperate: true, rb.IsKinematic: false }, 8);
        Assert.Null(Scene.FindFirst<LeaveAtEntrance>());
        Assert.Null(Scene.FindFirst<AnimatedTitle>());
        TestInput.WaitUntil(() => ST.MapManager.GetPois().ContainsKey(giver), 3, "who gives a quest is on the map again");
    }

    /// <summary>Where he stood in the world the deep may lie.</summary>
    [Fact]
    public void While_the_labyrinth_is_built_the_hero_waits_where_he_will_land()
    {
        var hero = InMode.Hero();
        ST.GameplayManager.StartLabyrinth(1);
        hero.rb.Position = new(6, -11, 245);
        TestInput.WaitUntil(() => ST.GameplayManager.labyrinthController.Ways is not null, 60);
        Assert.InRange(hero.rb.Position.Y, 0, 1);
    }

    /// <summary>Nobody would ask him there how he goes on.</summary>
    [Fact]
    public void The_dead_enter_nothing()
    {
        InMode.Hero().isDead = true;
        ST.GameplayManager.StartProvingGrounds();
        Assert.Equal(GameMode.OpenWorld, ST.GameplayManager.gameMode);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Boosts_are_paid_when_the_run_begins_and_never_with_the_same_gems(int missing, bool areBothPaid)
    {
        InMode.Hero();
        SaveManager.options.confirmationOnGemSpend = false;
        var progress = ST.SaveManager.playerProgressData;
        foreach (var counter in (LimitedUseageContent[])[LimitedUseageContent.BossTowerDailySpeedBoost, LimitedUseageContent.BossTowerDailySlayerBoost])
        {
            progress.AddOrUpdateLimit(counter, 500, ResetType.IntervalInDailyMidnight, 0, 1);
            progress.UseLimit(counter);
        }
        const int second = BossTowerController.BossTowerFeatureSettings.extraBossTowerBossDamageCost;
        long gems = BossTowerController.BossTowerFeatureSettings.extraBossTowerSpeedBoostCost + second - missing;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, gems, true);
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
        Assert.Equal(areBothPaid ? 0 : second - missing, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        Assert.Equal(
            (2, areBothPaid ? 2 : 1),
            (progress.GetUsedLimit(LimitedUseageContent.BossTowerDailySpeedBoost), progress.GetUsedLimit(LimitedUseageContent.BossTowerDailySlayerBoost)));
    }
}
