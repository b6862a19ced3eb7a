using System.Numerics;

namespace Game.Tests;

/// <summary>Plays runs of the rift with a strong hero, from its portal in the open world back to it.</summary>
public class RiftRunTests
{
    private const double Frame = 1 / 25.0;
    private static readonly Vector3 portal = new(28.5f, 0, -26.5f);

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static PlayerController Hero => ST.GameplayManager.player;

    private static PlayerEternalRiftData Record => ST.SaveManager.playerProgressData.eternalRiftData;

    [Fact]
    public void Won_run_leads_through_all_floors_and_back_to_the_portal()
    {
        EnterRift();
        for (int floor = 1; floor <= 3; floor++)
        {
            Assert.Equal((floor, floor), (Rift.floorCount, Record.lastSavedSession!.floorCount));
            RunUntil(() => Rift.activeFloorEnded, Fight);
            if (floor == 3)
                break;
            RunUntil(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
            RunUntil(() => !Rift.floorTransitioning);
        }
        Assert.Equal((1, null), (Record.highestCompletedLevel.Value, Record.lastSavedSession));
        // Enemies give a little more.
        Assert.InRange((int)ST.SaveManager.playerAccountData.shopData.heroPass.passXp, 20, 40);
        RunUntil(() => Scene.Find("EternalRiftGate") is not null, () => WalkTo(default));
        RunUntil(() => Scene.FindFirst<LabyrinthEndUiController>() is not null, () => WalkTo(new(0, 0, 10)));
        TestInput.HoldStick(default);
        Wait(1);
        TestInput.Click("LeaveRiftButton");
        AssertBackAtPortal();
        Assert.True(ST.QuestManager.IsQuestObjectivesComplete(18));
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift));
    }

    [Fact]
    public void Bar_shows_the_experience_for_the_next_upgrade()
    {
        EnterRift();
        var upgrades = Rift.temporaryAbilityController;
        upgrades.temporaryUpgradeLevelXp = upgrades.GetRequiredXpForNextUpgrade() / 4;
        Rift.UpdateHeader();
        Wait(0.3);
        Assert.Equal(EternalRiftLevelBarController.WidthAt(0.25f), ST.UIManager.headerController!.eternalRiftHeader!.barFillProgress.Rect.Size.X, 0.5f);
    }

    [Fact]
    public void Run_can_be_left_through_the_menu()
    {
        EnterRift();
        Wait(1);
        TestInput.Click("BreadCrumbButtonGame");
        Wait(1.5);
        TestInput.Click("LeaveRift");
        Wait(0.7);
        ClickPopUpButton(1);
        AssertBackAtPortal();
        Assert.Equal((0, null), (Record.highestCompletedLevel.Value, Record.lastSavedSession));
    }

    /// <summary>The hero couldn't hit an enemy below the floor, and the next wave wouldn't come.</summary>
    [Fact]
    public void Enemy_below_the_floor_is_moved_back_up()
    {
        EnterRift();
        RunUntil(() => ST.EnemyManager.activeEnemies.Exists(static one => one.state == EnemyState.Combat));
        var enemy = ST.EnemyManager.activeEnemies.Find(static one => one.state == EnemyState.Combat)!;
        Hero.AttackDisabledByAnActiveTalent = true;
        enemy.Transform.Position = Hero.Transform.Position + new Vector3(3, -2, 0);
        enemy.rb!.Frozen |= Freeze.MoveY;
        Wait(0.5);
        Assert.True(enemy.Transform.Position.Y < -1);
        RunUntil(() => enemy.Transform.Position.Y > -0.5f, timeout: 10);
    }

    /// <summary>The end of the landing must not apply the upgrades again, because nothing would remove them after the run.</summary>
    [Fact]
    public void Leaving_during_the_landing_on_a_floor_removes_all_upgrades()
    {
        EnterRift();
        float before = Hero.stats.GetActualStatCapped(Stat.AllDamage);
        RunUntil(() => Rift.activeFloorEnded, Fight);
        Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifyDamage, instant: false);
        RunUntil(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
        TestInput.HoldStick(default);
        RunUntil(() => Hero.heroicLanding && Scene.FindFirst<LoadingController>() is null);
        TestInput.Click("BreadCrumbButtonGame");
        Wait(1.5);
        TestInput.Click("LeaveRift");
        Wait(0.7);
        ClickPopUpButton(1);
        AssertBackAtPortal();
        Assert.Equal(before, Hero.stats.GetActualStatCapped(Stat.AllDamage));
    }

    /// <summary>The hero also gets XP gems that are still flying to him when the floor ends.</summary>
    [Fact]
    public void Upgrades_chosen_automatically_between_floors_apply_once()
    {
        EnterRift();
        var upgrades = Rift.temporaryAbilityController;
        float before = Hero.stats.GetUnCappedStat(Stat.AllDamage);
        Rift.isAutoSelectingUpgrades = true;
        upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifyDamage, instant: false);
        RunUntil(() => Rift.activeFloorEnded, Fight);
        RunUntil(() => Rift.floorTransitioning, () =>
        {
            WalkTo(new(0, 0, 6));
            if (Time.Frame % 5 == 0)
                upgrades.SpawnXpGem(Hero.Transform.Position);
        });
        TestInput.HoldStick(default);
        RunUntil(() => !Rift.floorTransitioning, () => upgrades.temporaryUpgradeLevelXp = upgrades.GetRequiredXpForNextUpgrade() - 1);
        Assert.Equal(before + 20 * upgrades.GetAbilityLevel(EternalRiftTemporaryUpgrade.AmplifyDamage), Hero.stats.GetUnCappedStat(Stat.AllDamage));
    }

    [Fact]
    public void Hero_who_gives_up_after_his_death_revives_at_the_portal()
    {
        EnterRift();
        Hero.InstantDeath();
        RunUntil(() => Scene.FindFirst<GenericPopUp>() is not null, healsHero: false);
        Assert.Null(Record.lastSavedSession);
        Wait(1, healsHero: false);
        ClickPopUpButton(0);
        AssertBackAtPortal();
        Assert.False(Hero.IsDead);
    }

    [Fact]
    public void Extra_time_can_be_bought_once()
    {
        EnterRift(heroic: true);
        RunUntil(() => Rift.timeLeftSeconds is > 0 and < 239);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 1500, triggerEvent: false);
        Rift.timeLeftSeconds = 1;
        RunUntil(() => Scene.FindFirst<GenericPopUp>() is not null);
        Assert.Equal(0, Time.Scale);
        Wait(1);
        ClickPopUpButton(1);
        RunUntil(() => Time.Scale == 1 && Scene.FindFirst<GenericPopUp>() is null);
        Assert.Equal((60, 500), (Rift.timeLeftSeconds, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        Rift.timeLeftSeconds = 1;
        RunUntil(() => Scene.FindFirst<GenericPopUp>() is not null);
        Wait(1);
        Assert.Single(Scene.FindFirst<GenericPopUp>()!.buttons);
        ClickPopUpButton(0);
        AssertBackAtPortal();
    }

    [Fact]
    public void Time_is_not_up_while_the_boss_is_dying()
    {
        EnterRift(heroic: true);
        RunUntil(() => Rift.timeLeftSeconds is > 0 and < 239);
        var boss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            Rift.GetBossTypeForLevel(1), Hero.Transform.Position + new Vector3(0, 0, 5), Quaternion.Identity, ST.WorldManager.world, 1);
        RunUntil(() => !boss.isDisabled);
        boss.InCombat(Hero, alsopullCloseEnemies: false);
        // Otherwise the hero's next hit would kill the boss.
        boss.SetImmune(true);
        boss.stats.SetStat(Stat.CurrentHp, 0);
        Rift.timeLeftSeconds = 1;
        Wait(1.5);
        Assert.Null(Scene.FindFirst<GenericPopUp>());
        boss.DieInstantly();
        RunUntil(() => Scene.FindFirst<GenericPopUp>() is not null, timeout: 3);
    }

    [Fact]
    public void Vault_floor_stops_the_clock_and_does_not_count_as_a_floor()
    {
        EnterRift(heroic: true);
        RunUntil(() => Rift.activeFloorEnded, Fight);
        var run = Rift.activeRiftData!;
        // Add a vault floor, which normally appears only by chance.
        Rift.levelLayout.floors.RemoveAt(0);
        Rift.BringVaultFloor(EternalRiftLevelEnvironment.Gold);
        RunUntil(() => Rift.activeCrates.Count == 20);
        int remaining = run.timeLeftSeconds;
        RunUntil(() => Rift.activeFloorEnded, Fight);
        Assert.Equal((remaining, 1), (run.timeLeftSeconds, run.floorCount));
        Assert.Empty(Rift.activeCrates);
        RunUntil(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
        RunUntil(() => !Rift.floorTransitioning);
        Assert.Equal((2, 2, false), (run.floorCount, Rift.levelLayout.floors.Count, Rift.inVaultFloor));
        Check.NoErrors();
    }

    [Theory]
    [InlineData(4, true)]
    [InlineData(5, false)]
    public void Vault_floors_appear_at_most_five_times_per_day(int usedToday, bool appears)
    {
        const LimitedUseageContent counter = LimitedUseageContent.EternalRiftVaultFloor;
        EnterRift();
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        var progress = ST.SaveManager.playerProgressData;
        progress.AddOrUpdateLimit(counter, 5, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.SetUsedLimit(counter, usedToday);
        // The chance is 6% for each floor.
        Assert.Equal(appears, Enumerable.Range(0, 300).Any(static _ => Rift.ShouldEnterVault()));
        Assert.Equal(5, progress.GetUsedLimit(counter));
    }

    /// <summary>The hero couldn't reach an enemy beyond the edge of the arena.</summary>
    [Fact]
    public void Enemy_outside_the_arena_is_moved_inside()
    {
        EnterRift();
        Assert.All(Rift.activeWalkableNodes, static node => Assert.InRange(node.Position.Flat().Length(), 0, 20.5f));
        RunUntil(() => Rift.waveSpawner.spawnedEnemies.Count > 0);
        var enemy = Rift.waveSpawner.spawnedEnemies[0];
        enemy.AppearAt(new(-21, 0, -21));
        RunUntil(() => enemy.Transform.Position.Flat().Length() < 18);
    }

    [Theory]
    [InlineData(true, 0, true, false)]
    [InlineData(true, 1, false, false)]
    [InlineData(false, 1, false, true)]
    public void Guardian_who_has_been_beaten_before_dies_faster_and_drops_less(bool heroic, int highest, bool hasMinTime, bool dropsLess)
    {
        EnterRift(heroic, highest);
        var floors = Rift.levelLayout.floors;
        floors.RemoveRange(0, floors.Count - 1);
        floors[0].waves.RemoveRange(0, floors[0].waves.Count - 1);
        EnemyBoss? guardian = null;
        RunUntil(() => (guardian = Rift.waveSpawner.spawnedEnemies.OfType<EnemyBoss>().FirstOrDefault()) is not null, Fight);
        Assert.Equal((hasMinTime, dropsLess), (guardian!.minFightSeconds > 0, guardian.bossDropReducedToElite));
    }

    /// <summary>A ball that hits the edge and an enemy at the same time must neither get stuck nor leave the arena.</summary>
    [Theory]
    [InlineData(EternalRiftTemporaryUpgrade.Doomball)]
    [InlineData(EternalRiftTemporaryUpgrade.ChaosBalls)]
    public void Balls_keep_moving_inside_the_arena(EternalRiftTemporaryUpgrade kind)
    {
        EnterRift();
        var upgrades = Rift.temporaryAbilityController;
        upgrades.Transform.Position = default;
        upgrades.temporaryUpgradeLevelXp = float.MinValue;
        upgrades.temporaryUpgradeLevels[kind] = 5;
        upgrades.ApplyTemporaryUpgrades();
        var balls = Scene.FindAll<DoomballController>();
        int[] stuckCounts = new int[6];
        for (int i = 0; i < 130; i++)
        {
            var before = balls.Select(static ball => ball.Transform.Position).ToArray();
            Wait(0.3);
            for (int ball = 0; ball < balls.Count; ball++)
            {
                Assert.InRange(balls[ball].Transform.Position.Flat().Length(), 0, 20);
                Assert.InRange(stuckCounts[ball] = Vector3.Distance(balls[ball].Transform.Position, before[ball]) < 0.05f ? stuckCounts[ball] + 1 : 0, 0, 2);
            }
        }
    }

    /// <summary>Starts the game near the portal, with the quest that leads through it.</summary>
    private static void StartNearPortal()
    {
        TestGame.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(24, 0.2f, -22);
        start.Add<PathService>();
        var game = start.Add<TestGround>();
        game.opensWorld = "World1";
        game.withLanding = false;
        game.weapon = 8;
        game.heroLevel = 25;
        game.questsDone = 17;
        game.takesQuests = true;
        start.Active = true;
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        GameLoop.Step(Frame);
        Hero.Transform.SetParent(null);
        Hero.Object.SurvivesSceneLoads = true;
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
    }

    private static void EnterRift(bool heroic = false, int highest = 0)
    {
        StartNearPortal();
        if (heroic)
            Record.highestCompletedLevel_Heroic = highest;
        else
            Record.highestCompletedLevel = highest;
        Record.repeatingLevel = Record.repeatingLevel_Heroic = 1;
        RunUntil(() => Scene.FindFirst<BottomPopUpController>() is not null, () => WalkTo(portal));
        TestInput.HoldStick(default);
        Wait(1);
        if (heroic)
            ST.UIManager.OpenEternalRiftPanel(heroic: true);
        else
            TestInput.Click("ActionButton");
        RunUntil(() => Scene.FindFirst<EternalRiftInterfaceRework>() is not null);
        Wait(1);
        TestInput.Click("EnterButton");
        RunUntil(() => Scene.FindFirst<EternalRiftStartingUiController>() is not null);
        Wait(1);
        TestInput.Click("ReadyButton");
        RunUntil(() => Rift.canExit);
    }

    private static void AssertBackAtPortal()
    {
        // An NPC at the portal may start to talk to the hero immediately.
        RunUntil(() => ST.GameplayManager.gameMode == GameMode.OpenWorld && (Hero.CanOperate || ST.UIManager.questUiOpen) && !Hero.isImmune);
        Assert.True(Vector3.Distance(Hero.Transform.Position, portal) < 12, $"{Hero.Transform.Position}");
        Assert.Null(Rift.activeRiftData);
        Assert.Equal(1, Time.Scale);
        Check.NoErrors();
    }

    /// <summary>Kills all enemies, and picks the first card whenever upgrades are offered.</summary>
    private static void Fight()
    {
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            TestInput.Click(card.button.Rect.ToScreen(default));
        if (Time.Frame % 10 == 0)
            foreach (var enemy in ST.EnemyManager.activeEnemies.ToArray())
                if (enemy.Alive() && enemy.CanBeTargeted && enemy.genericType != EnemyGenericType.Crate)
                    if (enemy is EnemyBoss boss)
                        boss.DieInstantly();
                    else
                        Hero.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }

    private static void WalkTo(Vector3 position)
    {
        var direction = (position - Hero.Transform.Position).Flat();
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(new Vector2(Vector3.Dot(direction, camera.Right.Flat().Unit()), Vector3.Dot(direction, camera.Forward.Flat().Unit())).Unit());
    }

    private static void ClickPopUpButton(int button) => TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[button].button.Object);

    private static void RunUntil(Func<bool> condition, Action? meanwhile = null, double timeout = 120, bool healsHero = true)
    {
        double since = Time.RealNow;
        while (!condition())
        {
            Assert.True(Time.RealNow - since < timeout, $"The condition was never met: hero at {Hero.Transform.Position}, can operate: {Hero.CanOperate}, 18: "
                + $"{ST.QuestManager.IsQuestActive(18)}, floor {Rift.floorCount}, to kill {Rift.activeWaveExactAmountToKill}, enemies "
                + $"{ST.EnemyManager.activeEnemies.Count}. "
                + $"{string.Join("; ", Log.Entries.Where(entry => entry.Level >= LogLevel.Warning).TakeLast(6).Select(entry => entry.Text))}");
            if (healsHero && Time.Frame % 30 == 0)
                TestGame.SetHealth(Hero, 1e7f);
            meanwhile?.Invoke();
            GameLoop.Step(Frame);
        }
    }

    private static void Wait(double seconds, bool healsHero = true)
    {
        double end = Time.RealNow + seconds;
        RunUntil(() => Time.RealNow >= end, healsHero: healsHero);
    }
}
