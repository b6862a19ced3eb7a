namespace Game.Tests;

public class HeroArrivalTests
{
    private readonly List<string> calls = [];

    [Fact]
    public void Subscribers_are_called_once_and_in_order_when_the_hero_spawns()
    {
        var hub = TestGame.Start();
        Subscribe("screen", HeroSpawnOrder.Screens);
        Subscribe("asleep", HeroSpawnOrder.World).Object.Active = false;
        Subscribe("broken", HeroSpawnOrder.Strength, () => throw new InvalidOperationException());
        var subscriber = Subscribe("strong", HeroSpawnOrder.Strength);
        GameLoop.Step(0.02);
        Assert.Empty(calls);

        TestGame.AddHero(hub);
        GameLoop.Step(0.02);
        Assert.Equal(["broken", "strong", "screen"], calls);

        subscriber.WhenHeroIsHere(HeroSpawnOrder.World, () => calls.Add("late"));
        GameLoop.Step(0.02);
        Assert.Equal("late", calls[3..].Single());
    }

    /// <summary>Mounts, professions and buildings add armor after the hero has equipped his weapon. With sword and shield, armor raises his damage.</summary>
    [Fact]
    public void First_hit_includes_armor_that_was_added_last()
    {
        var hero = HeroGround.Enter();
        hero.Give("IronSwordShield");
        hero.stats.SetStat(Stat.Armor, 100);
        hero.CalculateDamage();
        TestInput.Wait(0.5);
        float before = hero.cachedDamage;

        hero.stats.SetStat(Stat.Armor, 200);
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        ST.GameplayManager.StartGame();
        TestInput.Wait(5);
        Assert.Equal(2, hero.cachedDamage / before, 0.01f);
    }

    /// <summary>If the player has quit in one of these places, the hero must not have to walk away and come back.</summary>
    [Theory]
    [InlineData("TransfusionAnvil")]
    [InlineData("TowerDoor")]
    [InlineData("WoodcutterSite")]
    [InlineData("ZarivorSteelbenderPerson")]
    public void Prompt_appears_if_the_hero_is_next_to_its_object_when_the_game_starts(string template)
    {
        HeroGround.Enter(new(2, 0, 0));
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        var place = Templates.Get(template)!.Instantiate(default, System.Numerics.Quaternion.Identity);
        place.Active = false;
        if (place.Get<QVNpc>() is { } smith)
            place.Add<AutoSetupAugmentVendor>().npc = smith;
        place.Active = true;
        TestInput.Wait(0.2);
        ST.GameplayManager.StartGame();
        TestInput.Wait(3);
        Assert.Single(Scene.FindAll<BottomPopUpController>());
    }

    /// <summary>If the player has quit in the middle of a puzzle, the plate would hurt the hero. A lever would close its gate again.</summary>
    [Fact]
    public void Lever_and_plate_ignore_a_hero_who_stands_there_when_the_game_starts()
    {
        HeroGround.Enter();
        var saved = ST.SaveManager.playerWorldData;
        saved.WorldObjectStates["w1_lever_001"] = 1;
        saved.worldPuzzleStates["w1_puzzle_001"] = PuzzleState.Unlocked;
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        var world = SceneObject.Create("World");
        world.Active = false;
        var lever = Templates.Get("WorldLever")!.Instantiate(world.Transform).Get<WorldInteractableObjectController>()!;
        lever.uniqueID = "w1_lever_001";
        var puzzle = Templates.Get("RunePuzzle")!.Instantiate(world.Transform).Get<RunePuzzleController>()!;
        puzzle.puzzleId = "w1_puzzle_001";
        puzzle.requiredKeyUniqueId = "w1_key_001";
        for (int i = 0; i < 2; i++)
            Templates.Get("RuneStepPlate")!.Instantiate(puzzle.runesParent).Get<RuneStep>()!.runeIndex = i;
        world.Active = true;
        TestInput.Wait(0.2);
        ST.GameplayManager.StartGame();
        // The longest frames, as on a slow computer.
        for (int i = 0; i < 60; i++)
            GameLoop.Step(0.1);
        Assert.True(lever.toggleState);
        Assert.Equal(0, puzzle.currentStepIndex);
    }

    [Fact]
    public void Warning_waits_until_the_start_menu_has_closed()
    {
        HeroGround.Enter();
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        Templates.Get("WarningZone")!.Instantiate();
        TestInput.Wait(0.2);
        Assert.Null(Scene.FindFirst<WarningController>());
        ST.GameplayManager.StartGame();
        TestInput.Wait(2.5);
        Assert.NotNull(Scene.FindFirst<WarningController>());
    }

    private Transform Subscribe(string name, HeroSpawnOrder step, Action? callback = null)
    {
        var owner = SceneObject.Create(name).Transform;
        owner.WhenHeroIsHere(step, OnHeroSpawned);
        owner.WhenHeroIsHere(step, OnHeroSpawned);
        return owner;

        void OnHeroSpawned()
        {
            calls.Add(name);
            callback?.Invoke();
        }
    }
}
