using System.Diagnostics;
using System.Numerics;

namespace Game.Tests;

/// <summary>Levels that can be walked, and whole runs: won, left, out of time.</summary>
public class LabyrinthTests
{
    private static LabyrinthController Labyrinth => ST.GameplayManager.labyrinthController;

    [Fact]
    public void Every_level_has_a_way_to_its_boss_and_to_its_chests()
    {
        for (int seed = 0; seed < 100; seed++)
        {
            Rng.Seed(seed);
            var clock = Stopwatch.StartNew();
            var level = new LabyrinthController.ActiveLabyrinth(4, 59, 59, 6, (LabyrinthEnvironment)(seed % 10), 250);
            Assert.True(clock.Elapsed.TotalSeconds < 1, $"Level {seed} took {clock.Elapsed.TotalSeconds:0.0} s.");
            Assert.True(level.maxWalkableNodes >= 6 * 250, $"Level {seed} has only {level.maxWalkableNodes} tiles.");

            // He climbs and jumps from block to block, but not across gaps.
            var reached = new HashSet<(int X, int Y)> { level.CellAt(level.playerStartPos) };
            var open = new Queue<(int X, int Y)>(reached);
            while (open.TryDequeue(out var cell))
                foreach (var direction in Enum.GetValues<LabyrinthController.Direction>())
                    if (LabyrinthController.GetNeighbor(cell, direction) is var next && IsStep(level, cell, next) && reached.Add(next))
                        open.Enqueue(next);
            foreach (var place in (Vector3[])[level.bossPosition, level.bossCheckpointPos, .. level.treasureChestPositions, .. level.rewardPositions])
                Assert.True(reached.Contains(level.CellAt(place)), $"Nobody can reach {place} in level {seed}.");
            Assert.All(level.treasureChestPositions, chest => Assert.True(Vector3.Distance(chest, level.playerStartPos) >= 12));
            Assert.Equal(20, level.bossPosition.Y);
        }
    }

