using System.Numerics;

namespace Game.Tests;

/// <summary>Tests levers, traps, puzzles, balls and other objects that react to the hero.</summary>
public class WorldObjectTests
{
    private readonly PlayerController hero = ArmedHero.Create().SetHealth(1000);

    public WorldObjectTests()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        TestGame.AddWorld();
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
    }

    private static PlayerWorldData Saved => ST.SaveManager.playerWorldData;

    private float Health => hero.stats.GetActualStatCapped(Stat.CurrentHp);

    private static T Create<T>(string key, Vector3 position, Action<T>? prepare = null) where T : Component
    {
        // Set the fields before the component starts, as a scene does.
        var created = Templates.Get(key)!.Instantiate(position).GetInChildren<T>()!;
        prepare?.Invoke(created);
        TestInput.Wait(0.1);
        return created;
    }

    private void MoveTo(Vector3 position)
    {
        hero.Transform.Position = position;
        TestInput.Wait(0.1);
    }

    [Fact]
    public void Lever_moves_its_gate_and_its_state_is_saved()
    {
        List<string> turned = [];
        Saved.OnWorldObjectStateChange += (id, state) => turned.Add($"{id} {state}");
        var gate = SceneObject.Create("Gate");
        var wall = SceneObject.Create("Wall");
        var lever = Lever();
        MoveTo(new(20, 0, 0));
        TestInput.Wait(0.5);
        Assert.False(lever.toggleState);
        TestInput.Wait(0.7);
        Assert.True(lever.toggleState);
        lever.OnInteract(isPlayerInteract: true);
        Assert.True(lever.toggleState, "The lever shouldn't react while it is still moving.");
        TestInput.Wait(2.5);
        Assert.Equal(-4, gate.Transform.Position.Y, 2);
        Assert.False(wall.Alive());
        Assert.Equal(["w1_lever_001 1"], turned);

        // After a restart, the lever has its saved state, and no new change is reported.
        lever.Object.DestroyNow();
        (gate, wall) = (SceneObject.Create("Gate"), SceneObject.Create("Wall"));
        MoveTo(Vector3.Zero);
        lever = Lever();
        TestInput.Wait(2.5);
        Assert.True(lever.toggleState);
        Assert.Equal(-4, gate.Transform.Position.Y, 2);
        Assert.Single(turned);
        lever.OnInteract(isPlayerInteract: true);
        TestInput.Wait(2.5);
        Assert.Equal(0, gate.Transform.Position.Y, 2);
        Assert.Equal(2, turned.Count);

        WorldInteractableObjectController Lever() => Create<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), l =>
        {
            l.uniqueID = "w1_lever_001";
            l.onInteractSettings.onInteractAnimations =
            [
                new() { controlledObject = gate, animationType = WorldInteractableAnimationType.Move, endValue = new(0, -4, 0), delay = 0.5f },
                new() { controlledObject = wall, animationType = WorldInteractableAnimationType.Destroy },
            ];
        });
    }

    [Fact]
    public void Lever_is_turned_after_an_interruption_but_not_back_while_the_hero_stays()
    {
        var lever = Lever();
        MoveTo(new(20, 0, 0));
        hero.Disable(true);
        TestInput.Wait(1.5);
        Assert.False(lever.toggleState);
        hero.Disable(false);
        TestInput.Wait(1.2);
        Assert.True(lever.toggleState);
        TestInput.Wait(4);
        Assert.True(lever.toggleState);

        // The game is loaded while the hero is next to the lever that he has turned.
        lever.Object.DestroyNow();
        hero.Disable(true);
        lever = Lever();
        hero.Disable(false);
        TestInput.Wait(4);
        Assert.True(lever.toggleState);

        WorldInteractableObjectController Lever() =>
            Create<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), static l => l.uniqueID = "w1_lever_003");
    }

    [Fact]
    public void Lever_is_turned_only_once_if_the_hero_stands_at_the_edge_of_its_zone()
    {
        hero.Object.Get<CapsuleCollider>()!.Radius = 0.32f;
        var lever = Create<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), static l => l.uniqueID = "w1_lever_004");
        MoveTo(new(22.46f, 0, 0));
        TestInput.Wait(3);
        Assert.True(lever.toggleState);
        // A position just outside the zone doesn't turn the lever again.
        int turns = 0;
        Saved.OnWorldObjectStateChange += (_, _) => turns++;
        MoveTo(new(30, 0, 0));
        MoveTo(new(20, 0, 0));
        TestInput.Wait(1);
        MoveTo(new(22.5f, 0, 0));
        TestInput.Wait(4);
        Assert.Equal(1, turns);
    }

    [Theory]
    [InlineData("WorldLever", false)]
    [InlineData("WorldSwitch", true)]
    public void Hero_who_returns_turns_a_lever_back_but_not_a_switch(string key, bool staysOn)
    {
        var thing = Create<WorldInteractableObjectController>(key, new(20, 0, 0), static l => l.uniqueID = "w1_lever_005");
        MoveTo(new(20, 0, 0));
        TestInput.Wait(1.2);
        // Leaving and returning while the lever is still moving must not turn it back.
        MoveTo(new(26, 0, 0));
        MoveTo(new(20, 0, 0));
        TestInput.Wait(4);
        Assert.True(thing.toggleState);
        MoveTo(new(26, 0, 0));
        MoveTo(new(20, 0, 0));
        TestInput.Wait(1.2);
        Assert.Equal(staysOn, thing.toggleState);
    }

    [Fact]
    public void Lever_can_require_a_completed_quest()
    {
        var lever = Create<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), l =>
        {
            l.uniqueID = "w1_lever_002";
            l.onInteractSettings.availabilityType = WorldInteractableAvailabilityType.Quest;
            l.onInteractSettings.activateInteractOnQuestComplete_QuestID = 3;
        });
        Assert.False(lever.Object.Active);
        lever.OnQuestComplete(new() { id = 2 });
        Assert.False(lever.Object.Active);
        lever.OnQuestComplete(new() { id = 3 });
        Assert.True(lever.Object.Active && lever.isInteractable);
    }

    [Fact]
    public void Spikes_hit_once_per_cycle_and_stop_after_the_hero_has_left()
    {
        var group = SceneObject.Create("Traps").Add<TrapController>();
        var trap = Create<SpikeTrap>("WorldSpikeTrap", Vector3.Zero);
        group.traps.Add(new() { trap = trap, delayBeforeTrigger = 1, delayBetweenTriggers = 3 });
        TestInput.Wait(0.7);
        Assert.True(group.trapsActive);
        TestInput.Wait(1.7);
        Assert.Equal(1000, Health);
        TestInput.Wait(1);
        Assert.Equal(800, Health);
        TestInput.Wait(3);
        Assert.Equal(600, Health);
        // The hero is safe next to the plate.
        MoveTo(new(2, 0, 0));
        TestInput.Wait(3);
        Assert.Equal(600, Health);

        // The trap starts even if the hero leaves before the first hit. It stops after he has returned and left again.
        MoveTo(new(60, 0, 0));
        TestInput.Wait(1);
        Assert.False(group.trapsActive || group.traps[0].isTriggered);
        MoveTo(Vector3.Zero);
        TestInput.Wait(0.6);
        MoveTo(new(60, 0, 0));
        TestInput.Wait(3.2);
        Assert.True(group.traps[0].isTriggered);
        MoveTo(Vector3.Zero);
        TestInput.Wait(0.6);
        MoveTo(new(60, 0, 0));
        TestInput.Wait(4);
        Assert.False(group.traps[0].isTriggered);

        // StopTrap disables the traps permanently, even one that is about to start.
        MoveTo(Vector3.Zero);
        TestInput.Wait(0.6);
        group.StopTrap();
        MoveTo(Vector3.Zero);
        TestInput.Wait(4);
        Assert.Equal(600, Health);
    }

    [Fact]
    public void Fireball_trap_hits_the_hero_in_its_way()
    {
        var cannon = Create<FireballTrap>("WorldFireballTrap", new(0, 0, -8));
        hero.Transform.Position = new(0, 1.5f, 8.4f);
        cannon.Execute();
        TestInput.Wait(3);
        Assert.Equal(850, Health);
        MoveTo(new(5, 1.5f, 7));
        cannon.Execute();
        TestInput.Wait(3);
        Assert.Equal(850, Health);
    }

    [Fact]
    public void Plates_must_be_pressed_in_order_and_a_solved_puzzle_stays_solved()
    {
        var puzzle = Puzzle();
        Assert.Equal(PuzzleState.Locked, puzzle.puzzleState);
        Assert.False(puzzle.runesParent.Object.Active);
        MoveTo(new(40, 0, 0));
        TestInput.Wait(2.5);
        Assert.Equal(PuzzleState.Locked, puzzle.puzzleState);
        MoveTo(Vector3.Zero);
        Saved.collectedSecretKeys["w1_key_001"] = false;
        MoveTo(new(40, 0, 0));
        TestInput.Wait(2.5);
        Assert.Equal(PuzzleState.Unlocked, puzzle.puzzleState);

        Step(0);
        Step(2);
        Assert.Equal(250, Health);
        Assert.True(puzzle.puzzleLocked);
        TestInput.Wait(3);
        Assert.Equal(0, puzzle.currentStepIndex);
        Assert.Equal(250, Health);
        // Plates don't react while a mistake is shown. Afterward, the first plate counts even if the hero is already standing on it.
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(2);
        MoveTo(new(45, 0, 10));
        TestInput.Wait(3);
        Assert.Equal(250, Health);
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(2);
        Step(0);
        Assert.Equal(0, puzzle.currentStepIndex);
        TestInput.Wait(1.6);
        Assert.Equal(1, puzzle.currentStepIndex);
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(0);
        Step(1);
        Assert.Equal(2, puzzle.currentStepIndex);
        Step(2);
        TestInput.Wait(1.1);
        Assert.Equal(PuzzleState.Completed, puzzle.puzzleState);
        Assert.Equal(1000, Health);
        TestInput.Wait(3);
        Assert.Single(Scene.FindAll<TreasureChestGroundPickUpController>());
        puzzle.Object.DestroyNow();
        Assert.Equal(PuzzleState.Completed, Puzzle().puzzleState);
        TestInput.Wait(3);
        Assert.Single(Scene.FindAll<TreasureChestGroundPickUpController>());

        void Step(int plate)
        {
            MoveTo(new(40, 0, 30));
            MoveTo(new(40 + 5 * plate, 0, 10));
            TestInput.Wait(1.1);
        }

        RunePuzzleController Puzzle() => Create<RunePuzzleController>("RunePuzzle", new(40, 0, 0), p =>
        {
            p.puzzleId = "w1_puzzle_001";
            p.requiredKeyUniqueId = "w1_key_001";
            // The plates must be hidden from the start. Otherwise the terrain would show their shadows.
            Assert.False(p.runesParent.Object.Active);
            for (int i = 0; i < 3; i++)
            {
                var plate = Templates.Get("RuneStepPlate")!.Instantiate(p.runesParent);
                plate.Transform.LocalPosition = new(5 * i, 0, 10);
                plate.Get<RuneStep>()!.runeIndex = i;
                p.runes.Add(plate.Get<RuneStep>()!);
            }
        });
    }

    [Fact]
    public void Arrow_leads_to_the_missing_key_of_a_puzzle()
    {
        Create<WorldPickUpObjectController>("SecretKeyFind", new(80, 0, 0), static key => key.uniqueID = "w1_key_001");
        Create<RunePuzzleController>("RunePuzzle", new(40, 0, 0), static p => (p.puzzleId, p.requiredKeyUniqueId) = ("w1_puzzle_001", "w1_key_001"));
        Assert.Null(Scene.FindFirst<PointerArrowController>());
        MoveTo(new(40, 0, 0));
        Assert.NotNull(Scene.FindFirst<PointerArrowController>());
        // There is only one arrow, however often the hero comes to the puzzle.
        MoveTo(new(60, 0, 0));
        MoveTo(new(40, 0, 0));
        Assert.Single(Scene.FindAll<PointerArrowController>());
    }

    [Fact]
    public void Ball_in_its_goal_gives_its_reward_only_once()
    {
        var toy = Toy();
        Assert.True(toy.HasValidBall());
        var lost = toy.activeBall!;
        lost.Transform.Position = new(60, 0, 0);
        TestInput.Wait(0.1);
        Assert.False(lost.Alive());
        Assert.True(toy.HasValidBall());
        toy.activeBall!.Transform.Position = toy._triggerer.Transform.Position + Vector3.UnitY;
        TestInput.Wait(0.2);
        Assert.True(toy.isCompleted);
        toy.Reward();
        TestInput.Wait(1);
        Assert.Single(Scene.FindAll<ItemDropController>());
        TestInput.Wait(8);
        Assert.False(toy.Alive());
        Assert.False(Toy().Alive());

        BallSystem Toy() => Create<BallSystem>("BallToy", new(100, 0, 0), t => (t.uniqueID, t.rewards) = ("w1_toy_001", new() { [CurrencyType.Gold] = 100 }));
    }

    [Fact]
    public void Painful_ground_hits_repeatedly_and_a_platform_falls_once()
    {
        Create<EnvironmentalDamager>("PainfulGround", new(30, 0, 0));
        MoveTo(new(30, 0, 0));
        TestInput.Wait(1.8);
        Assert.Equal(600, Health, 1);
        MoveTo(Vector3.Zero);
        var platform = Create<FallingPlatform>("LooseBoards", new(50, 0, 0));
        MoveTo(new(50, 0.2f, 0));
        TestInput.Wait(0.5);
        Assert.True(platform.isFalling && platform.colliderSet.Enabled);
        platform.Fall();
        TestInput.Wait(0.7);
        Assert.False(platform.colliderSet.Enabled);
        TestInput.Wait(3);
        Assert.False(platform.Alive());
    }

    [Fact]
    public void Platform_in_a_low_area_also_falls_down()
    {
        var platform = Create<FallingPlatform>("LooseBoards", new(50, -22, 0));
        platform.Fall();
        TestInput.Wait(2.5);
        Assert.InRange(platform.animatedPart.Position.Y, -37, -23);
    }

    [Fact]
    public void Fallen_platforms_return_after_the_hero_has_left()
    {
        var row = SceneObject.Create("Row");
        Templates.Get("LooseBoards")!.Instantiate(new(80, 0, 0), parent: row.Transform);
        row.Add<RespawningPlatforms>();
        MoveTo(new(80, 0.2f, 0));
        TestInput.Wait(5);
        Assert.Empty(Scene.FindAll<FallingPlatform>());
        MoveTo(Vector3.Zero);
        Assert.Equal(new(80, 0, 0), Assert.Single(Scene.FindAll<FallingPlatform>()).Transform.Position);
    }

    [Fact]
    public void Cinematic_is_played_only_once()
    {
        List<string> played = [];
        var spot = Spot();
        // The boss who plays the cinematic doesn't exist yet.
        MoveTo(new(30, 0, 0));
        MoveTo(Vector3.Zero);
        ST.CameraManager.OnCinematicTrigger += played.Add;
        ST.GameplayManager.gameState = GameState.LevelMenu;
        MoveTo(new(30, 0, 0));
        MoveTo(Vector3.Zero);
        ST.GameplayManager.gameState = GameState.InGame;
        Assert.True(spot.Alive());
        MoveTo(new(30, 0, 0));
        Assert.False(spot.Alive());
        Assert.Equal(["Dawn"], played);
        Assert.False(Spot().Alive());

        static CinematicTriggerer Spot() => Create<CinematicTriggerer>("CinematicSpot", new(30, 0, 0), s => s.cinematicKey = "Dawn");
    }

    [Fact]
    public void Gate_opens_after_its_quest_and_its_model_sinks_into_the_ground()
    {
        const int quest = 26;
        var gate = Create<ConditionalPathBlocker>("FrozenGate", default, blocker => blocker.targetValue = quest);
        var model = gate.GetInChildren<MeshRenderer>()!;
        ST.QuestManager.SetQuestCompleted(quest);
        gate.CheckCondition();
        TestInput.Wait(1);
        Assert.False(gate.Alive());
        Assert.True(model.Transform.Position.Y is < -1 and > -5);
        TestInput.Wait(1);
        Assert.False(model.Alive());
    }

    [Fact]
    public void Objects_can_appear_or_disappear_at_a_hero_level()
    {
        var thing = SceneObject.Create("Thing");
        var enabler = SceneObject.Create("Enabler").Add<ConditionalEnabler>();
        enabler.targetObject = thing;
        enabler.targetValue = 10;
        var barrier = SceneObject.Create("Barrier");
        var remover = barrier.Add<ConditionalEnabler>();
        remover.targetValue = 10;
        remover.isDestroyOnConditionMet = true;
        TestInput.Wait(0.1);
        Assert.False(thing.Active);
        Assert.True(barrier.Alive());
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        enabler.CheckCondition();
        remover.CheckCondition();
        TestInput.Wait(0.1);
        Assert.True(thing.Active);
        Assert.False(barrier.Alive());
    }
}
