namespace Desktop.Tests;

public sealed class DamagedFilesTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("damaged").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Hero_is_unchanged_after_any_file_is_damaged()
    {
        int earned = PlayOnce();
        string[] files = ["preferences.json", "device.json", "device.json*", "world/world.db", "world/token.key", "world/server.pfx", "world/server.json"];
        foreach (string file in files)
        {
            foreach (string path in Directory.GetFiles(folder, file))
                File.WriteAllBytes(path, [.. File.ReadAllBytes(path).Select((b, i) => i % 7 == 3 ? (byte)0 : b)]);
            Assert.Equal((file, ++earned), (file, PlayOnce()));
        }
    }

    [Fact]
    public void New_game_starts_if_all_copies_of_save_are_damaged()
    {
        PlayOnce();
        DamageAllCopies();
        Assert.Equal(0, PlayOnce());
        Assert.Equal(1, PlayOnce());
    }

    /// <summary>Damages all copies of the save, including the log of a database that a busy server couldn't close in time. It can contain the whole world.</summary>
    private void DamageAllCopies()
    {
        foreach (string path in Directory.GetFiles(folder, "preferences.json*").Concat(Directory.GetFiles(Path.Combine(folder, "world"), "world.db*")))
        {
            // Create new files, because the old server may still be using the old ones.
            File.Delete(path);
            File.WriteAllText(path, "damaged");
        }
    }

    /// <summary>Starts the game and increases a statistic by one. Returns its previous value.</summary>
    private int PlayOnce()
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
