using System.Numerics;

namespace Engine.Tests;

public class LandTests
{
    public LandTests() => GameLoop.Reset();

    [Fact]
    public void Terrain_returns_heights_and_distances_to_paths()
    {
        Make<Terrain>(t =>
        {
            t.Hills = 0;
            t.Paths = [new() { points = [new(-20, 0), new(20, 0)], width = 4 }, new() { points = [new(0, 20), new(0.1f, 20)], width = 6, overgrown = true }];
            t.Mounds = [new() { at = new(0, -15), radius = 6, height = 3, level = 0.5f }];
        });

        Assert.Equal(3, Terrain.HeightAt(new(0, 0, -15)), 0.01);
        Assert.Equal(-2, Terrain.DistanceToPath(new(5, 0, 0)), 0.05);
        Assert.Equal(-3, Terrain.DistanceToPath(new(0, 0, 20)), 0.1);
        Assert.Equal(8, Terrain.DistanceToPath(new(0, 0, 20), withOvergrown: false), 0.05);
        Assert.Equal(7.5f, Terrain.HeightAt(new(500, 7.5f, 0)));
    }

    [Fact]
    public void Copies_of_nested_barriers_have_one_wall_each()
    {
        Templates.Reload();
        Templates.Add("border.xml", """<Object><Barrier points="0 0, 10 0"/><Object><Barrier points="0 5, 10 5"/></Object></Object>""");
        Templates.Get("border")!.Instantiate().Instantiate();
        GameLoop.Step(0);

        Assert.Equal(4, Scene.FindAll<BoxCollider>().Count);
    }

    [Fact]
    public void Terrain_still_knows_woods_and_pavement_after_its_map_is_released()
    {
        var terrain = Make<Terrain>(t => t.Paths = [new() { points = [new(-20, 0), new(20, 0)], width = 4, paved = true }]);
        var map = terrain.Map;
        map.Add([new(new(10, 10), Vector2.UnitX, Vector2.UnitY, 0.5f, 1, IsTree: true)]);
        Vector2 tree = new(10, 10), meadow = new(-20, 20), path = new(5, 0);
        float woods = map.WoodsAt(tree);

        map.LetGo();

        Assert.Empty(map.Marks);
        Assert.True(woods > 0.5f);
        Assert.Equal((woods, 0), (map.WoodsAt(tree), map.WoodsAt(meadow)));
        Assert.Equal((true, false), (map.IsPavedAt(path), map.IsPavedAt(meadow)));
    }

    [Fact]
    public void Terrain_adapts_to_paths_and_is_level_at_clearings()
    {
        var camp = SceneObject.Create("Camp");
        camp.Transform.Position = new(-20, 0, 11);
        camp.Add<Clearing>().Width = 6;
        Make<Terrain>(t =>
        {
            t.Level = 0.2f;
            t.Hills = 0;
            t.Shelves = [new() { height = 8, skirt = 10, outline = [new(-30, 10), new(30, 10), new(30, 30), new(-30, 30)] },
                new() { height = -3, skirt = -4, at = new(0, -18), radius = 8 }];
            t.Paths = [new() { route = [new(10, -10, 0.2f), new(10, 20, 6)], width = 3 }];
        });

        Assert.Equal(8, Terrain.HeightAt(new(-5, 0, 20)), 0.01);
        Assert.Equal((0.2f + 6) / 2, Terrain.HeightAt(new(10, 0, 5)), 0.05);
        Assert.Equal(0.2f, Terrain.HeightAt(new(0, 0, -26.5f)), 0.01);
        Assert.Equal(-3, Terrain.HeightAt(new(0, 0, -18)), 0.01);
        // The clearing is level although the slope begins here.
        Assert.Equal(Terrain.HeightAt(new(-20, 0, 11)), Terrain.HeightAt(new(-20, 0, 8.2f)), 0.01);
    }

    [Fact]
    public void Plants_grow_only_in_their_land_and_not_on_paths()
    {
        var camera = SceneObject.Create("Camera");
        camera.Add<GameCamera>();
        Make<Terrain>(t =>
        {
            t.Paths = [new() { points = [new(-30, 0), new(30, 0)], width = 4 }];
            t.Regions = [new() { land = Land.Parse("Volcano"), outline = [new(0, -30), new(30, -30), new(30, 30), new(0, 30)] }];
        });
        var growth = Make<Vegetation>(g => (g.Land, g.Sorts) = ("Volcano", [new() { models = ["Rock"], apart = 2 }]));

        GameLoop.Step(0.1);
        GameLoop.Step(0.1);

        var things = growth.Transform.Children.SelectMany(static cell => cell.Children).ToList();
        Assert.True(things.Count > 100);
        Assert.All(things, thing => Assert.True(thing.Position.X > -6.5f && MathF.Abs(thing.Position.Z) >= 3));

        camera.Transform.Position = new(400, 0, 0);
        GameLoop.Step(0.1);
        GameLoop.Step(0.1);

        Assert.Equal(0, growth.Transform.ChildCount);
    }

