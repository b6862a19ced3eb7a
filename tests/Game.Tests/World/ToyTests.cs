using System.Numerics;

namespace Game.Tests;

/// <summary>Levers, traps, puzzles, balls: what answers the hero's touch.</summary>
public class ToyTests
{
    private readonly PlayerController hero = Armed.Hero();

    public ToyTests()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
    }

    private static PlayerWorldData Saved => ST.SaveManager.playerWorldData;

    private float Health => hero.stats.GetActualStatCapped(Stat.CurrentHp);

    private static T Place<T>(string key, Vector3 position, Action<T>? prepare = null) where T : Component
    {
        // Found in its scene as authored: prepared before it wakes.
        var made = Templates.Get(key)!.Instantiate(position).GetInChildren<T>()!;
        prepare?.Invoke(made);
        Playing.Run(0.1);
        return made;
    }

    private void Go(Vector3 place)
    {
        hero.Transform.Position = place;
        Playing.Run(0.1);
    }

    [Fact]
    public void A_lever_moves_its_gate_and_the_world_remembers_it()
    {
        List<string> turned = [];
        Saved.OnWorldObjectStateChange += (id, state) => turned.Add($"{id} {state}");
        var gate = SceneObject.Create("Gate");
        var wall = SceneObject.Create("Wall");
        var lever = Lever();
        Go(new(20, 0, 0));
        Playing.Run(0.5);
        Assert.False(lever.toggleState);
        Playing.Run(0.7);
        Assert.True(lever.toggleState);
        lever.OnInteract(true);
        Assert.True(lever.toggleState, "It is still moving.");
        Playing.Run(2.5);
        Assert.Equal(-4, gate.Transform.Position.Y, 2);
        Assert.False(wall.Alive());
        Assert.Equal(["w1_lever_001 1"], turned);

        // After a restart it stands as he left it, without counting again.
        lever.Object.DestroyNow();
        (gate, wall) = (SceneObject.Create("Gate"), SceneObject.Create("Wall"));
        Go(Vector3.Zero);
        lever = Lever();
        Playing.Run(2.5);
        Assert.True(lever.toggleState);
        Assert.Equal(-4, gate.Transform.Position.Y, 2);
        Assert.Single(turned);
        lever.OnInteract(true);
        Playing.Run(2.5);
        Assert.Equal(0, gate.Transform.Position.Y, 2);
        Assert.Equal(2, turned.Count);

        WorldInteractableObjectController Lever() => Place<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), l =>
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
    public void Who_is_interrupted_at_a_lever_begins_anew_but_never_turns_it_back_unasked()
    {
        var lever = Lever();
        Go(new(20, 0, 0));
        hero.isDisabled = true;
        Playing.Run(1.5);
        Assert.False(lever.toggleState);
        hero.isDisabled = false;
        Playing.Run(1.2);
        Assert.True(lever.toggleState);
        Playing.Run(4);
        Assert.True(lever.toggleState);

        // He begins to play where he has turned it.
        lever.Object.DestroyNow();
        hero.isDisabled = true;
        lever = Lever();
        hero.isDisabled = false;
        Playing.Run(4);
        Assert.True(lever.toggleState);

        WorldInteractableObjectController Lever() =>
            Place<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), static l => l.uniqueID = "w1_lever_003");
    }

    [Fact]
    public void A_lever_stays_turned_for_who_stands_at_the_edge_of_its_zone()
    {
        hero.Object.Get<CapsuleCollider>()!.Radius = 0.32f;
        var lever = Place<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), static l => l.uniqueID = "w1_lever_004");
        Go(new(22.46f, 0, 0));
        Playing.Run(3);
        Assert.True(lever.toggleState);
        // Just beside it he is not asked again.
        int turns = 0;
        Saved.OnWorldObjectStateChange += (_, _) => turns++;
        Go(new(30, 0, 0));
        Go(new(20, 0, 0));
        Playing.Run(1);
        Go(new(22.5f, 0, 0));
        Playing.Run(4);
        Assert.Equal(1, turns);
    }

    [Theory]
    [InlineData("WorldLever", false)]
    [InlineData("WorldSwitch", true)]
    public void Who_comes_back_turns_a_lever_again_but_puts_out_no_lamp(string key, bool staysOn)
    {
        var thing = Place<WorldInteractableObjectController>(key, new(20, 0, 0), static l => l.uniqueID = "w1_lever_005");
        Go(new(20, 0, 0));
        Playing.Run(1.2);
        // He steps back to look while it still moves.
        Go(new(26, 0, 0));
        Go(new(20, 0, 0));
        Playing.Run(4);
        Assert.True(thing.toggleState);
        Go(new(26, 0, 0));
        Go(new(20, 0, 0));
        Playing.Run(1.2);
        Assert.Equal(staysOn, thing.toggleState);
    }

    [Fact]
    public void A_lever_can_wait_for_its_quest()
    {
        var lever = Place<WorldInteractableObjectController>("WorldLever", new(20, 0, 0), l =>
        {
            l.uniqueID = "w1_lever_002";
            (l.onInteractSettings.availabilityType, l.onInteractSettings.activateInteractOnQuestComplete_QuestID) =
                (WorldInteractableAvailabilityType.Quest, 3);
        });
        Assert.False(lever.Object.Active);
        lever.OnQuestComplete(new() { id = 2 });
        Assert.False(lever.Object.Active);
        lever.OnQuestComplete(new() { id = 3 });
        Assert.True(lever.Object.Active && lever.isInteractable);
    }

    [Fact]
    public void Spikes_hurt_once_a_thrust_and_rest_when_the_hero_has_gone()
    {
        var group = SceneObject.Create("Traps").Add<TrapController>();
        var trap = Place<SpikeTrap>("WorldSpikeTrap", Vector3.Zero);
        group.traps.Add(new() { trap = trap, delayBeforeTrigger = 1, delayBetweenTriggers = 3 });
        Playing.Run(0.7);
        Assert.True(group.trapsActive);
        Playing.Run(1.7);
        Assert.Equal(1000, Health);
        Playing.Run(1);
        Assert.Equal(800, Health);
        Playing.Run(3);
        Assert.Equal(600, Health);
        // Beside the plate he is safe.
        Go(new(2, 0, 0));
        Playing.Run(3);
        Assert.Equal(600, Health);

        // Away before the first blow: it begins all the same, and rests when he has come and gone again.
        Go(new(60, 0, 0));
        Playing.Run(1);
        Assert.False(group.trapsActive || group.traps[0].isTriggered);
        Go(Vector3.Zero);
        Playing.Run(0.6);
        Go(new(60, 0, 0));
        Playing.Run(3.2);
        Assert.True(group.traps[0].isTriggered);
        Go(Vector3.Zero);
        Playing.Run(0.6);
        Go(new(60, 0, 0));
        Playing.Run(4);
        Assert.False(group.traps[0].isTriggered);

        // Out of service for good, also what was about to start.
        Go(Vector3.Zero);
        Playing.Run(0.6);
        group.StopTrap();
        Go(Vector3.Zero);
        Playing.Run(4);
        Assert.Equal(600, Health);
    }

    [Fact]
    public void A_cannon_hits_who_stands_in_its_way()
    {
        var cannon = Place<FireballTrap>("WorldFireballTrap", new(0, 0, -8));
        hero.Transform.Position = new(0, 1.5f, 8.4f);
        cannon.Execute();
        Playing.Run(3);
        Assert.Equal(850, Health);
        Go(new(5, 1.5f, 7));
        cannon.Execute();
        Playing.Run(3);
        Assert.Equal(850, Health);
    }

    [Fact]
    public void Plates_want_their_order_and_a_solved_puzzle_stays_solved()
    {
        var puzzle = Puzzle();
        Assert.Equal(PuzzleState.Locked, puzzle.puzzleState);
        Assert.False(puzzle.runesParent.Object.Active);
        Go(new(40, 0, 0));
        Playing.Run(2.5);
        Assert.Equal(PuzzleState.Locked, puzzle.puzzleState);
        Go(Vector3.Zero);
        Saved.collectedSecretKeys["w1_key_001"] = false;
        Go(new(40, 0, 0));
        Playing.Run(2.5);
        Assert.Equal(PuzzleState.Unlocked, puzzle.puzzleState);

        Step(0);
        Step(2);
        Assert.Equal(250, Health);
        Assert.True(puzzle.puzzleLocked);
        Playing.Run(3);
        Assert.Equal(0, puzzle.currentStepIndex);
        Assert.Equal(250, Health);
        // While a mistake is shown he can rest on any plate; who is on the first one need not leave it.
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(2);
        Go(new(45, 0, 10));
        Playing.Run(3);
        Assert.Equal(250, Health);
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(2);
        Step(0);
        Assert.Equal(0, puzzle.currentStepIndex);
        Playing.Run(1.6);
        Assert.Equal(1, puzzle.currentStepIndex);
        hero.stats.SetStat(Stat.CurrentHp, 1000);
        Step(0);
        Step(1);
        Assert.Equal(2, puzzle.currentStepIndex);
        Step(2);
        Playing.Run(1.1);
        Assert.Equal(PuzzleState.Completed, puzzle.puzzleState);
        Assert.Equal(1000, Health);
        Playing.Run(3);
        Assert.Single(Scene.FindAll<TreasureChestGroundPickUpController>());
        puzzle.Object.DestroyNow();
        Assert.Equal(PuzzleState.Completed, Puzzle().puzzleState);
        Playing.Run(3);
        Assert.Single(Scene.FindAll<TreasureChestGroundPickUpController>());

        void Step(int plate)
        {
            Go(new(40, 0, 30));
            Go(new(40 + 5 * plate, 0, 10));
            Playing.Run(1.1);
        }

        RunePuzzleController Puzzle() => Place<RunePuzzleController>("RunePuzzle", new(40, 0, 0), p =>
        {
            (p.puzzleId, p.requiredKeyUniqueId) = ("w1_puzzle_001", "w1_key_001");
            // The land has not taken their shade yet.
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
    public void Who_has_run_past_a_key_is_led_to_it()
    {
        Place<WorldPickUpObjectController>("SecretKeyFind", new(80, 0, 0), static key => key.uniqueID = "w1_key_001");
        Place<RunePuzzleController>("RunePuzzle", new(40, 0, 0), static p => (p.puzzleId, p.requiredKeyUniqueId) = ("w1_puzzle_001", "w1_key_001"));
        Assert.Null(Scene.FindFirst<PointerArrowController>());
        Go(new(40, 0, 0));
        Assert.NotNull(Scene.FindFirst<PointerArrowController>());
        // Once, however often he asks.
        Go(new(60, 0, 0));
        Go(new(40, 0, 0));
        Assert.Single(Scene.FindAll<PointerArrowController>());
    }

    [Fact]
    public void A_ball_in_its_goal_pays_once_in_a_life()
    {
        var toy = Toy();
        Assert.True(toy.HasValidBall());
        var lost = toy.activeBall!;
        lost.Transform.Position = new(60, 0, 0);
        Playing.Run(0.1);
        Assert.False(lost.Alive());
        Assert.True(toy.HasValidBall());
        toy.activeBall!.Transform.Position = toy._triggerer.Transform.Position + Vector3.UnitY;
        Playing.Run(0.2);
        Assert.True(toy.isCompleted);
        toy.Reward();
        Playing.Run(1);
        Assert.Single(Scene.FindAll<ItemDropController>());
        Playing.Run(8);
        Assert.False(toy.Alive());
        Assert.False(Toy().Alive());

        BallSystem Toy() => Place<BallSystem>("BallToy", new(100, 0, 0), t => (t.uniqueID, t.rewards) = ("w1_toy_001", new() { [CurrencyType.Gold] = 100 }));
    }

    [Fact]
    public void Ground_that_hurts_ticks_and_loose_boards_fall_once()
    {
        Place<EnvironmentalDamager>("PainfulGround", new(30, 0, 0));
        Go(new(30, 0, 0));
        Playing.Run(1.8);
        Assert.Equal(600, Health, 1);
        Go(Vector3.Zero);
        var boards = Place<FallingPlatform>("LooseBoards", new(50, 0, 0));
        Go(new(50, 0.2f, 0));
        Playing.Run(0.5);
        Assert.True(boards.isFalling && boards.colliderSet.Enabled);
        boards.Fall();
        Playing.Run(0.7);
        Assert.False(boards.colliderSet.Enabled);
        Playing.Run(3);
        Assert.False(boards.Alive());
    }

    [Fact]
    public void Boards_of_a_low_land_fall_down_too()
    {
        var boards = Place<FallingPlatform>("LooseBoards", new(50, -22, 0));
        boards.Fall();
        Playing.Run(2.5);
        Assert.InRange(boards.animatedPart.Position.Y, -37, -23);
    }

    [Fact]
    public void Fallen_boards_lie_there_again_once_the_hero_has_gone()
    {
        var row = SceneObject.Create("Row");
        Templates.Get("LooseBoards")!.Instantiate(new(80, 0, 0), parent: row.Transform);
        row.Add<RespawningPlatforms>();
        Go(new(80, 0.2f, 0));
        Playing.Run(5);
        Assert.Empty(Scene.FindAll<FallingPlatform>());
        Go(Vector3.Zero);
        Assert.Equal(new(80, 0, 0), Assert.Single(Scene.FindAll<FallingPlatform>()).Transform.Position);
    }

    [Fact]
    public void A_cinematic_plays_once_in_a_life()
    {
        List<string> played = [];
        var spot = Spot();
        // Its actor is not there yet.
        Go(new(30, 0, 0));
        Go(Vector3.Zero);
        ST.CameraManager.OnCinematicTrigger += played.Add;
        ST.GameplayManager.gameState = GameState.LevelMenu;
        Go(new(30, 0, 0));
        Go(Vector3.Zero);
        ST.GameplayManager.gameState = GameState.InGame;
        Assert.True(spot.Alive());
        Go(new(30, 0, 0));
        Assert.False(spot.Alive());
        Assert.Equal(["Dawn"], played);
        Assert.False(Spot().Alive());

        static CinematicTriggerer Spot() => Place<CinematicTriggerer>("CinematicSpot", new(30, 0, 0), s => s.cinematicKey = "Dawn");
    }

    [Fact]
    public void Something_can_be_there_from_a_level_on()
    {
        var thing = SceneObject.Create("Thing");
        var there = SceneObject.Create("Enabler").Add<ConditionalEnabler>();
        (there.targetObject, there.targetValue) = (thing, 10);
        var barrier = SceneObject.Create("Barrier");
        var barred = barrier.Add<ConditionalEnabler>();
        (barred.targetValue, barred.isDestroyOnConditionMet) = (10, true);
        Playing.Run(0.1);
        Assert.False(thing.Active);
        Assert.True(barrier.Alive());
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        there.CheckCondition();
        barred.CheckCondition();
        Playing.Run(0.1);
        Assert.True(thing.Active);
        Assert.False(barrier.Alive());
    }
}
