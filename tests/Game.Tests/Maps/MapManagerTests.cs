namespace Game.Tests;

public class MapManagerTests
{
    private readonly List<string> published = [], removed = [];

    public MapManagerTests()
    {
        TestGame.StartWithHero();
        ST.MapManager.OnPoiRegistered += (poi, type) => published.Add(poi.GetPoiUid() + type);
        ST.MapManager.OnPoiUnregistered += poi => removed.Add(poi.GetPoiUid());
    }

    private sealed class Place : Component, IMapPoi
    {
        Transform IMapPoi.transform => Transform;

        public MapPOI? bindedMapPOI { get; set; }

        public string GetPoiUid() => Object.Name;

        public void RegisterPoi() { }

        public PoiStatus? GetPoiStatus() => null;
    }

    private static Place Add(string name, MapPoiType type = MapPoiType.Altar)
    {
        var place = SceneObject.Create(name).Add<Place>();
        ST.MapManager.RegisterPoi(place, type);
        return place;
    }

    [Fact]
    public void Map_points_are_published_together_a_second_after_the_last_registration()
    {
        var first = Add("a");
        TestInput.Wait(0.8);
        Add("b").Object.Destroy();
        var unregistered = Add("c");
        Add("d");
        ST.MapManager.RegisterPoi(first, MapPoiType.Lever);
        TestInput.Wait(0.8);
        ST.MapManager.UnregisterPoi(unregistered);
        Assert.Empty(published);
        TestInput.Wait(0.3);
        Assert.Equal(["aLever", "dAltar"], published);

        ST.MapManager.UnregisterPoi(first);
        ST.MapManager.UnregisterPoi(first);
        Assert.Equal(["a"], removed);
    }

    [Fact]
    public void Map_points_are_ignored_outside_the_open_world()
    {
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Add("a");
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        TestInput.Wait(2);
        Assert.Empty(published);
    }
}
