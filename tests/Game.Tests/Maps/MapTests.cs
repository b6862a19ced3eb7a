using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the world map and the minimap: the terrain, the explored area, and the icons.</summary>
public class MapTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private static MapBaker AddMap(int size = 20, int pixels = 20)
    {
        var map = SceneObject.Create("Map").Add<MapBaker>();
        map.boundsSize = new(size);
        map.textureSize = pixels;
        map.walkBlurRadius = 0;
        map.obstacleBlurRadius = 0;
        // A background task draws the map. Only then does the map become active, which also loads the explored area.
        TestGame.WaitForWorker(() => ST.MapManager.activeMapBaker == map);
        return map;
    }

    private static void AddBox(Layer layer, Vector3 at, Vector3 size)
    {
        var box = SceneObject.Create("Box");
        box.Layer = layer;
        box.Transform.Position = at;
        box.Add<BoxCollider>().Size = size;
    }

    [Fact]
    public void Baked_map_distinguishes_ground_climbable_walls_and_obstacles()
    {
        AddBox(Layer.Ground, new(0, -1, 0), new(12, 2, 20));
        AddBox(Layer.Obstacle, new(-3, 1.5f, 0), new(2, 2, 2));
        AddBox(Layer.Climbable, new(4, 2, 0), new(1, 4, 20));
        TestInput.Wait(0.1);
        var map = AddMap(20, 21);
        map.obstacleProximityPixels = 3;
        map.BakeNow();
        Assert.Equal((true, false, false), At(0));
        Assert.Equal((false, false, true), At(-3));
        Assert.Equal((true, true, false), At(3));
        Assert.Equal((false, false, false), At(9));
        Assert.Equal(0, map.bakedTexture![19, 10].A);
        map.textureSize = 4;
        map.BakeNow();
        Assert.Equal(8, map.bakedTexture!.Width);

        (bool, bool, bool) At(int x) => (map.walkMask![x + 10, 10], map.climbMask![x + 10, 10], map.obstacleMask![x + 10, 10]);
    }

    [Fact]
    public void World_positions_and_map_coordinates_can_be_converted()
    {
        var map = AddMap(100);
        Assert.Equal(new(0.5f, 1), map.WorldToUV(new(0, 7, 80)));
        Assert.Equal(new(-50, 3, 25), map.UVToWorld(new(-1, 0.75f), 3));
    }

    [Fact]
    public void Explored_area_is_saved_separately_for_each_world()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        var map = AddMap(640);
        var fog = ST.MapManager.fogOfWarSystem!;
        Assert.True(Explored(0) > 0.9f);
        Assert.Equal(0, Explored(100));
        hero.Transform.Position = new(100, 0, 0);
        TestInput.Wait(0.7);
        Assert.True(Explored(100) > 0.9f && Explored(0) > 0.9f);
        // As in the game, where the old scene and its map are destroyed before the next one is loaded.
        ST.MapManager.activeMapBaker = null;
        fog.SaveExplored();

        ST.GameplayManager.activeWorldLevel = 2;
        ST.MapManager.UpdateMapBaker(map);
        Assert.Equal(0, Explored(0));
        ST.GameplayManager.activeWorldLevel = 1;
        ST.MapManager.UpdateMapBaker(map);
        Assert.True(Explored(100) > 0.9f && Explored(0) > 0.9f);

        DataFiles.Write("RTfg1.png", [1, 2, 3]);
        ST.MapManager.UpdateMapBaker(map);
        Assert.Equal(0, Explored(0));

        float Explored(float x) => fog.GetExploredRT().At(0.5f + x / 640, 0.5f).R;
    }

    [Fact]
    public void Minimap_follows_the_hero_and_hides_icons_of_inactive_objects_and_disabled_kinds()
    {
        AddMap(700);
        ST.GameplayManager.gameInitialized = true;
        SaveManager.options.mapPreferences.showMinimap = true;
        TestInput.Wait(1.5);
        var map = ST.MapManager.minimapParent!.Get<MapOverlayUI>()!;
        Assert.True(map.Object.ActiveInHierarchy);
        hero.Transform.Position = new(70, 0, 0);
        var chest = Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(75, 0, 0)).Get<TreasureChestGroundPickUpController>()!;
        chest.uniqueID = "w1_chest_001";
        TestInput.Wait(2);
        Assert.Equal(new(0.1f), map.ViewUvSize);
        Assert.Equal(0.6f - 0.05f, map.ViewUvPos.X, 4);
        var icon = map.GetAllInChildren<MapPOI>().Single();
        Assert.True(icon.medal.Object.Active);
        // The map shows 70 units, and the chest is 5 units away from the center.
        Assert.Equal(map.MapRect.Width * 5 / 70, ((RectTransform)icon.Transform).AnchoredPosition.X, 1);
        foreach (bool isActive in new[] { false, true })
        {
            chest.Object.Active = isActive;
            TestInput.Wait(0.1);
            Assert.Equal(isActive, icon.medal.Object.Active);
        }
        hero.Transform.Position = new(-70, 0, 0);
        TestInput.Wait(0.1);
        Assert.False(icon.medal.Object.Active);

        SaveManager.options.mapPreferences.disabledMapPois[MapPoiType.TreasureBasic] = true;
        ST.MapManager.MapSettingsChanged();
        TestInput.Wait(0.6);
        Assert.Empty(map.GetAllInChildren<MapPOI>());
        SaveManager.options.mapPreferences.disabledMapPois.Clear();
        SaveManager.options.mapPreferences.showMinimap = false;
        ST.MapManager.MapSettingsChanged();
        Assert.False(map.Object.Active);
    }

    [Fact]
    public void Timer_switch_can_only_be_clicked_while_texts_are_shown()
    {
        SaveManager.options = new();
        ST.UIManager.OpenMapSettingsPanel();
        TestInput.Wait(1);
        var window = Scene.FindFirst<MapSettingsController>()!;
        Assert.NotNull(TestInput.PositionOf(window.showTimersOnly.Object));
        TestInput.Click(window.showTexts.Object);
        SaveManager.options = new();
        Assert.Null(TestInput.PositionOf(window.showTimersOnly.Object));
    }

    [Fact]
    public void Icons_close_to_each_other_are_all_visible_at_the_closest_zoom()
    {
        AddMap(700);
        ST.GameplayManager.gameInitialized = true;
        ST.MapManager.ShowWorldMap(true);
        TestInput.Wait(1.5);
        var map = ST.MapManager.worldmapParent!.Get<MapOverlayUI>()!;
        foreach (int number in (int[])[1, 2])
            Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(5 * number, 0, 0))
                .Get<TreasureChestGroundPickUpController>()!.uniqueID = $"w1_chest_00{number}";
        TestInput.Wait(2);
        Assert.Equal(1, Shown());
        while (!map.IsClosest)
            map.ChangeZoom(zoomIn: true);
        TestInput.Wait(0.5);
        Assert.Equal(2, Shown());

        int Shown() => map.GetAllInChildren<MapPOI>().Count(icon => icon.medal.Object.Active);
    }

    [Fact]
    public void Larger_icons_are_visible_wherever_small_ones_are()
    {
        AddMap(700);
        ST.GameplayManager.gameInitialized = true;
        ST.MapManager.ShowWorldMap(true);
        TestInput.Wait(1.5);
        // The chest is at the edge of the explored area.
        Templates.Get("TreasureChestGroundPickUp")!.Instantiate(new Vector3(12, 0, 0)).Get<TreasureChestGroundPickUpController>()!.uniqueID = "w1_chest_001";
        TestInput.Wait(2);
        Assert.True(IsShown());
        SaveManager.options.mapPreferences.iconSize = 2;
        ST.MapManager.MapSettingsChanged();
        TestInput.Wait(1);
        SaveManager.options.mapPreferences.iconSize = 1;
        Assert.True(IsShown());

        static bool IsShown() => ST.MapManager.worldmapParent!.GetAllInChildren<MapPOI>().Single().medal.Object.Active;
    }

    [Fact]
    public void Map_does_not_jump_if_the_player_zooms_while_dragging()
    {
        AddMap(700);
        ST.GameplayManager.gameInitialized = true;
        ST.MapManager.ShowWorldMap(true);
        TestInput.Wait(1.5);
        var map = ST.MapManager.worldmapParent!.Get<MapOverlayUI>()!;
        var finger = map.MapRect.ToScreen(map.MapRect.Area.Center);
        TestInput.Press(finger);
        TestInput.Step();
        TestInput.Move(finger += new Vector2(100, 0));
        TestInput.Step();
        TestInput.Wheel(finger, 3);
        TestInput.Step();
        var before = map.ViewUvPos;
        TestInput.Move(finger += new Vector2(1, 0));
        TestInput.Step();
        Assert.InRange(Vector2.Distance(before, map.ViewUvPos), 1e-5f, 0.01f);
        TestInput.Release(finger);
        TestInput.Step();
    }
}
