using System.Diagnostics;
using System.Numerics;

namespace Game.Tests;

/// <summary>Tests that the hero can walk through generated levels, and plays whole runs.</summary>
public class LabyrinthTests
{
    private static LabyrinthController Labyrinth => ST.GameplayManager.labyrinthController;

    [Fact]
    public void Boss_and_chests_can_be_reached_in_every_level()
    {
        for (int seed = 0; seed < 100; seed++)
        {
            Rng.Seed(seed);
            var clock = Stopwatch.StartNew();
            var level = new LabyrinthController.ActiveLabyrinth(4, 59, 59, 6, (LabyrinthEnvironment)(seed % 10), 250);
            Assert.True(clock.Elapsed.TotalSeconds < 1, $"Level {seed} took {clock.Elapsed.TotalSeconds:0.0} s.");
            Assert.True(level.maxWalkableNodes >= 6 * 250, $"Level {seed} has only {level.maxWalkableNodes} tiles.");

            // The hero can climb and jump between neighboring blocks, but can't cross gaps.
            var reached = new HashSet<(int X, int Y)> { level.CellAt(level.playerStartPos) };
            var open = new Queue<(int X, int Y)>(reached);
            while (open.TryDequeue(out var cell))
                foreach (var direction in Enum.GetValues<LabyrinthController.Direction>())
                    if (LabyrinthController.GetNeighbor(cell, direction) is var next && IsStep(level, cell, next) && reached.Add(next))
                        open.Enqueue(next);
            foreach (var position in (Vector3[])[level.bossPosition, level.bossCheckpointPos, .. level.treasureChestPositions, .. level.rewardPositions])
                Assert.True(reached.Contains(level.CellAt(position)), $"The hero can't reach {position} in level {seed}.");
            Assert.All(level.treasureChestPositions, chest => Assert.True(Vector3.Distance(chest, level.playerStartPos) >= 12));
            Assert.Equal(20, level.bossPosition.Y);
        }
    }

    [Fact]
    public void Following_the_arrow_leads_over_solid_ground_to_the_boss()
    {
        for (int seed = 0; seed < 20; seed++)
        {
            Rng.Seed(seed);
            var level = new LabyrinthController.ActiveLabyrinth(4, 59, 59, 6, (LabyrinthEnvironment)(seed % 10), 250);
            var (hero, boss) = (level.playerStartPos.Flat(), level.bossPosition.Flat());
            level.ways.Toward(hero, boss);
            SpinWait.SpinUntil(() => level.ways.Knows(boss), 10_000);
            for (int step = 0; Vector3.Distance(hero, boss) > PointerController.ReachedAt; step++)
            {
                Assert.True(step < 1500, $"In level {seed}, the hero is stuck at {hero}.");
                var move = (level.ways.Toward(hero, boss) - hero).Unit() * 0.5f;
                // At an edge, the hero slides along it.
                hero = new[] { hero + move, hero + move with { Z = 0 }, hero + move with { X = 0 } }
                    .FirstOrDefault(position => IsStep(level, level.CellAt(hero), level.CellAt(position)), hero);
            }
        }
    }

    [Theory]
    [InlineData(150)]
    [InlineData(592)]
    public void Path_to_the_boss_does_not_cover_the_start_position(int seed)
    {
        Rng.Seed(seed);
        var level = new LabyrinthController.ActiveLabyrinth(4, 59, 59, 6, default, 250);
        Assert.Equal(level.OnTop(level.playerStartPos).Y, level.playerStartPos.Y, 0.2);
    }

    /// <summary>Returns whether the hero can get to the next cell. Neither block may begin more than one floor above the top of the other.</summary>
    private static bool IsStep(LabyrinthController.ActiveLabyrinth level, (int X, int Y) from, (int X, int Y) to) =>
        level.columns.TryGetValue(to, out var next) && level.columns[from] is var here && next.Low <= here.High + 1 && here.Low <= next.High + 1;

