using System.Numerics;

namespace Engine.Tests;

public class LandTests
{
    public LandTests() => GameLoop.Reset();

    [Fact]
    public void The_map_tells_heights_ways_and_clearings()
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
    public void What_lines_a_way_stands_at_its_edge()
    {
        Make<Terrain>(t => t.Paths = [new() { points = [new(-20, 0), new(20, 0)], width = 4 }]);

        var verge = Make<Scatter>(s => (s.Models, s.Count, s.Area, s.BesidePaths, s.Within) = (["Rock"], 40, new(40, 40), 0.2f, 1.2f));

        Assert.True(verge.Transform.ChildCount > 20);
        Assert.All(verge.Transform.Children, thing => Assert.InRange(MathF.Abs(thing.Position.Z), 2.1f, 3.3f));
    }

    [Fact]
    public void Light_goes_over_from_region_to_region()
    {
        var terrain = Make<Terrain>(t =>
        {
            t.Land = Land.Parse("Forest");
            t.Regions = [new() { land = Land.Parse("Volcano"), outline = [new(0, -30), new(30, -30), new(30, 30), new(0, 30)] }];
        });
        Vector3 forest = Land.Parse("Forest").Air!.Value.Haze, volcano = Land.Parse("Volcano").Air!.Value.Haze;

        Assert.Equal(forest, terrain.AirAt(new(-20, 0, 0))!.Value.Haze);
        Assert.Equal(volcano, terrain.AirAt(new(20, 0, 0))!.Value.Haze);
        Assert.Equal((forest.X + volcano.X) / 2, terrain.AirAt(Vector3.Zero)!.Value.Haze.X, 0.01);
        Assert.Equal((Footing.Grass, Footing.Stone), (Terrain.FootingAt(new(-20, 0, 0)), Terrain.FootingAt(new(20, 0, 0))));

        terrain.Repaint(Land.Parse("Volcano"), Land.Parse("Ice"));

        Assert.Equal(Land.Parse("Ice").Air!.Value.Haze, terrain.AirAt(new(20, 0, 0))!.Value.Haze);
    }

    [Fact]
    public void When_a_sun_goes_the_one_before_it_shines_again()
    {
        var first = Make<Sun>(static _ => { });
        var second = Make<Sun>(static _ => { });
        Assert.Equal(second, Sun.Current);

        second.Object.Active = false;

        Assert.Equal(first, Sun.Current);
    }

    private static T Make<T>(Action<T> set) where T : Component, new()
    {
        var made = SceneObject.Create(typeof(T).Name);
        made.Active = false;
        var component = made.Add<T>();
        set(component);
        made.Active = true;
        return component;
    }
}
