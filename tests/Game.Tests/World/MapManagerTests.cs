namespace Game.Tests;

public class MapManagerTests
{
    private readonly List<string> published = [], removed = [];

    public MapManagerTests()
    {
        Playing.StartFight();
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
    public void A_burst_is_published_once_a_second_after_its_last()
    {
        var first = Add("a");
        Playing.Run(0.8);
        Add("b").Object.Destroy();
        var gone = Add("c");
        Add("d");
        ST.MapManager.RegisterPoi(first, MapPoiType.Lever);
        Playing.Run(0.8);
        ST.MapManager.UnregisterPoi(gone);
        Assert.Empty(published);
        Playing.Run(0.3);
        Assert.Equal(["aLever", "dAltar"], published);

        ST.MapManager.UnregisterPoi(first);
        ST.MapManager.UnregisterPoi(first);
        Assert.Equal(["a"], removed);
    }

    [Fact]
    public void Outside_the_open_world_nothing_is_taken()
    {
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Add("a");
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        Playing.Run(2);
        Assert.Empty(published);
    }
}
