namespace Game.Tests;

public class JourneyTests
{
    [Fact]
    public void Every_place_is_seen_on_the_way_to_it()
    {
        var places = Data.Single<JourneyData>().places;
        string[] wanted =
        [
            "World1", "World2", "World3", "World4", "BossTower", "ProvingGrounds", "ClanRaid",
            .. Enum.GetNames<LabyrinthEnvironment>().Select(static look => "Labyrinth" + look),
            .. ContentFiles.List("scenes", ".xml").Select(static file => Path.GetFileNameWithoutExtension(file)!)
                .Where(static scene => scene.StartsWith("Rift") && scene != "RiftTest"),
        ];
        Assert.All(
            wanted, key => Assert.True(places[key] is { landmark: not null, inhabitant: not null } place && Land.Parse(place.land).Atmosphere is not null, key));
    }
}
