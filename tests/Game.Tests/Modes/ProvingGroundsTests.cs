using System.Numerics;
using static Game.ProvingGroundsController.ProvingGroundsFeatureSettings;

namespace Game.Tests;

/// <summary>Plays runs of the proving grounds, from the window to the result.</summary>
public class ProvingGroundsTests
{
    private static ProvingGroundsController Grounds => ST.GameplayManager.provingGroundsController;

    private static ProvingGroundsData Record => ST.SaveManager.playerProgressData.provingGroundsData;

    [Theory]
    [InlineData(false, false, 10)]
    [InlineData(true, false, 15)]
    [InlineData(false, true, 12)]
    [InlineData(true, true, 18)]
    public void Pass_and_heroic_mode_increase_rewards(bool hasPass, bool isHeroic, long reward)
    {
        TestGame.Start();
        Record.provingGroundsPassActive = hasPass;
        Record.SetHeroicMode(isHeroic);
        Assert.Equal((reward, reward * 40), (CalculateRewardPerWave(), CalculateTotalRewardForWave(40)));
        Record.SetHeroicMode(false);
    }

    [Theory]
    [InlineData(24, 1)]
    [InlineData(99, 1)]
    [InlineData(120, 2)]
    public void High_combo_skips_waves(int combo, int waves) => Assert.Equal(waves, GetAdvance(combo));

    /// <summary>Enters like a player: through the window, the loading screen, the start window and the countdown.</summary>
    private static PlayerController Enter(int checkpoint)
    {
        var hero = StartCountdown(checkpoint);
        TestInput.WaitUntil(() => Grounds.waveActive, 6);
        return hero;
    }

    private static PlayerController StartCountdown(int checkpoint)
    {
        var hero = GameModes.CreateHero(level: 60);
        Record.lastCheckPoint = checkpoint;
        Record.highestWave = checkpoint;
        ST.UIManager.OpenProvingGroundsPanel();
        TestInput.Wait(1);
        TestInput.Click("ProvingGroundsPanel/Group/Window/EnterButton");
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsStartUi>() is not null, 60);
        TestInput.Wait(1);
        TestInput.Click("ReadyButton");
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.ProvingGroundsDailyEntries));
        return hero;
    }

    /// <summary>Waits until an enemy has finished appearing and can be hit, and returns it.</summary>
    private static Enemy WaitForActiveEnemy()
    {
        Enemy? active = null;
        TestInput.WaitUntil(
            () => (active = ST.EnemyManager.activeEnemies.Find(static enemy => enemy is { CanTakeDamage: true, state: EnemyState.Combat })) is not null, 5);
        return active!;
    }

    private static void CloseResult()
    {
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsEndUi>() is { continueButtonGroup.Object.Active: true });
        TestInput.Wait(0.5);
        TestInput.Click("ContinueButton");
        GameModes.WaitForOpenWorld();
        Assert.False(Grounds.isActive);
    }

    [Fact]
    public void Hero_can_enter_right_after_a_teleport_and_prompts_close()
    {
        var hero = GameModes.CreateHero(level: 60);
        ST.UIManager.ShowBottomPopUp("Stone Merchant", "What can I do for you?", "Open", static () => { }, "Store");
        hero.Teleport(new(150, 0, 320), isWithLoading: false, teleportOnCooldownDuration: 60);
        ST.GameplayManager.StartProvingGrounds();
        TestInput.WaitUntil(() => Scene.FindFirst<ProvingGroundsStartUi>() is not null, 60);
        Assert.InRange(hero.Transform.Position.Length(), 0, 3);
        Assert.Null(Scene.FindFirst<BottomPopUpController>());
    }

    [Fact]
    public void Entries_are_renewed_at_midnight_while_the_window_is_open()
    {
        GameModes.CreateHero(level: 60);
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
    public void Countdown_ends_when_the_player_leaves()
    {
        StartCountdown(0);
        TestInput.Wait(0.5);
        GameModes.LeaveByMenu("LeaveProvingGrounds");
        TestInput.WaitUntil(() => Scene.Find("CountDown") is null, 1.2, "the countdown has ended");
        CloseResult();
    }

    [Fact]
    public void Combo_skips_a_wave_and_both_waves_are_rewarded()
    {
        var hero = Enter(40);
        int completions = 0;
        Grounds.OnProvingGroundsComplete += () => completions++;
        Assert.Equal(400, ST.CurrencyManager.GetAmount(CurrencyType.SoulGem));
        TestInput.WaitUntil(() => ST.EnemyManager.activeEnemies.Count >= 30, 8);
        Assert.All(ST.EnemyManager.activeEnemies, enemy => Assert.Equal(430, enemy.level));

        // Wave 49 is almost finished.
        WaitForActiveEnemy();
        Grounds.currentWave = 49;
        Grounds.activeWaveKillCount = 548;
        Grounds.activeComboCount = 119;
        Kill();
        Assert.Equal(120, Grounds.activeComboCount);
        Kill();
        Assert.Equal((51, 50, 51), (Grounds.currentWave, Record.lastCheckPoint, Record.highestWave.Value));
        Assert.Equal(420, ST.CurrencyManager.GetAmount(CurrencyType.SoulGem));
        Assert.True(hero.isImmune && !Grounds.waveActive);
        TestInput.WaitUntil(() => Grounds.waveActive, 8);
        Assert.Equal((0, false), (Grounds.activeComboCount, hero.isImmune));

        GameModes.LeaveByMenu("LeaveProvingGrounds");
        CloseResult();
        Assert.Equal((1, 50), (completions, Record.lastCheckPoint));

        void Kill()
        {
            hero.DealDamage(WaitForActiveEnemy(), 1e12f, ignoreArmor: true);
            TestInput.Wait(0.05);
        }
    }

    [Fact]
    public void Header_stays_hidden_if_the_next_page_opens_while_it_fades_in()
    {
        GameModes.CreateHero(level: 60);
        var header = Templates.Get("ProvingGroundsHeader")!.Instantiate(ST.UIManager.headerController!.headerRect).Get<ProvingGroundsHeader>()!;
        TestInput.Wait(0.3);
        header.SetVisible(false);
        TestInput.Wait(0.6);
        Assert.Equal(0, header.headerGroup.Alpha);
    }

    [Fact]
    public void Enemies_come_within_range_of_the_shortest_weapon()
    {
        var hero = Enter(0);
        const float sqrRange = 14;
        // Some enemies may still be farther away, because a hit can push the hero away from them.
        TestInput.WaitUntil(
            () => ST.EnemyManager.activeEnemies.Count(enemy => Vector3.DistanceSquared(enemy.Transform.Position, hero.Transform.Position) < sqrRange) > 6, 12);
    }

    [Fact]
    public void Death_ends_the_run_and_the_hero_revives_in_the_open_world()
    {
        var hero = Enter(0);
        // The hero can't die before this quest is completed.
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        // After each hit, the hero takes no damage for a moment.
        TestInput.WaitUntil(() =>
        {
            WaitForActiveEnemy().DealDamage(hero, 1e9f, ignoreArmor: true);
            return hero.IsDead;
        }, 3);
        CloseResult();
        Assert.False(hero.IsDead);
    }

    [Fact]
    public void Run_ends_when_its_time_is_up()
    {
        Enter(0);
        var clock = ST.UIManager.headerController!.timeLeftController;
        Assert.InRange(clock.GetTimeLeft(), 178, 180);
        clock.StartTimer(1);
        TestInput.WaitUntil(() => Grounds.provingGroundsEnded, 5);
        CloseResult();
    }
}
