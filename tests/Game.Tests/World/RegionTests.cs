using System.Numerics;

namespace Game.Tests;

public class RegionTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly List<string> entered = [];
    private int changes;

    private static RegionController Regions => ST.GameplayManager.regionController;

    /// <summary>Two squares side by side with a gap, and a corner of the second that the first takes away.</summary>
    private void Begin()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        Regions.regionsData = new()
        {
            worlds =
            [
                new() { worldNameKey = "world_name_1", regions = [Land("a", "region_name_gloomwood", 0, 10), Land("b", "region_name_verdant_shores", 20, 30),
                    Land("c", "region_name_delvers_den", 25, 40)] },
            ],
        };
        Regions.currentWorld = null;
        Regions.OnRegionEnterEvent += entered.Add;
        Regions.OnRegionChange += () => changes++;
        Regions.SetActiveWorld(0);
    }

    private static Region Land(string id, string name, float from, float to) => new()
    {
        id = id,
        regionNameKey = name,
        isGrindingRegion = id == "b",
        regionPoints = [.. new Vector3[] { new(from, 0, 0), new(to, 0, 0), new(to, 0, 10), new(from, 0, 10) }.Select(p => new RegionPoint { position = p })],
    };

    private void GoTo(float x)
    {
        hero.Transform.Position = new(x, 3, 5);
        Playing.Run(1.1);
    }

    [Fact]
    public void Names_are_told_on_entering_and_a_place_greeted_last_is_not_greeted_again()
    {
        Begin();
        GoTo(15);
        Assert.Equal(RegionController.DEFAULT_REGION_ID, Regions.GetPlayerRegionID());
        GoTo(5);
        Playing.Run(5);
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
    public void Arenas_greet_the_hero_as_regions_do(GameMode mode, bool expected)
    {
        Begin();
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
    public void Edges_belong_to_a_region(float x, float z, bool expected)
    {
        Begin();
        Assert.Equal(expected, Regions.IsPositionInRegion(Regions.currentWorld!.regions[0], new(x, 99, z)));
    }

    [Fact]
    public void The_authored_lands_have_names_and_one_id_each()
    {
        var worlds = Data.Single<RegionsData>().worlds;
        Assert.Equal(4, worlds.Count);
        var regions = worlds.SelectMany(world => world.regions).ToList();
        Assert.Equal(regions.Count, regions.Select(region => region.id).Distinct().Count());
        Assert.Equal(7, regions.Count(region => region.isGrindingRegion));
        Assert.All(regions, region => Assert.DoesNotContain("region_name", Regions.GetLocalizedRegionName(region)));
        Assert.All(Enum.GetValues<MapPoiType>(), type => Assert.NotNull(Data.Single<MapsConfigData>().GetPoiPresentation(type)?.iconSprite));
    }
}
