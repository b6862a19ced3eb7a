namespace Game.Tests;

public class JourneyTests
{
    [Fact]
    public void Every_destination_has_a_loading_screen_with_pictures()
    {
        var places = Data.Single<JourneyData>().places;
        string[] keys =
        [
            "World1", "World2", "World3", "World4", "BossTower", "ProvingGrounds", "ClanRaid",
            .. Enum.GetNames<LabyrinthEnvironment>().Select(static look => "Labyrinth" + look),
            .. ContentFiles.List("scenes", ".xml").Select(static file => Path.GetFileNameWithoutExtension(file)!)
                .Where(static scene => scene.StartsWith("Rift") && scene != "RiftTest"),
        ];
        Assert.All(
            keys, key => Assert.True(places[key] is { landmark: not null, inhabitant: not null } place && Land.Parse(place.land).Atmosphere is not null, key));
    }
}
