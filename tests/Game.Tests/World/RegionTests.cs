using System.Numerics;

namespace Game.Tests;

public class RegionTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly List<string> entered = [];
    private int changes;

    private static RegionController Regions => ST.GameplayManager.regionController;

    /// <summary>Creates three regions: a gap separates the first from the second, and the third overlaps the second.</summary>
    private void Start()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        Regions.regionsData = new()
        {
            worlds =
            [
                new() { worldNameKey = "world_name_1", regions = [
                    CreateRegion("a", "region_name_gloomwood", 0, 10), CreateRegion("b", "region_name_verdant_shores", 20, 30),
                    CreateRegion("c", "region_name_delvers_den", 25, 40)] },
            ],
        };
        Regions.currentWorld = null;
        Regions.OnRegionEnterEvent += entered.Add;
        Regions.OnRegionChange += () => changes++;
        Regions.SetActiveWorld(0);
    }

    private static Region CreateRegion(string id, string name, float from, float to) => new()
    {
        id = id,
        regionNameKey = name,
        isGrindingRegion = id == "b",
        regionPoints = [.. new Vector3[] { new(from, 0, 0), new(to, 0, 0), new(to, 0, 10), new(from, 0, 10) }.Select(p => new RegionPoint { position = p })],
    };

    private void GoTo(float x)
    {
        hero.Transform.Position = new(x, 3, 5);
        TestInput.Wait(1.1);
    }

    [Fact]
    public void Region_name_is_shown_on_entering_but_not_twice_in_a_row()
    {
        Start();
        GoTo(15);
        Assert.Equal(RegionController.DEFAULT_REGION_ID, Regions.GetPlayerRegionID());
        GoTo(5);
        TestInput.Wait(5);
        GoTo(15);
        GoTo(5);
        Assert.Equal(["Gloomwood", "Gloomwood"], entered);
        Assert.Equal(4, changes);
        Assert.Equal(0, Regions.regionNotificationGroup!.Alpha);
        GoTo(27);
        Assert.Equal("b", Regions.GetPlayerRegionID());
        Assert.Equal("Verdant Shores", Regions.regionNotificationText!.Text);
        Assert.True(Regions.regionNotificationGroup.Alpha > 0);

        ST.GameplayManager.gameMode = GameMode.EternalRift;
        Assert.Equal("RIFT-001", Regions.GetPlayerRegionID());
        Assert.Equal("b", Regions.GetRandomGrindRegionId());
    }

    [Theory]
    [InlineData(GameMode.EternalRift, false)]
    [InlineData(GameMode.Labyrinth, false)]
    [InlineData(GameMode.ClanRaid, true)]
    [InlineData(GameMode.BossTower, true)]
    [InlineData(GameMode.ProvingGrounds, true)]
    public void Banner_shows_the_name_of_a_mode_except_in_rift_and_labyrinth(GameMode mode, bool expected)
    {
        Start();
        ST.GameplayManager.gameMode = mode;
        Regions.OnGameModeChange(mode);
        Assert.Equal(expected, Regions.regionNotificationText.Alive() && Regions.regionNotificationText.Text == entered[^1]);
    }

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(10, 5, true)]
    [InlineData(5, 10, true)]
    [InlineData(10.01, 5, false)]
    [InlineData(15, 0, false)]
    [InlineData(-5, 5, false)]
    public void Region_includes_its_edges(float x, float z, bool expected)
    {
        Start();
        Assert.Equal(expected, Regions.IsPositionInRegion(Regions.currentWorld!.regions[0], new(x, 99, z)));
    }

    [Fact]
    public void All_regions_have_a_name_and_a_unique_id()
    {
        var worlds = Data.Single<RegionsData>().worlds;
        Assert.Equal(4, worlds.Count);
        var regions = worlds.SelectMany(world => world.regions).ToList();
        Assert.Equal(regions.Count, regions.Select(region => region.id).Distinct().Count());
        Assert.Equal(3, regions.Count(region => region.isGrindingRegion));
        Assert.All(regions, region => Assert.DoesNotContain("region_name", Regions.GetLocalizedRegionName(region)));
        Assert.All(Enum.GetValues<MapPoiType>(), type => Assert.NotNull(Data.Single<MapsConfigData>().GetPoiPresentation(type)?.iconSprite));
    }
}
