namespace Desktop.Tests;

public sealed class DamagedFilesTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("damaged").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Any_damaged_file_leaves_the_hero_as_he_was()
    {
        int earned = Play();
        string[] files = ["preferences.json", "device.json", "device.json*", "world/world.db", "world/token.key", "world/server.pfx", "world/server.json"];
        foreach (string file in files)
        {
            foreach (string path in Directory.GetFiles(folder, file))
                File.WriteAllBytes(path, [.. File.ReadAllBytes(path).Select((b, i) => i % 7 == 3 ? (byte)0 : b)]);
            Assert.Equal((file, ++earned), (file, Play()));
        }
    }

    [Fact]
    public void Without_any_copy_that_can_be_read_a_new_game_begins()
    {
        Play();
        foreach (string file in new[] { "preferences.json", "preferences.json.copy", "world/world.db" })
            File.WriteAllText(Path.Combine(folder, file), "damaged");
        Assert.Equal(0, Play());
        Assert.Equal(1, Play());
    }

    /// <summary>How much had been earned before; earns one more.</summary>
    private int Play()
    {
        using var player = new Player(folder);
        Player.SignIn();
        var progress = ST.SaveManager.playerProgressData;
        int found = progress.GetStatistics(Statistics.ItemForged);
        progress.ProgressStatistics(Statistics.ItemForged, 1);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Player.Wait(4);
        return found;
    }
}