    [Theory]
    [InlineData(0, 500)]
    [InlineData(1, 500)]
    [InlineData(2, 1000)]
    [InlineData(4, 4000)]
    [InlineData(100, long.MaxValue)]
    public void Price_of_extra_time_rises(int extensions, long price) => Assert.Equal(price, LabyrinthController.PriceOfMoreTime(extensions));

    /// <summary>Enters the labyrinth like a player: through the window, the loading screen and the start window.</summary>
    private static PlayerController Enter(bool canClimb = true, params LimitedUseageContent[] boosts)
    {
        var hero = GameModes.CreateHero(level: 60);
        ST.SaveManager.playerWorldData.climbUnlocked = canClimb;
        ST.SaveManager.playerProgressData.labyrinthData.boosts.AddRange(boosts);
        ST.UIManager.OpenLabyrinthPanel();
        TestInput.Wait(1.2);
        TestInput.Click("LabyrinthUi/Card/EnterButton");
        TestInput.WaitUntil(() => Scene.FindFirst<LabyrinthStartingUiController>() is not null, 60);
        TestInput.Wait(1);
        return hero;
    }

    [Fact]
    public void Entries_are_renewed_at_midnight_while_the_window_is_open()
    {
        GameModes.CreateHero(level: 60);
        ST.UIManager.OpenLabyrinthPanel();
        TestInput.Wait(1.2);
        var page = Scene.FindFirst<LabyrinthInterfaceController>()!;
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.Labyrinth, 3);
        page.OnSelectedLevelChanged(0);
        Assert.False(page.enterButton.Interactable);
        // A purchase that is confirmed after midnight costs nothing, because the player no longer needs it.
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, triggerEvent: false);
        page.OnAddMoreEntriesButtonClicked();
        TestInput.Wait(1);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.True(page.enterButton.Interactable);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[^1].Object);
        Assert.Equal(5000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Won_run_is_recorded()
    {
        var hero = Enter();
        var progress = ST.SaveManager.playerProgressData;
        Assert.Equal(GameMode.Labyrinth, ST.GameplayManager.gameMode);
        int completions = 0;
        Labyrinth.OnLabyrinthCompleted += () => completions++;
        float speed = hero.stats.GetActualStatCapped(Stat.MovementSpeed);
        Labyrinth.EnableSpeedBoost();
        TestInput.Click("ReadyButton");
        Assert.Equal(1, progress.GetUsedLimit(LimitedUseageContent.Labyrinth));
        TestInput.Wait(2);
        Assert.True(Labyrinth.canExit);
        Assert.InRange(Labyrinth.timeLeft, 590, 600);
        Assert.True(Labyrinth.walkedNodes > 0);
        Assert.True(Labyrinth.treasuresLeft > 5);

        // If the game is closed now, the hero starts in the open world next time.
        var home = ST.SaveManager.playerWorldData.lastPosition;
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        Assert.Equal(home, ST.SaveManager.playerWorldData.lastPosition);

        // Open a chest and kill the boss.
        int chests = Labyrinth.treasuresLeft;
        Scene.FindAll<TreasureChestGroundPickUpController>()[0].PickedUp();
        Assert.Equal(chests - 1, Labyrinth.treasuresLeft);
        var boss = ST.EnemyManager.activeEnemies.OfType<EnemyBoss>().Single();
        boss.Object.Active = true;
        boss.DieInstantly();
        TestInput.WaitUntil(() => Labyrinth.bossKilled == 1);
        Assert.StartsWith(ST.Text("labyrinth_won"), Labyrinth.OfferAfterDeath(hero)!.Value.Message);

        // The exit appears behind the boss.
        TestInput.WaitUntil(() => Scene.FindFirst<WayHome>() is not null, 10);
        TestInput.Wait(1);
        var exit = Scene.FindFirst<WayHome>()!.Transform;
        hero.Transform.Position = exit.Position + exit.Forward + Vector3.UnitY;
        TestInput.WaitUntil(() => TestInput.PositionOf("ActionButton") is not null, 5);
        // The exit also works in the last seconds.
        Labyrinth.timeLeft = 9;
        TestInput.Wait(0.1);
        TestInput.Click("ActionButton");
        TestInput.WaitUntil(() => Scene.FindFirst<LabyrinthEndUiController>() is not null);
        Assert.Empty(ST.EnemyManager.activeEnemies);
        TestInput.Wait(1);
        TestInput.Click("LabyrinthEndUi/LeaveButton");
        TestInput.WaitUntil(() => ST.GameplayManager.gameMode == GameMode.OpenWorld, 60);
        TestInput.Wait(0.5);
        Assert.Equal((1, 1), (completions, progress.labyrinthData.completedLevels[1]));
        Assert.Equal(1, progress.GetStatistics(Statistics.LabyrinthCompleted));
        Assert.Equal(25, (int)ST.SaveManager.playerAccountData.shopData.heroPass.passXp);
        Assert.Equal(speed, hero.stats.GetActualStatCapped(Stat.MovementSpeed));
        Assert.False(Labyrinth.labyrinthActive || hero.isImmune);
    }

    /// <summary>In the open world, a dead hero wouldn't be offered a revival.</summary>
    [Fact]
    public void Dead_hero_cannot_use_the_exit()
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        ST.ContentManager.InstantiatePrefabNonAsync("LabyrinthWayHome", hero.Transform.Position);
        TestInput.WaitUntil(() => TestInput.PositionOf("ActionButton") is not null, 5);
        hero.isDead = true;
        TestInput.Click("ActionButton");
        Assert.False(Labyrinth.activeLabyrinthEnded);
    }

    [Fact]
    public void Arrow_leads_to_the_boss_again_after_the_hero_has_died()
    {
        var hero = Enter();
        Labyrinth.RevealBoss();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        var level = Labyrinth.GetActiveLabyrinth()!;
        // The hero can also reach the boss without using the path that was built to the boss's platform.
        SeeBossAndDie();
        // At the start of that path, the arrow must show the length of the path instead of the direct distance to the boss.
        hero.Transform.Position = level.bossCheckpointPos + 6 * Vector3.UnitY;
        TestInput.Wait(0.1);
        string distance = Scene.FindAll<PointerArrowController>().Single().textComp.Text.Split('\n', ' ')[1];
        Assert.True(float.Parse(distance, TextCulture.Current) > Vector3.Distance(level.bossCheckpointPos, level.bossPosition), distance);
        hero.Transform.Position = level.bossCheckpointPos;
        TestInput.Wait(0.5);
        Assert.Single(Scene.FindAll<PointerArrowController>());
        SeeBossAndDie();
        Assert.Single(Scene.FindAll<PointerArrowController>());

        // The hero sees the boss, dies, and revives out of the boss's sight.
        void SeeBossAndDie()
        {
            hero.Transform.Position = level.bossPosition + 10 * Vector3.UnitX;
            TestInput.Wait(0.5);
            Assert.Empty(Scene.FindAll<PointerArrowController>());
            hero.TakeDamage(1e12f, ignoreArmor: true);
            TestInput.Wait(0.5);
            Labyrinth.Revive(hero, continuesRun: true);
            TestInput.Wait(1);
            Assert.False(hero.IsDead);
        }
    }

    /// <summary>If the boss stopped earlier, he would heal while the hero only dodges his attacks.</summary>
    [Theory]
    [InlineData(29.5f, 9.5f, true)]
    [InlineData(32, 0, false)]
    public void Boss_stops_fighting_only_if_the_hero_leaves_his_platform(float x, float z, bool fightsOn)
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        hero.immunity.Set(this, true);
        var middle = Labyrinth.GetActiveLabyrinth()!.bossPosition;
        hero.Transform.Position = middle + 10 * Vector3.UnitX;
        TestInput.Wait(0.5);
        var boss = ST.EnemyManager.activeEnemies.OfType<EnemyBoss>().Single();
        boss.InCombat(hero, alsopullCloseEnemies: false);
        Assert.True(boss.engaged);
        hero.Transform.Position = middle + new Vector3(x, 0.1f, z);
        TestInput.Wait(0.1);
        Assert.Equal(fightsOn, boss.engaged);
    }

    [Fact]
    public void Boosts_of_an_interrupted_run_last_until_a_run_reaches_its_boss()
    {
        const LimitedUseageContent boost = LimitedUseageContent.LabyrinthDailyRevealBossPosition;
        var hero = Enter(boosts: boost);
        var progress = ST.SaveManager.playerProgressData;
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        Assert.Single(Scene.FindAll<PointerArrowController>());
        Assert.Equal(0, progress.GetUsedLimit(boost));
        // The boost is kept in case this run is interrupted, too.
        Assert.Equal([boost], progress.labyrinthData.boosts);
        hero.Transform.Position = Labyrinth.GetActiveLabyrinth()!.bossCheckpointPos;
        TestInput.Wait(0.5);
        Assert.Empty(progress.labyrinthData.boosts);
    }

    [Fact]
    public void Hero_who_cannot_climb_finds_climbing_gear_at_the_start()
    {
        var hero = Enter(canClimb: false);
        hero.Object.Layer = Layer.Player;
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        Assert.False(PlayerController.canClimb);
        hero.Teleport(Scene.FindFirst<WorldPickUpObjectController>()!.Transform.Position, isWithLoading: false, teleportOnCooldownDuration: 0.1f);
        TestInput.Wait(1);
        Assert.True(PlayerController.canClimb);
        Assert.Single(
            Scene.FindAll<NotificationFeedMessageController>(),
            static line => line.tmp.Text.Contains(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_climbing_1")));
    }

    [Fact]
    public void Walls_that_hide_the_hero_are_lowered_and_rise_again()
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        var level = Labyrinth.GetActiveLabyrinth()!;
        // Find a wall that is at least two floors higher than the cell behind it, as seen by the camera, which looks northwest.
        var (pit, wall) = level.columns.Keys.Select(cell => (Pit: cell, Wall: (cell.X + 1, cell.Y - 1)))
            .First(pair => level.columns.TryGetValue(pair.Wall, out var high) && high.High >= level.columns[pair.Pit].High + 2);
        var top = level.OnTop(level.PointOf(wall, 0));

        GoTo(level.PointOf(pit, 0));
        Assert.True(Terrain.Hides(top));
        Assert.True(TileOn(top).blockPart.Transform.LocalScale.Y < 1);
        Assert.True(Physics.RayCast(top + Vector3.UnitY, -Vector3.UnitY, out var hit, 5, LayerMask.Of(Layer.Climbable))
            && MathF.Abs(hit.Point.Y - top.Y) < 0.01f);
        // Nothing may remain in the air where a wall without a foot has disappeared.
        Assert.All(Scene.FindAll<LabyrinthTile>(), static tile => Assert.True(tile.blockPart.Object.Active || tile.Object.Find("LabyrinthLid") is not { Active: true }));

        GoTo(level.bossPosition + new Vector3(0, 0, -14));
        Assert.False(Terrain.Hides(top));
        Assert.All(Scene.FindAll<LabyrinthTile>(), static tile => Assert.True(tile.blockPart.Object.Active && tile.blockPart.Transform.LocalScale.Y == 1));

        void GoTo(Vector3 position)
        {
            hero.Teleport(level.OnTop(position) + new Vector3(0, 0.5f, 0), isWithLoading: false, teleportOnCooldownDuration: 0.1f);
            TestInput.Wait(2);
        }

        static LabyrinthTile TileOn(Vector3 top) => Scene.FindAll<LabyrinthTile>().Find(tile => Vector3.Distance(tile.Transform.Position, top) < 0.01f)!;
    }

    [Fact]
    public void Hero_does_not_seem_to_hang_in_the_air_while_he_climbs_a_lowered_wall()
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        ST.SaveManager.playerWorldData.climbUnlocked = true;
        var level = Labyrinth.GetActiveLabyrinth()!;
        // The wall is south of the hero, where it would hide him from the camera.
        var (pit, wall) = level.columns.Keys.Select(cell => (Pit: cell, Wall: (cell.X, cell.Y - 1)))
            .First(pair => level.columns.TryGetValue(pair.Wall, out var high) && high.High >= level.columns[pair.Pit].High + 2);
        hero.Teleport(level.OnTop(level.PointOf(pit, 0)) + new Vector3(0, 0.5f, 0), isWithLoading: false, teleportOnCooldownDuration: 0.1f);
        TestInput.Wait(1);
        TestInput.HoldStick(new(-0.7f, -0.7f));
        TestInput.WaitUntil(() => hero.currentState == hero.Climbing, 3);
        TestInput.Wait(0.5);
        var edge = Scene.FindAll<LabyrinthTile>().Where(tile => level.CellAt(tile.Transform.Position) == wall)
            .Select(static tile => tile.Object.Find("LabyrinthLid")).First(static lid => lid is { Active: true })!;
        Assert.InRange(edge.Transform.Position.Y - hero.Transform.Position.Y, 0.7f, 1.4f);
    }

    [Theory]
    [InlineData(false, 60, 60)]
    [InlineData(false, 15, 60)]
    [InlineData(true, 60, 30)]
    [InlineData(true, 15, 60)]
    public void Hero_rarely_falls_off_while_running_around(bool fights, int frames, int runs)
    {
        var hero = Enter();
        Labyrinth.EnableSpeedBoost();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        ST.EnemyManager.Clear();
        ST.SaveManager.playerWorldData.climbUnlocked = true;
        // Give the hero nearly the same collider as in the open world, and keep him upright.
        var body = hero.Object.Get<CapsuleCollider>()!;
        body.Center = Vector3.UnitY;
        body.Radius = 0.3f;
        hero.rb.Frozen = Freeze.Turn;
        hero.Transform.Rotation = Quaternion.Identity;

        var level = Labyrinth.GetActiveLabyrinth()!;
        var random = new Random(1);
        var cells = level.columns.Keys.ToArray();
        hero.immunity.Set(this, fights);
        int falls = 0;
        TestInput.FrameLength = 1.0 / frames;
        for (int run = 0; run < runs; run++)
        {
            hero.rb.Position = level.OnTop(level.PointOf(cells[random.Next(cells.Length)], 0)) + Vector3.UnitY * 0.1f;
            if (fights)
            {
                TestInput.HoldStick(default);
                ST.EnemyManager.Clear();
                Labyrinth.SpawnEnemyWave(
                    isAnimated: true, isAroundPlayer: true, rangedEnemyCount: 6, meleeEnemyCount: 12, toughEnemyCount: 4, eliteEnemyCount: 0,
                    avoidPlayerStartPos: false);
                TestInput.Wait(1.2);
            }
            for (int turn = 0; turn < (fights ? 8 : 4); turn++)
            {
                // Enemies that he has left behind can't hit him.
                if (ST.EnemyManager.activeEnemies.Find(enemy => Vector3.Distance(enemy.Transform.Position, hero.Transform.Position) < 12) is { } attacker)
                    hero.KnockBack(attacker.Transform, 12, overrideKnock: true);
                // Sometimes release the joystick, even during a jump.
                float heading = random.NextSingle() * MathF.Tau;
                TestInput.HoldStick(turn == 2 ? default : new(MathF.Sin(heading), MathF.Cos(heading)));
                for (int i = random.Next(4, 16); i > 0 && hero.Transform.Position.Y > -3; i--)
                    TestInput.Wait(0.1);
            }
            falls += hero.Transform.Position.Y > -3 ? 0 : 1;
        }
        TestInput.FrameLength = 1.0 / 60;
        Assert.True(falls <= runs / 25, $"{falls} of {runs} fell.");
    }

    [Fact]
    public void Enemies_from_the_walls_do_not_stand_on_each_other()
    {
        const float limit = 0.5f;
        var hero = Enter();
        Labyrinth.labyrinthActive = true;
        Labyrinth.SpawnEnemyWave(
            isAnimated: true, isAroundPlayer: true, rangedEnemyCount: 30, meleeEnemyCount: 3, toughEnemyCount: 5, eliteEnemyCount: 0,
            avoidPlayerStartPos: false);
        hero.immunity.Set(this, true);
        TestInput.Wait(4);
        var positions = ST.EnemyManager.activeEnemies.ConvertAll(enemy => enemy.Transform.Position);
        int stacked = positions.Count(one =>
            positions.Exists(other => one.Y - other.Y is > limit and < 3 && Vector3.Distance(one.Flat(), other.Flat()) < limit));
        Assert.Equal((true, 0), (positions.Count > 35, stacked));
    }

    [Fact]
    public void Walking_pet_stays_on_the_ground_next_to_ledges()
    {
        const float rayHeight = 0.5f, rayLength = 0.8f;
        var hero = Enter();
        hero.Object.Layer = Layer.Player;
        hero.Object.Get<CapsuleCollider>()!.Center = Vector3.UnitY;
        hero.rb.Frozen = Freeze.Turn;
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        hero.Object.GetOrAdd<QVFollowerController>();
        hero.immunity.Set(this, true);
        hero.Give("Pingu");
        TestInput.Wait(1);
        var pet = Scene.FindAll<QVFollower>().Single(static follower => follower.pathfinder is not null).Transform;
        var level = Labyrinth.GetActiveLabyrinth()!;
        var cells = level.columns.Keys.ToArray();
        var random = new Random(1);
        for (int run = 0; run < 15; run++)
        {
            var position = level.OnTop(level.PointOf(cells[random.Next(cells.Length)], 0)) + new Vector3(0, 0.1f, 0);
            hero.Teleport(position, isWithLoading: false, teleportOnCooldownDuration: 0.1f);
            for (int look = 0; look < 3; look++)
            {
                TestInput.Wait(0.5);
                Assert.True(
                    Physics.RayCast(pet.Position + new Vector3(0, rayHeight, 0), -Vector3.UnitY, out _, rayLength, LayerMask.Of(Layer.Climbable)),
                    $"The pet stands in the air at {pet.Position}, next to the hero at {hero.Transform.Position}.");
            }
        }
    }

    [Fact]
    public void Extra_time_can_be_bought_before_the_run_is_lost()
    {
        Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        Labyrinth.timeLeft = 9;
        TestInput.Wait(0.1);
        Assert.False(Labyrinth.MayLeave);
        // Crates can add time.
        Labyrinth.GainTime();
        TestInput.Wait(0.1);
        Assert.True(Labyrinth.MayLeave);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 700, triggerEvent: true);
        Labyrinth.extensionCount = 1;
        Labyrinth.timeLeft = 2;
        TestInput.WaitUntil(() => Labyrinth.pauseTime);
        Assert.False(Labyrinth.canExit);
        PressPopUp(1);
        Assert.InRange(Labyrinth.timeLeft, 55, 60);
        Assert.Equal(200, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        Assert.True(Labyrinth.canExit && Time.Scale == 1);

        Labyrinth.timeLeft = 1;
        TestInput.WaitUntil(() => Labyrinth.pauseTime);
        PressPopUp(0);
        TestInput.WaitUntil(() => Scene.FindFirst<LabyrinthEndUiController>() is not null);
        TestInput.Wait(1);
        // The hero has collected nothing.
        Assert.False(Scene.FindFirst<LabyrinthEndUiController>()!.rewards.Object.Active);
        TestInput.Click("LabyrinthEndUi/LeaveButton");
        TestInput.WaitUntil(() => ST.GameplayManager.gameMode == GameMode.OpenWorld, 60);
        TestInput.Wait(0.5);
        Assert.Empty(ST.SaveManager.playerProgressData.labyrinthData.completedLevels);

        static void PressPopUp(int button)
        {
            TestInput.Wait(1.5);
            TestInput.Click(Scene.FindFirst<GenericPopUp>()!.Object.GetAllInChildren<GenericButton>()[button].Object);
            TestInput.Wait(1.5);
        }
    }
}
