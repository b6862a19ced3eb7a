using System.Numerics;
using static Game.ProvingGroundsController.ProvingGroundsFeatureSettings;

namespace Game.Tests;

/// <summary>Runs through the proving grounds from the panel to the result.</summary>
public class ProvingGroundsTests
{
    private static ProvingGroundsController Grounds => ST.GameplayManager.provingGroundsController;

    private static ProvingGroundsData Record => ST.SaveManager.playerProgressData.provingGroundsData;

    [Theory]
    [InlineData(false, false, 10)]
    [InlineData(true, false, 15)]
    [InlineData(false, true, 12)]
    [InlineData(true, true, 18)]
    public void Pass_and_heroic_mode_pay_more(bool hasPass, bool isHeroic, long reward)
    {
        Playing.Start();
        Record.provingGroundsPassActive = hasPass;
        Record.SetHeroicMode(isHeroic);
        Assert.Equal((reward, reward * 40), (CalculateRewardPerWave(), CalculateTotalRewardForWave(40)));
        Record.SetHeroicMode(false);
    }

    [Theory]
    [InlineData(24, 1)]
    [InlineData(99, 1)]
    [InlineData(120, 2)]
    public void A_combo_skips_waves(int combo, int waves) => Assert.Equal(waves, GetAdvance(combo));

    /// <summary>The way that a player goes: the panel, the loading screen, the start screen, the countdown.</summary>
    private static PlayerController Enter(int checkpoint)
    {
        var hero = InMode.Hero();
        Record.lastCheckPoint = checkpoint;
        Record.highestWave = checkpoint;
        ST.UIManager.OpenProvingGroundsPanel();
        TestInput.Wait(1);
        TestInput.Click("ProvingGroundsPanel/Group/Window/EnterButton");
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsStartUi>() is not null, 60);
        TestInput.Wait(1);
        TestInput.Click("ReadyButton");
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.ProvingGroundsDailyEntries));
        TestInput.WaitUntil(() => Grounds.waveActive, 6);
        return hero;
    }

    /// <summary>They rise first.</summary>
    private static Enemy AwakeEnemy()
    {
        Enemy? awake = null;
        TestInput.WaitUntil(
            () => (awake = ST.EnemyManager.activeEnemies.Find(static enemy => enemy is { CanTakeDamage: true, state: EnemyState.Combat })) is not null, 5);
        return awake!;
    }

    private static void LeaveResult()
    {
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsEndUi>() is { continueButtonGroup.Object.Active: true });
        TestInput.Wait(0.5);
        TestInput.Click("ContinueButton");
        InMode.ComeHome();
        Assert.False(Grounds.isActive);
    }

    [Fact]
    public void Whoever_comes_out_of_a_portal_arrives_and_leaves_the_merchant_behind()
    {
        var hero = InMode.Hero();
        ST.UIManager.ShowBottomPopUp("Stone Merchant", "What can I do for you?", "Open", static () => { }, "Store");
        hero.Teleport(new(150, 0, 320), isWithLoading: false, teleportOnCooldownDuration: 60);
        ST.GameplayManager.StartProvingGrounds();
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsStartUi>() is not null, 60);
        Assert.InRange(hero.Transform.Position.Length(), 0, 3);
        Assert.Null(Scene.FindFirst<BottomPopUpController>());
    }

    [Fact]
    public void Whoever_waits_for_the_new_day_on_the_page_can_go_in()
    {
        InMode.Hero();
        ST.UIManager.OpenProvingGroundsPanel();
        TestInput.Wait(1);
        var page = Scene.FindFirst<ProvingGroundsInterface>()!;
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.ProvingGroundsDailyEntries, GetMaxDailyAttempts());
        page.UpdateVisuals();
        TestInput.Wait(0.1);
        Assert.False(page.enterButton.Interactable);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.True(page.enterButton.Interactable);
    }

    [Fact]
    public void A_quick_hero_skips_a_wave_reaches_a_checkpoint_and_is_paid()
    {
        var hero = Enter(40);
        int completions = 0;
        Grounds.OnProvingGroundsComplete += () => completions++;
        Assert.Equal(400, ST.CurrencyManager.GetAmount(CurrencyType.SoulGem));
        TestInput.WaitUntil(() => ST.EnemyManager.activeEnemies.Count >= 30, 8);
        Assert.All(ST.EnemyManager.activeEnemies, enemy => Assert.Equal(430, enemy.level));

        // He has fought his way through most of wave 49.
        AwakeEnemy();
        (Grounds.currentWave, Grounds.activeWaveKillCount, Grounds.activeComboCount) = (49, 548, 119);
        Kill();
        Assert.Equal(120, Grounds.activeComboCount);
        Kill();
        Assert.Equal((51, 50, 51), (Grounds.currentWave, Record.lastCheckPoint, Record.highestWave.Value));
        Assert.Equal(420, ST.CurrencyManager.GetAmount(CurrencyType.SoulGem));
        Assert.True(hero.isImmune && !Grounds.waveActive);
        TestInput.WaitUntil(() => Grounds.waveActive, 8);
        Assert.Equal((0, false), (Grounds.activeComboCount, hero.isImmune));

        InMode.LeaveByMenu("LeaveProvingGrounds");
        LeaveResult();
        Assert.Equal((1, 50), (completions, Record.lastCheckPoint));

        void Kill()
        {
            hero.DealDamage(AwakeEnemy(), 1e12f, ignoreArmor: true);
            TestInput.Wait(0.05);
        }
    }

    [Fact]
    public void The_crowd_comes_within_reach_of_the_shortest_blades()
    {
        var hero = Enter(0);
        const float shortest = 14;
        // It comes and goes: a blow that shifts him leaves some of them behind for a moment.
        TestInput.WaitUntil(
            () => ST.EnemyManager.activeEnemies.Count(enemy => Vector3.DistanceSquared(enemy.Transform.Position, hero.Transform.Position) < shortest) > 6, 12);
    }

    [Fact]
    public void Death_ends_the_run_and_the_hero_lives_again_in_the_world()
    {
        var hero = Enter(0);
        // Before his first quests nobody dies.
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        // For a moment after each hit the next one does nothing.
        TestInput.WaitUntil(() =>
        {
            AwakeEnemy().DealDamage(hero, 1e9f, ignoreArmor: true);
            return hero.IsDead;
        }, 3);
        LeaveResult();
        Assert.False(hero.IsDead);
    }

    [Fact]
    public void The_clock_runs_only_while_enemies_come()
    {
        Enter(0);
        var clock = ST.UIManager.headerController!.timeLeftController;
        Assert.InRange(clock.GetTimeLeft(), 178, 180);
        clock.StartTimer(1);
        TestInput.WaitUntil(() => Grounds.provingGroundsEnded, 5);
        LeaveResult();
    }
}
