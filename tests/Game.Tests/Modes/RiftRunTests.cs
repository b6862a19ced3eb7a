using System.Numerics;

namespace Game.Tests;

/// <summary>Runs of the rift as somebody plays them who is strong enough: from the door in the world back to it.</summary>
public class RiftRunTests
{
    private const double Frame = 1 / 25.0;
    private static readonly Vector3 door = new(28.5f, 0, -26.5f);

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static PlayerController Hero => ST.GameplayManager.player;

    private static PlayerEternalRiftData Record => ST.SaveManager.playerProgressData.eternalRiftData;

    [Fact]
    public void A_won_run_leads_through_all_floors_and_back_to_the_door()
    {
        GoInside();
        for (int floor = 1; floor <= 3; floor++)
        {
            Assert.Equal((floor, floor), (Rift.floorCount, Record.lastSavedSession!.floorCount));
            Until(() => Rift.activeFloorEnded, Fight);
            if (floor == 3)
                break;
            Until(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
            Until(() => !Rift.floorTransitioning);
        }
        Assert.Equal((1, null), (Record.highestCompletedLevel.Value, Record.lastSavedSession));
        Until(() => Scene.Find("EternalRiftGate") is not null, () => WalkTo(default));
        Until(() => Scene.FindFirst<LabyrinthEndUiController>() is not null, () => WalkTo(new(0, 0, 10)));
        TestInput.HoldStick(default);
        Wait(1);
        TestInput.Click("LeaveRiftButton");
        ComeHome();
        Assert.True(ST.QuestManager.IsQuestObjectivesComplete(18));
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift));
    }

    [Fact]
    public void A_run_can_be_left_by_the_menu()
    {
        GoInside();
        Wait(1);
        TestInput.Click("BreadCrumbButtonGame");
        Wait(1.5);
        TestInput.Click("LeaveRift");
        Wait(0.7);
        Answer(1);
        ComeHome();
        Assert.Equal((0, null), (Record.highestCompletedLevel.Value, Record.lastSavedSession));
    }

    /// <summary>Seen once: nobody could strike it there, and no next group came.</summary>
    [Fact]
    public void Who_has_sunk_into_the_floor_comes_back()
    {
        GoInside();
        Until(() => ST.EnemyManager.activeEnemies.Exists(static one => one.state == EnemyState.Combat));
        var enemy = ST.EnemyManager.activeEnemies.Find(static one => one.state == EnemyState.Combat)!;
        Hero.AttackDisabledByAnActiveTalent = true;
        enemy.Transform.Position = Hero.Transform.Position + new Vector3(3, -2, 0);
        enemy.rb!.Frozen |= Freeze.MoveY;
        Wait(0.5);
        Assert.True(enemy.Transform.Position.Y < -1);
        Until(() => enemy.Transform.Position.Y > -0.5f, most: 10);
    }

    /// <summary>His landing would give him his upgrades once more, for good.</summary>
    [Fact]
    public void Who_leaves_while_he_falls_onto_a_floor_keeps_no_upgrade()
    {
        GoInside();
        float before = Hero.stats.GetActualStatCapped(Stat.AllDamage);
        Until(() => Rift.activeFloorEnded, Fight);
        Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifyDamage, false);
        Until(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
        TestInput.HoldStick(default);
        Until(() => Hero.heroicLanding && Scene.FindFirst<LoadingController>() is null);
        TestInput.Click("BreadCrumbButtonGame");
        Wait(1.5);
        TestInput.Click("LeaveRift");
        Wait(0.7);
        Answer(1);
        ComeHome();
        Assert.Equal(before, Hero.stats.GetActualStatCapped(Stat.AllDamage));
    }

    /// <summary>Gems that still fly when the floor goes are his.</summary>
    [Fact]
    public void What_is_chosen_for_him_between_two_floors_works_once()
    {
        GoInside();
        var upgrades = Rift.temporaryAbilityController;
        float before = Hero.stats.GetUnCappedStat(Stat.AllDamage);
        Rift.isAutoSelectingUpgrades = true;
        upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifyDamage, false);
        Until(() => Rift.activeFloorEnded, Fight);
        Until(() => Rift.floorTransitioning, () =>
        {
            WalkTo(new(0, 0, 6));
            if (Time.Frame % 5 == 0)
                upgrades.SpawnXpGem(Hero.Transform.Position);
        });
        TestInput.HoldStick(default);
        Until(() => !Rift.floorTransitioning, () => upgrades.temporaryUpgradeLevelXp = upgrades.GetRequiredXpForNextUpgrade() - 1);
        Assert.Equal(before + 20 * upgrades.GetAbilityLevel(EternalRiftTemporaryUpgrade.AmplifyDamage), Hero.stats.GetUnCappedStat(Stat.AllDamage));
    }

    [Fact]
    public void Who_gives_up_after_his_death_wakes_at_the_door()
    {
        GoInside();
        Hero.InstantDeath();
        Until(() => Scene.FindFirst<GenericPopUp>() is not null, isHealed: false);
        Assert.Null(Record.lastSavedSession);
        Wait(1, false);
        Answer(0);
        ComeHome();
        Assert.False(Hero.IsDead);
    }

    [Fact]
    public void Time_can_be_bought_once()
    {
        GoInside(heroic: true);
        Until(() => Rift.timeLeftSeconds is > 0 and < 239);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 1500, false);
        Rift.timeLeftSeconds = 1;
        Until(() => Scene.FindFirst<GenericPopUp>() is not null);
        Assert.Equal(0, Time.Scale);
        Wait(1);
        Answer(1);
        Until(() => Time.Scale == 1 && Scene.FindFirst<GenericPopUp>() is null);
        Assert.Equal((60, 500), (Rift.timeLeftSeconds, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        Rift.timeLeftSeconds = 1;
        Until(() => Scene.FindFirst<GenericPopUp>() is not null);
        Wait(1);
        Assert.Single(Scene.FindFirst<GenericPopUp>()!.buttons);
        Answer(0);
        ComeHome();
    }

    [Fact]
    public void A_vault_between_two_floors_stops_the_clock_and_takes_no_floor()
    {
        GoInside(heroic: true);
        Until(() => Rift.activeFloorEnded, Fight);
        var run = Rift.activeRiftData!;
        // As on the stairs, when luck wills it.
        Rift.levelLayout.floors.RemoveAt(0);
        Rift.BringVaultFloor(EternalRiftLevelEnvironment.Gold);
        Until(() => Rift.activeCrates.Count == 20);
        int left = run.timeLeftSeconds;
        Until(() => Rift.activeFloorEnded, Fight);
        Assert.Equal((left, 1), (run.timeLeftSeconds, run.floorCount));
        Assert.Empty(Rift.activeCrates);
        Until(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
        Until(() => !Rift.floorTransitioning);
        Assert.Equal((2, 2, false), (run.floorCount, Rift.levelLayout.floors.Count, Rift.inVaultFloor));
        Check.NoErrors();
    }

    /// <summary>Behind the edge of the arena nobody could be reached.</summary>
    [Fact]
    public void Whoever_cannot_come_is_put_where_he_can()
    {
        GoInside();
        Assert.All(Rift.activeWalkableNodes, static node => Assert.InRange(node.Position.Flat().Length(), 0, 20.5f));
        Until(() => Rift.waveSpawner.spawnedEnemies.Count > 0);
        var enemy = Rift.waveSpawner.spawnedEnemies[0];
        enemy.AppearAt(new(-21, 0, -21));
        Until(() => enemy.Transform.Position.Flat().Length() < 18);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void A_heroic_guardian_holds_out_only_until_it_is_beaten(int highest, bool holdsOut)
    {
        GoInside(heroic: true, highest);
        var floors = Rift.levelLayout.floors;
        floors.RemoveRange(0, floors.Count - 1);
        floors[0].waves.RemoveRange(0, floors[0].waves.Count - 1);
        EnemyBoss? guardian = null;
        Until(() => (guardian = Rift.waveSpawner.spawnedEnemies.OfType<EnemyBoss>().FirstOrDefault()) is not null, Fight);
        Assert.Equal(holdsOut, guardian!.leastSeconds > 0);
    }

    /// <summary>One that met the edge together with an enemy stuck to it, or flew away for good.</summary>
    [Theory]
    [InlineData(EternalRiftTemporaryUpgrade.Doomball)]
    [InlineData(EternalRiftTemporaryUpgrade.ChaosBalls)]
    public void Balls_bounce_about_within_the_arena(EternalRiftTemporaryUpgrade kind)
    {
        GoInside();
        var upgrades = Rift.temporaryAbilityController;
        upgrades.Transform.Position = default;
        upgrades.temporaryUpgradeLevelXp = float.MinValue;
        upgrades.temporaryUpgradeLevels[kind] = 5;
        upgrades.ApplyTemporaryUpgrades();
        var balls = Scene.FindAll<DoomballController>();
        int[] still = new int[6];
        for (int i = 0; i < 130; i++)
        {
            var before = balls.Select(static ball => ball.Transform.Position).ToArray();
            Wait(0.3);
            for (int ball = 0; ball < balls.Count; ball++)
            {
                Assert.InRange(balls[ball].Transform.Position.Flat().Length(), 0, 20);
                Assert.InRange(still[ball] = Vector3.Distance(balls[ball].Transform.Position, before[ball]) < 0.05f ? still[ball] + 1 : 0, 0, 2);
            }
        }
    }

    /// <summary>In front of the door, with the quest that leads through it.</summary>
    private static void Land()
    {
        Workbench.Open();
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(24, 0.2f, -22);
        start.Add<PathService>();
        var game = start.Add<TestGround>();
        (game.opensWorld, game.withLanding, game.weapon, game.heroLevel, game.questsDone, game.takesQuests) = ("World1", false, 8, 25, 17, true);
        start.Active = true;
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        GameLoop.Step(Frame);
        Hero.Transform.SetParent(null);
        Hero.Object.SurvivesSceneLoads = true;
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        Preferences.Delete("AutoSelectRiftUpgrades");
        Preferences.Delete("EternalRiftSpeedModeSpeed");
    }

    private static void GoInside(bool heroic = false, int highest = 0)
    {
        Land();
        (Record.highestCompletedLevel_Heroic, Record.repeatingLevel_Heroic) = (highest, 1);
        Until(() => Scene.FindFirst<BottomPopUpController>() is not null, () => WalkTo(door));
        TestInput.HoldStick(default);
        Wait(1);
        if (heroic)
            ST.UIManager.OpenEternalRiftPanel(true);
        else
            TestInput.Click("ActionButton");
        Until(() => Scene.FindFirst<EternalRiftInterfaceRework>() is not null);
        Wait(1);
        TestInput.Click("EnterButton");
        Until(() => Scene.FindFirst<EternalRiftStartingUiController>() is not null);
        Wait(1);
        TestInput.Click("ReadyButton");
        Until(() => Rift.canExit);
    }

    private static void ComeHome()
    {
        // Whoever waits for the news at the door may speak to him at once.
        Until(() => ST.GameplayManager.gameMode == GameMode.OpenWorld && (Hero.CanOperate || ST.UIManager.questUiOpen) && !Hero.isImmune);
        Assert.True(Vector3.Distance(Hero.Transform.Position, door) < 12, $"{Hero.Transform.Position}");
        Assert.Null(Rift.activeRiftData);
        Assert.Equal(1, Time.Scale);
        Check.NoErrors();
    }

    /// <summary>Strikes everybody down who has come, and takes the first upgrade of each choice.</summary>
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

    private static void WalkTo(Vector3 place)
    {
        var way = (place - Hero.Transform.Position).Flat();
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(new Vector2(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())).Unit());
    }

    private static void Answer(int button) => TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[button].button.Object);

    private static void Until(Func<bool> condition, Action? meanwhile = null, double most = 120, bool isHealed = true)
    {
        double since = Time.RealNow;
        while (!condition())
        {
            Assert.True(Time.RealNow - since < most, $"It never comes true: hero at {Hero.Transform.Position}, can operate: {Hero.CanOperate}, 18: "
                + $"{ST.QuestManager.IsQuestActive(18)}, floor {Rift.floorCount}, to kill {Rift.activeWaveExactAmountToKill}, enemies "
                + $"{ST.EnemyManager.activeEnemies.Count}. "
                + $"{string.Join("; ", Log.Entries.Where(entry => entry.Level >= LogLevel.Warning).TakeLast(6).Select(entry => entry.Text))}");
            if (isHealed && Time.Frame % 30 == 0)
                Playing.SetHealth(Hero, 1e7f);
            meanwhile?.Invoke();
            GameLoop.Step(Frame);
        }
    }

    private static void Wait(double seconds, bool isHealed = true)
    {
        double end = Time.RealNow + seconds;
        Until(() => Time.RealNow >= end, isHealed: isHealed);
    }
}