    [Fact]
    public void Groups_of_objects_stay_complete_and_nothing_grows_into_them()
    {
        SceneObject.Create("Camera").Add<GameCamera>();
        Make<Terrain>(t => t.Paths = [new() { points = [new(-30, 4), new(30, 4)], width = 3 }]);
        var growth = Make<Vegetation>(g => (g.Land, g.Sorts) = (Land.Usual,
        [
            new() { apart = 9, besidePaths = 0.5f, groups = [new() { things = [VegetationItem.Parse("Tent"), VegetationItem.Parse("Crate 2 0.5 20 0.8"),
                VegetationItem.Parse("Barrel -2")] }] },
            new() { models = ["Rock"], apart = 1.5f, solid = 0.3f },
        ]));

        GameLoop.Step(0.1);
        GameLoop.Step(0.1);

        var things = growth.Transform.Children.SelectMany(static cell => cell.Children).ToLookup(static thing => thing.Name, static thing => thing.Position);
        Assert.InRange(things["Tent"].Count(), 8, 40);
        Assert.Equal((things["Tent"].Count(), things["Tent"].Count()), (things["Crate"].Count(), things["Barrel"].Count()));
        Assert.All(things["Tent"], tent => Assert.Equal(2, things["Barrel"].Min(barrel => Vector3.Distance(barrel.WithY(0), tent.WithY(0))), 0.01));
        Assert.All(things["Tent"], tent => Assert.True(things["Rock"].Min(rock => Vector3.Distance(rock.WithY(0), tent.WithY(0))) > 2.5f));
        Assert.All(things["Barrel"], barrel => Assert.True(Terrain.DistanceToPath(barrel) >= 0.4f));
    }

    [Fact]
    public void Flower_beds_keep_clear_of_other_objects()
    {
        SceneObject.Create("Camera").Add<GameCamera>();
        Make<Terrain>(static _ => { });
        var barrels = Enumerable.Range(0, 9).Select(static i => new Vector3(i % 3 * 7 - 7, 0, i / 3 * 7 - 7)).ToList();
        foreach (var position in barrels)
            Make<MeshRenderer>(r => (r.Model, r.Transform.Position) = ("Barrel", position));
        var growth = Make<Vegetation>(g => (g.Land, g.Sorts) = (Land.Usual, [new() { models = ["Parterre"], apart = 1, inRows = true }]));

        GameLoop.Step(0.1);
        GameLoop.Step(0.1);

        var beds = growth.Transform.Children.SelectMany(static cell => cell.Children).ToList();
        Assert.NotEmpty(beds);
        // A bed reaches 2.7 units from its center.
        Assert.All(beds, bed => Assert.True(barrels.Min(barrel => Vector3.Distance(barrel, bed.Position.WithY(0))) > 2.7f));
    }

    [Fact]
    public void Objects_beside_a_path_are_placed_at_its_edges()
    {
        Make<Terrain>(t => t.Paths = [new() { points = [new(-20, 0), new(20, 0)], width = 4 }]);

        var verge = Make<Scatter>(s => (s.Models, s.Count, s.Area, s.BesidePaths, s.Within) = (["Rock"], 40, new(40, 40), 0.2f, 1.2f));

        Assert.True(verge.Transform.ChildCount > 20);
        Assert.All(verge.Transform.Children, thing => Assert.InRange(MathF.Abs(thing.Position.Z), 2.1f, 3.3f));
    }

    [Theory]
    [InlineData("Rock", true)]
    [InlineData("Reeds", false)]
    public void Rocks_are_obstacles_and_reeds_are_not(string model, bool isObstacle)
    {
        Make<Scatter>(s => (s.Models, s.Count, s.Area, s.Solid) = ([model], 1, default, 0.4f));

        Assert.Equal(isObstacle, Physics.CheckSphere(Vector3.UnitY, 0.1f, LayerMask.Of(Layer.Obstacle)));
    }

    [Fact]
    public void Atmosphere_blends_between_regions()
    {
        var terrain = Make<Terrain>(t =>
        {
            t.Land = Land.Parse("Forest");
            t.Regions = [new() { land = Land.Parse("Volcano"), outline = [new(0, -30), new(30, -30), new(30, 30), new(0, 30)] }];
        });
        Vector3 forest = Land.Parse("Forest").Atmosphere!.Value.Haze, volcano = Land.Parse("Volcano").Atmosphere!.Value.Haze;

        Assert.Equal(forest, terrain.AirAt(new(-20, 0, 0))!.Value.Haze);
        Assert.Equal(volcano, terrain.AirAt(new(20, 0, 0))!.Value.Haze);
        Assert.Equal((forest.X + volcano.X) / 2, terrain.AirAt(Vector3.Zero)!.Value.Haze.X, 0.01);
        Assert.Equal((FootstepSurface.Grass, FootstepSurface.Stone), (Terrain.FootingAt(new(-20, 0, 0)), Terrain.FootingAt(new(20, 0, 0))));

        terrain.Repaint(Land.Parse("Volcano"), Land.Parse("Ice"));

        Assert.Equal(Land.Parse("Ice").Atmosphere!.Value.Haze, terrain.AirAt(new(20, 0, 0))!.Value.Haze);
    }

    [Fact]
    public void Deactivating_a_sun_restores_the_previous_one()
    {
        var first = Make<Sun>(static _ => { });
        var second = Make<Sun>(static _ => { });
        Assert.Equal(second, Sun.Current);

        second.Object.Active = false;

        Assert.Equal(first, Sun.Current);
    }

    private static T Make<T>(Action<T> set) where T : Component, new()
    {
        var created = SceneObject.Create(typeof(T).Name);
        created.Active = false;
        var component = created.Add<T>();
        set(component);
        created.Active = true;
        return component;
    }
}
