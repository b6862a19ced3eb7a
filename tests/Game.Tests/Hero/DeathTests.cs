using System.Numerics;

namespace Game.Tests;

public class DeathTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static GameplayManager Hub => ST.GameplayManager;

    private string Clip => hero.charTypeReferences.animatorComponent.CurrentState().Name;

    private static GenericPopUp? PopUp => Scene.FindFirst<GenericPopUp>();

    private static string ButtonTexts => string.Join(", ", PopUp!.buttons.Select(b =>
        (b.firstLine ?? b.title!.Text) + (b.currencySpender ? $" {b.upgradeCostDetails![0].currencyAmount.Value}" : "")
            + (b.rewardedPlacementId is { } video ? $" {video}" : "")));

    [Theory]
    [InlineData(GameMode.OpenWorld, 0, false, "Revive")]
    [InlineData(GameMode.EternalRift, 0, false, "Exit, Revive 300")]
    [InlineData(GameMode.EternalRift, 3, false, "Exit, Revive 1200")]
    [InlineData(GameMode.EternalRift, 99, false, "Exit, Revive 9223372036854775807")]
    [InlineData(GameMode.EternalRift, 0, true, "Exit, Revive 1250")]
    [InlineData(GameMode.EternalRift, 1, true, "Exit")]
    [InlineData(GameMode.Labyrinth, 2, false, "Exit, Revive 600")]
    [InlineData(GameMode.BossTower, 0, false, "Exit, Revive 2000")]
    [InlineData(GameMode.BossTower, 1, false, "Exit")]
    [InlineData(GameMode.ClanRaid, 0, false, null)]
    public void Buttons_after_death_depend_on_the_game_mode(GameMode mode, int revives, bool isHeroic, string? buttons)
    {
        Hub.gameMode = mode;
        Hub.eternalRiftController.activeRiftData = new() { activeLevel = 7, floorCount = 2, heroicModeOn = isHeroic };
        Hub.eternalRiftController.reviveCount = Hub.labyrinthController.reviveCount = revives;
        Hub.bossTowerController.revivedOnce = revives > 0;
        hero.InstantDeath();
        TestInput.Wait(2.2);
        Assert.Equal(buttons, PopUp.Alive() ? ButtonTexts : null);
    }

    [Fact]
    public void Death_by_falling_is_explained_in_game_modes()
    {
        Hub.gameMode = GameMode.Labyrinth;
        hero.EnvironmentalDeath("FallToDeath");
        TestInput.Wait(2.2);
        Assert.StartsWith(ST.Text("you_fell_desc"), PopUp!.message.Text, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(GameMode.OpenWorld, false)]
    [InlineData(GameMode.OpenWorld, true)]
    [InlineData(GameMode.EternalRift, true)]
    public void Player_of_any_level_is_told_about_better_equipment_after_death(GameMode mode, bool isInCache)
    {
        Hub.gameMode = mode;
        Hub.eternalRiftController.activeRiftData = new() { activeLevel = 7, floorCount = 2 };
        Hub.playerLevelController.playerLevel = 59;
        hero.Give("RingOfMight", ItemRank.Common);
        hero.Give("RingOfMight", ItemRank.Common);
        if (isInCache)
            hero.inventory.AddConsumableItemToInventory(QuestManager.MakeCache(ST.QuestManager.GetSpecificRewardsForQuestId(50)!));
        else
            hero.Give("RingOfMight", ItemRank.Divine, equip: false);
        hero.InstantDeath();
        TestInput.Wait(2.2);
        Assert.Contains(ST.Text(isInCache ? "respawn_advice_cache" : "respawn_advice_gear"), PopUp!.message.Text, StringComparison.Ordinal);
    }

    [Fact]
    public void Reviving_is_free_if_the_rift_is_already_over()
    {
        Hub.gameMode = GameMode.EternalRift;
        Hub.eternalRiftController.activeRiftData = null;
        hero.InstantDeath();
        TestInput.Wait(2.2);
        Assert.Equal("Revive", ButtonTexts);
    }

    [Theory]
    [InlineData(null, 20)]
    [InlineData(Layer.FallToDeath, 5)]
    [InlineData(Layer.Water, 20)]
    [InlineData(Layer.Water, 5, WaterType.ColdWater)]
    public void Hero_starts_at_the_checkpoint_if_his_last_position_is_deadly(Layer? hazardLayer, float x, WaterType water = WaterType.Water)
    {
        ST.SaveManager.SetPlayerLastCheckpoint(new(5, 0, 5));
        ST.SaveManager.playerWorldData.lastPosition = [20, 1, 5];
        if (hazardLayer is { } layer)
        {
            var hazard = SceneObject.Create("Sea");
            hazard.Layer = layer;
            hazard.Transform.Position = new(20, layer == Layer.Water ? -0.8f : 0, 5);
            hazard.Add<BoxCollider>().IsTrigger = true;
            hazard.Add<WaterTypeSetter>().waterType = water;
        }
        TestInput.Wait(0.1);
        Assert.Equal(x, Hub.GetValidPlayerSpawnPosition().X);
    }

    [Fact]
    public void Hero_revives_at_the_checkpoint_after_a_delay()
    {
        ST.SaveManager.SetPlayerLastCheckpoint(new(5, 0, 5));
        hero.InstantDeath();
        Assert.Equal(CameraState.Lose, ST.CameraManager.currentCameraState);
        TestInput.Wait(3);
        Assert.Equal("Dead", hero.charTypeReferences.animatorComponent.CurrentState().Name);
        // If the game ends now, the hero must start at the checkpoint next time, and not next to his enemies.
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        Assert.Equal([5, 0, 5], ST.SaveManager.playerWorldData.lastPosition);
        PopUp!.buttons[0].button.Click.Raise(PopUp);
        TestInput.Wait(0.5);
        Assert.Equal((true, true), (hero.playerReviving, hero.isDead));
        Assert.Equal((5, 5), (hero.Transform.Position.X, hero.Transform.Position.Z));
        Assert.Equal(100, hero.CurrentHealthPercent);
        TestInput.Wait(1);
        Assert.Equal((false, true, CameraState.Default), (hero.isDead, hero.isDisabled, ST.CameraManager.currentCameraState));
        TestInput.Wait(3);
        Assert.Equal((false, false, false), (hero.playerReviving, hero.isDisabled, hero.rb.IsKinematic));
        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.5);
        Assert.True(hero.Transform.Position.Z > 8);
    }

    [Fact]
    public void Arrows_are_hidden_while_the_hero_is_dead()
    {
        Hub.pointerController.AddPointer(targetTransform: null, hero.Transform.Position + new Vector3(100, 0, 0));
        TestInput.Wait(0.1);
        var arrow = Scene.FindFirst<PointerArrowController>()!.Object;
        hero.InstantDeath();
        TestInput.Wait(0.1);
        Assert.False(arrow.Active);
    }

    [Fact]
    public void Hero_is_immune_for_a_moment_after_each_revival()
    {
        for (int revival = 0; revival < 2; revival++)
        {
            hero.InstantDeath();
            hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
            TestInput.Wait(5);
            Assert.False(hero.CanTakeDamage);
            TestInput.Wait(1.5);
            Assert.True(hero.CanTakeDamage);
        }
    }

    [Fact]
    public void Ice_water_kills_the_hero_but_not_while_a_window_is_open()
    {
        foreach (var water in Scene.FindAll<WaterTypeSetter>())
            water.waterType = WaterType.ColdWater;
        hero.rb.Position = new(-10, -2, -34);
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        // A hero who leaves the water in time can swim again for just as long.
        TestInput.Wait(5);
        hero.rb.Position = default;
        TestInput.WaitUntil(() => hero.currentState != hero.Swimming, 1);
        Assert.Null(Scene.FindFirst<GenericCastBar>());
        hero.rb.Position = new(-10, -2, -34);
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        ST.UIManager.PlayerDisabledByUiExternal = true;
        TestInput.Wait(8);
        ST.UIManager.PlayerDisabledByUiExternal = false;
        TestInput.Wait(6);
        Assert.False(hero.isDead);
        TestInput.Wait(1.5);
        Assert.True(hero.isDead);
        TestInput.Wait(1);
        Assert.True(hero.activeWaterSurface - hero.Transform.Position.Y < 0.5f, "The hero should float where the player can see him.");
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        Assert.Equal(Freeze.Turn, hero.rb.Frozen);
    }

    [Fact]
    public void Hero_cannot_die_during_the_first_quests()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Clear();
        hero.InstantDeath();
        hero.EnvironmentalDeath("Trap");
        Assert.Equal((false, 100), (hero.isDead, hero.CurrentHealthPercent));
    }

    [Fact]
    public void Hero_who_falls_out_of_the_world_lands_at_its_center()
    {
        List<string> events = [];
        hero.OnTeleport += position => events.Add($"at {position.X} {position.Z}");
        hero.OnPlayerHeroicLand += () => events.Add(hero.CanOperate && hero.currentState == hero.Standing ? "landed" : "too early");
        hero.rb.Position = new(500, -70, 0);
        TestInput.Wait(3);
        Assert.Equal(["at 0 0", "landed"], events);
        Assert.Equal(0, hero.Transform.Position.Length(), 0.1f);
        Assert.Equal(0, hero.bodyTransform.LocalPosition.Length(), 0.01f);
        Assert.Equal("Idle", Clip);
    }

    [Fact]
    public void Rider_who_died_in_a_game_mode_sits_on_his_mount_after_leaving()
    {
        ST.SaveManager.playerProgressData.mountData.UnlockMount(MountType.Goat, 1, ItemRank.Epic);
        hero.MountUp(MountType.Goat).Forget();
        TestInput.WaitUntil(() => hero.isUsingMountAnimations);
        hero.InstantDeath();
        Hub.LandAt(default);
        hero.ReviveAfterExit(hasLeft: true);
        TestInput.Wait(4.5);
        Assert.Equal((true, true, "MountSit"), (hero.CanOperate, hero.isUsingMountAnimations, Clip));
    }

    [Fact]
    public void Hero_who_dies_while_falling_is_not_moved_back_to_the_ground()
    {
        hero.rb.Position = new(500, -40, 0);
        // Wait until the hero is in the air. If he died on the ground, he would just stay there.
        TestInput.Wait(0.3);
        hero.InstantDeath();
        TestInput.Wait(4);
        Assert.Equal((true, 500, "Dead"), (hero.isDead, hero.Transform.Position.X, Clip));
    }

    [Fact]
    public void Hero_who_dies_in_the_air_does_not_slide_down_a_slope()
    {
        hero.rb.Position = new(-26, 4, -32);
        TestInput.Wait(0.2);
        hero.InstantDeath();
        TestInput.Wait(1.5);
        var position = hero.Transform.Position;
        TestInput.Wait(1);
        Assert.Equal(0, Vector3.Distance(position, hero.Transform.Position), 0.05f);
    }

    [Fact]
    public void Hero_cannot_teleport_again_immediately()
    {
        int arrivals = 0;
        hero.OnTeleport += _ => arrivals++;
        hero.Teleport(new(10, 0, 0), isWithLoading: false);
        hero.Teleport(new(20, 0, 0), isWithLoading: false);
        Assert.Equal((1, 10, true), (arrivals, hero.Transform.Position.X, hero.CanOperate));
        var enemy = TestGame.AddEnemy(Vector3.Zero);
        enemy.Teleport(new(30, 0, 0));
        Assert.Equal((30, false, 1), (enemy.Transform.Position.X, enemy.isDisabled, arrivals));
        TestInput.Wait(1.3);
        hero.Teleport(new(20, 0, 0), isWithLoading: false);
        Assert.Equal(2, arrivals);
    }

    [Fact]
    public void Hero_swings_to_a_position_and_the_rope_disappears()
    {
        hero.Run(hero.LandOnPosition(new(6, 0, 6)));
        TestInput.Wait(0.7);
        Assert.True(hero.heroicLanding);
        TestInput.Wait(0.4);
        Assert.Equal((false, true), (hero.heroicLanding, hero.CanOperate));
        Assert.Equal(0, Vector3.Distance(new(6, 0, 6), hero.Transform.Position), 0.1f);
        Assert.Null(Scene.FindFirst<LineRenderer>()?.Object is { Name: "WebLineRenderer" } rope ? rope : null);
    }

    [Fact]
    public void Chest_opens_if_the_hero_lands_on_it()
    {
        var chest = Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(6, 0, 6)).Get<TreasureChestGroundPickUpController>()!;
        chest.summonedChest = chest.lootDropDisabled = true;
        hero.Run(hero.LandOnPosition(new(6, 0, 6)));
        TestInput.Wait(2.2);
        Assert.True(chest.pickedUp);
    }

    [Fact]
    public void Chest_opens_even_if_the_hero_is_interrupted()
    {
        var chest = Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(6, 0, 6)).Get<TreasureChestGroundPickUpController>()!;
        chest.summonedChest = chest.lootDropDisabled = true;
        hero.Transform.Position = new(6, 0, 6);
        TestInput.Wait(0.5);
        hero.coreAbilities.Freeze(1);
        TestInput.Wait(2.2);
        Assert.True(chest.pickedUp);
    }

    [Fact]
    public void Chests_next_to_each_other_open_one_after_the_other()
    {
        var chests = new[] { 5, 6 }.Select(x => Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(x, 0, 6))
            .Get<TreasureChestGroundPickUpController>()!).ToList();
        foreach (var chest in chests)
            chest.summonedChest = chest.lootDropDisabled = true;
        hero.Transform.Position = new(5.5f, 0, 6);
        TestInput.Wait(1.4);
        Assert.Single(chests, chest => chest.pickedUp);
        TestInput.Wait(1.2);
        Assert.All(chests, chest => Assert.True(chest.pickedUp));
    }

    /// <summary>If the player ended the game next to a building's income, the hero collects it at the next start without moving away first.</summary>
    [Fact]
    public void Income_next_to_the_heros_start_position_is_collected()
    {
        var mine = ST.SaveManager.playerWorldData.Buildings["mine"] = new(WorldBuildingType.Mine) { level = 1 };
        mine.accumulatedIncome[CurrencyType.Stone] = 40;
        var building = Templates.Get("MineSite")!.Instantiate(new Vector3(6, 0, 6)).Get<WorldBuilding>()!;
        building.uniqueID = "mine";
        hero.Disable(true);
        hero.Transform.Position = building.interact.incomeCollectController.Transform.Position;
        TestInput.Wait(0.5);
        Assert.NotEmpty(mine.accumulatedIncome);
        hero.Disable(false);
        TestInput.Wait(1.6);
        Assert.Empty(mine.accumulatedIncome);
    }
}