    [Fact]
    public void Who_follows_the_arrow_comes_to_the_boss_with_dry_feet()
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
                Assert.True(step < 1500, $"In level {seed} he stands at {hero}.");
                var way = (level.ways.Toward(hero, boss) - hero).Unit() * 0.5f;
                // At an edge he runs along it.
                hero = new[] { hero + way, hero + way with { Z = 0 }, hero + way with { X = 0 } }
                    .FirstOrDefault(place => IsStep(level, level.CellAt(hero), level.CellAt(place)), hero);
            }
        }
    }

    [Theory]
    [InlineData(150)]
    [InlineData(592)]
    public void The_way_up_to_the_boss_does_not_stand_on_the_start(int seed)
    {
        Rng.Seed(seed);
        var level = new LabyrinthController.ActiveLabyrinth(4, 59, 59, 6, default, 250);
        Assert.Equal(level.OnTop(level.playerStartPos).Y, level.playerStartPos.Y, 0.2);
    }

    /// <summary>However high, but the wall between them begins at most one floor above the lower one.</summary>
    private static bool IsStep(LabyrinthController.ActiveLabyrinth level, (int X, int Y) from, (int X, int Y) to) =>
        level.columns.TryGetValue(to, out var next) && level.columns[from] is var here && next.Low <= here.High + 1 && here.Low <= next.High + 1;

    [Theory]
    [InlineData(0, 500)]
    [InlineData(1, 500)]
    [InlineData(2, 1000)]
    [InlineData(4, 4000)]
    [InlineData(100, long.MaxValue)]
    public void More_time_costs_more_each_time(int extensions, long price) => Assert.Equal(price, LabyrinthController.PriceOfMoreTime(extensions));

    /// <summary>The way that a player goes: the panel, the loading screen, the start screen.</summary>
    private static PlayerController Enter(bool canClimb = true, params LimitedUseageContent[] boosts)
    {
        var hero = InMode.Hero();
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
    public void Whoever_waits_for_the_new_day_on_the_page_can_go_in()
    {
        InMode.Hero();
        ST.UIManager.OpenLabyrinthPanel();
        TestInput.Wait(1.2);
        var page = Scene.FindFirst<LabyrinthInterfaceController>()!;
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.Labyrinth, 3);
        page.OnSelectedLevelChanged(0);
        Assert.False(page.enterButton.Interactable);
        // He was just about to buy another entry.
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 5000, false);
        page.OnAddMoreEntriesButtonClicked();
        TestInput.Wait(1);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.True(page.enterButton.Interactable);
        TestInput.Click(OnlineWorld.TopPopUp!.buttons[^1].Object);
        Assert.Equal(5000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void A_run_is_won_and_booked()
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

        // Whoever closes the game now wakes up in the world.
        var home = ST.SaveManager.playerWorldData.lastPosition;
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        Assert.Equal(home, ST.SaveManager.playerWorldData.lastPosition);

        // A chest, and the boss from afar.
        int chests = Labyrinth.treasuresLeft;
        Scene.FindAll<TreasureChestGroundPickUpController>()[0].PickedUp();
        Assert.Equal(chests - 1, Labyrinth.treasuresLeft);
        var boss = ST.EnemyManager.activeEnemies.OfType<EnemyBoss>().Single();
        boss.Object.Active = true;
        boss.DieInstantly();
        TestInput.WaitUntil(() => Labyrinth.bossKilled == 1);
        Assert.StartsWith(ST.Text("labyrinth_won"), Labyrinth.OfferAfterDeath(hero)!.Value.Message);

        // The way home opens behind him.
        TestInput.WaitUntil(() => Scene.FindFirst<WayHome>() is not null, 10);
        TestInput.Wait(1);
        var door = Scene.FindFirst<WayHome>()!.Transform;
        hero.Transform.Position = door.Position + door.Forward + Vector3.UnitY;
        TestInput.WaitUntil(() => TestInput.PlaceOf("ActionButton") is not null, 5);
        // Also in the last seconds.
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
        Assert.Equal(speed, hero.stats.GetActualStatCapped(Stat.MovementSpeed));
        Assert.False(Labyrinth.labyrinthActive || hero.isImmune);
    }

    /// <summary>He would come home dead, where nobody asks him any more how he goes on.</summary>
    [Fact]
    public void Who_dies_at_the_way_home_does_not_take_it()
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        ST.ContentManager.InstantiatePrefabNonAsync("LabyrinthWayHome", hero.Transform.Position);
        TestInput.WaitUntil(() => TestInput.PlaceOf("ActionButton") is not null, 5);
        hero.isDead = true;
        TestInput.Click("ActionButton");
        Assert.False(Labyrinth.activeLabyrinthEnded);
    }

    [Fact]
    public void Who_has_the_way_shown_is_led_from_the_start_of_the_last_path_on_to_the_boss()
    {
        var hero = Enter();
        Labyrinth.RevealBoss();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        var level = Labyrinth.GetActiveLabyrinth()!;
        // Another way leads to the boss, too.
        SeeBossAndFall();
        // Just before that start it does not say that the boss is near.
        hero.Transform.Position = level.bossCheckpointPos + 6 * Vector3.UnitY;
        TestInput.Wait(0.1);
        string metres = Scene.FindAll<PointerArrowController>().Single().textComp.Text.Split('\n', ' ')[1];
        Assert.True(float.Parse(metres, TextCulture.Current) > Vector3.Distance(level.bossCheckpointPos, level.bossPosition), metres);
        hero.Transform.Position = level.bossCheckpointPos;
        TestInput.Wait(0.5);
        Assert.Single(Scene.FindAll<PointerArrowController>());
        SeeBossAndFall();
        Assert.Single(Scene.FindAll<PointerArrowController>());

        // He begins anew, out of his sight.
        void SeeBossAndFall()
        {
            hero.Transform.Position = level.bossPosition + 10 * Vector3.UnitX;
            TestInput.Wait(0.5);
            Assert.Empty(Scene.FindAll<PointerArrowController>());
            hero.TakeDamage(1e12f, ignoreArmor: true);
            TestInput.Wait(0.5);
            Labyrinth.Revive(hero, isHere: true);
            TestInput.Wait(1);
            Assert.False(hero.IsDead);
        }
    }

    /// <summary>He would be healed while the hero only keeps out of his way.</summary>
    [Theory]
    [InlineData(29.5f, 9.5f, true)]
    [InlineData(32, 0, false)]
    public void The_boss_gives_up_on_whoever_leaves_his_platform_alone(float x, float z, bool fightsOn)
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        hero.immunity.Set(this, true);
        var middle = Labyrinth.GetActiveLabyrinth()!.bossPosition;
        hero.Transform.Position = middle + 10 * Vector3.UnitX;
        TestInput.Wait(0.5);
        var boss = ST.EnemyManager.activeEnemies.OfType<EnemyBoss>().Single();
        boss.InCombat(hero, false);
        Assert.True(boss.engaged);
        hero.Transform.Position = middle + new Vector3(x, 0.1f, z);
        TestInput.Wait(0.1);
        Assert.Equal(fightsOn, boss.engaged);
    }

    [Fact]
    public void Boosts_of_a_run_that_was_cut_short_serve_the_next_one_until_it_comes_to_its_boss()
    {
        const LimitedUseageContent way = LimitedUseageContent.LabyrinthDailyRevealBossPosition;
        var hero = Enter(boosts: way);
        var progress = ST.SaveManager.playerProgressData;
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        Assert.Single(Scene.FindAll<PointerArrowController>());
        Assert.Equal(0, progress.GetUsedLimit(way));
        // If the game ends again, they wait again.
        Assert.Equal([way], progress.labyrinthData.boosts);
        hero.Transform.Position = Labyrinth.GetActiveLabyrinth()!.bossCheckpointPos;
        TestInput.Wait(0.5);
        Assert.Empty(progress.labyrinthData.boosts);
    }

    [Fact]
    public void Who_cannot_climb_yet_finds_his_gear_at_the_start()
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
    public void Walls_make_room_for_him_who_stands_low_and_rise_again()
    {
        var hero = Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        var level = Labyrinth.GetActiveLabyrinth()!;
        // Two floors or more stand between him and the camera, which looks north-west.
        var (pit, wall) = level.columns.Keys.Select(cell => (Pit: cell, Wall: (cell.X + 1, cell.Y - 1)))
            .First(pair => level.columns.TryGetValue(pair.Wall, out var high) && high.High >= level.columns[pair.Pit].High + 2);
        var top = level.OnTop(level.PointOf(wall, 0));

        GoTo(level.PointOf(pit, 0));
        Assert.True(Terrain.Hides(top));
        Assert.True(TileOn(top).blockPart.Transform.LocalScale.Y < 1);
        Assert.True(Physics.RayCast(top + Vector3.UnitY, -Vector3.UnitY, out var hit, 5, LayerMask.Of(Layer.Climbable))
            && MathF.Abs(hit.Point.Y - top.Y) < 0.01f);

        GoTo(level.bossPosition + new Vector3(0, 0, -14));
        Assert.False(Terrain.Hides(top));
        Assert.All(Scene.FindAll<LabyrinthTile>(), static tile => Assert.True(tile.blockPart.Object.Active && tile.blockPart.Transform.LocalScale.Y == 1));

        void GoTo(Vector3 place)
        {
            hero.Teleport(level.OnTop(place) + new Vector3(0, 0.5f, 0), isWithLoading: false, teleportOnCooldownDuration: 0.1f);
            TestInput.Wait(2);
        }

        static LabyrinthTile TileOn(Vector3 top) => Scene.FindAll<LabyrinthTile>().Find(tile => Vector3.Distance(tile.Transform.Position, top) < 0.01f)!;
    }

    [Theory]
    [InlineData(false, 60, 60)]
    [InlineData(false, 15, 60)]
    [InlineData(true, 60, 30)]
    [InlineData(true, 15, 60)]
    public void Hardly_anybody_falls_into_the_deep_by_running_about(bool fights, int frames, int runs)
    {
        var hero = Enter();
        Labyrinth.EnableSpeedBoost();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        ST.EnemyManager.Clear();
        ST.SaveManager.playerWorldData.climbUnlocked = true;
        // As the hero of the world is built.
        var body = hero.Object.Get<CapsuleCollider>()!;
        (body.Center, body.Radius, hero.rb.Frozen, hero.Transform.Rotation) = (Vector3.UnitY, 0.3f, Freeze.Turn, Quaternion.Identity);

        var level = Labyrinth.GetActiveLabyrinth()!;
        var chance = new Random(1);
        var cells = level.columns.Keys.ToArray();
        hero.immunity.Set(this, fights);
        int falls = 0;
        TestInput.FrameLength = 1.0 / frames;
        for (int run = 0; run < runs; run++)
        {
            hero.rb.Position = level.OnTop(level.PointOf(cells[chance.Next(cells.Length)], 0)) + Vector3.UnitY * 0.1f;
            if (fights)
            {
                TestInput.HoldStick(default);
                ST.EnemyManager.Clear();
                Labyrinth.SpawnEnemyWave(true, true, 6, 12, 4, 0, false);
                TestInput.Wait(1.2);
            }
            for (int turn = 0; turn < (fights ? 8 : 4); turn++)
            {
                if (ST.EnemyManager.activeEnemies.MinBy(enemy => Vector3.Distance(enemy.Transform.Position, hero.Transform.Position)) is { } foe)
                    hero.KnockBack(foe.Transform, 12, overrideKnock: true);
                // Now and then he lets go, be it in the middle of a leap.
                float heading = chance.NextSingle() * MathF.Tau;
                TestInput.HoldStick(turn == 2 ? default : new(MathF.Sin(heading), MathF.Cos(heading)));
                for (int i = chance.Next(4, 16); i > 0 && hero.Transform.Position.Y > -3; i--)
                    TestInput.Wait(0.1);
            }
            falls += hero.Transform.Position.Y > -3 ? 0 : 1;
        }
        TestInput.FrameLength = 1.0 / 60;
        Assert.True(falls <= runs / 25, $"{falls} of {runs} fell.");
    }

    [Fact]
    public void Nobody_who_comes_out_of_the_walls_stands_on_another()
    {
        const float near = 0.5f;
        var hero = Enter();
        Labyrinth.labyrinthActive = true;
        Labyrinth.SpawnEnemyWave(true, true, 30, 3, 5, 0, false);
        hero.isImmune = true;
        TestInput.Wait(4);
        var foes = ST.EnemyManager.activeEnemies.ConvertAll(enemy => enemy.Transform.Position);
        int piled = foes.Count(one => foes.Exists(other => one.Y - other.Y is > near and < 3 && Vector3.Distance(one.Flat(), other.Flat()) < near));
        Assert.Equal((true, 0), (foes.Count > 35, piled));
    }

    [Fact]
    public void A_pet_that_walks_keeps_its_feet_on_the_floor_beside_ledges()
    {
        const float knee = 0.5f, sole = 0.8f;
        var hero = Enter();
        hero.Object.Layer = Layer.Player;
        (hero.Object.Get<CapsuleCollider>()!.Center, hero.rb.Frozen) = (Vector3.UnitY, Freeze.Turn);
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        hero.Object.GetOrAdd<QVFollowerController>();
        hero.immunity.Set(this, true);
        hero.Give("Pingu");
        TestInput.Wait(1);
        var pet = Scene.FindAll<QVFollower>().Single(static follower => follower.pathfinder is not null).Transform;
        var level = Labyrinth.GetActiveLabyrinth()!;
        var cells = level.columns.Keys.ToArray();
        var chance = new Random(1);
        for (int run = 0; run < 15; run++)
        {
            var place = level.OnTop(level.PointOf(cells[chance.Next(cells.Length)], 0)) + new Vector3(0, 0.1f, 0);
            hero.Teleport(place, isWithLoading: false, teleportOnCooldownDuration: 0.1f);
            for (int look = 0; look < 3; look++)
            {
                TestInput.Wait(0.5);
                Assert.True(
                    Physics.RayCast(pet.Position + new Vector3(0, knee, 0), -Vector3.UnitY, out _, sole, LayerMask.Of(Layer.Climbable)),
                    $"It stands on air at {pet.Position}, beside the hero at {hero.Transform.Position}.");
            }
        }
    }

    [Fact]
    public void When_time_is_up_more_can_be_bought_and_then_the_run_is_lost()
    {
        Enter();
        TestInput.Click("ReadyButton");
        TestInput.Wait(1);
        Labyrinth.timeLeft = 9;
        TestInput.Wait(0.1);
        Assert.False(Labyrinth.MayLeave);
        // A crate brings time.
        Labyrinth.GainTime();
        TestInput.Wait(0.1);
        Assert.True(Labyrinth.MayLeave);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 700, true);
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
