namespace Engine.Tests;

public sealed class PreferencesTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("preferences").FullName;

    public PreferencesTests()
    {
        GameLoop.Reset();
        DataFiles.Open(folder);
    }

    private string File => Path.Combine(folder, "preferences.json");

    private string Text => System.IO.File.Exists(File) ? System.IO.File.ReadAllText(File) : "";

    public void Dispose()
    {
        // Wait until everything has been written. Otherwise writing would fail during another test, because the folder is gone.
        Preferences.Flush();
        DataFiles.Close();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Preferences_survive_a_restart()
    {
        Preferences.SetInt("page", 2);
        Preferences.SetFloat("size", 1);
        Preferences.SetString("day", "2026-01-01T00:00:00Z");
        Preferences.SetString("gone", "x");
        Preferences.Delete("gone");
        GameLoop.Shutdown();

        // The game leaves such a file behind if it is killed while writing.
        System.IO.File.WriteAllText(File + ".new", "{\"page\":");
        // Shells add a separator when they complete the name of a folder.
        DataFiles.Open(folder + Path.DirectorySeparatorChar);

        Assert.Equal((2, 1f, "2026-01-01T00:00:00Z"), (Preferences.GetInt("page"), Preferences.GetFloat("size"), Preferences.GetString("day")));
        Assert.False(Preferences.Has("gone"));
    }

    [Fact]
    public void Preferences_are_written_immediately_but_at_most_twice_per_second()
    {
        Preferences.SetInt("page", 1);
        Assert.True(GameLoop.StepUntil(() => Text.Contains(": 1"), frameSeconds: 0));

        Preferences.SetInt("page", 2);
        GameLoop.Step(0.3);
        Preferences.SetInt("page", 3);
        Assert.True(GameLoop.StepUntil(() => !Text.Contains(": 1"), frameSeconds: 0.1));
        Assert.Contains(": 3", Text);
    }

    /// <summary>On Windows, a virus scanner can block a file for a moment. Here, a folder does.</summary>
    [Fact]
    public void Blocked_file_is_written_a_moment_later()
    {
        string blocked = Path.Combine(folder, "map", "inside");
        Directory.CreateDirectory(blocked);
        Task.Delay(250).ContinueWith(_ => Directory.Delete(Path.GetDirectoryName(blocked)!, recursive: true), TaskScheduler.Default);

        Assert.True(DataFiles.Write("map", [1]));
        Assert.Equal([1], DataFiles.Read("map"));
    }

    /// <summary>A read-only file on Windows stays blocked, for example.</summary>
    [Fact]
    public void Game_does_not_wait_again_for_a_file_that_stays_blocked()
    {
        string blocked = Path.Combine(folder, "map", "inside");
        Directory.CreateDirectory(blocked);
        Assert.False(DataFiles.Write("map", [1]));

        var watch = System.Diagnostics.Stopwatch.StartNew();
        for (int i = 0; i < 5; i++)
            Assert.False(DataFiles.Write("map", [1]));
        Assert.True(watch.Elapsed.TotalSeconds < 3);

        Directory.Delete(Path.GetDirectoryName(blocked)!, recursive: true);
        Assert.True(DataFiles.Write("map", [2]));
    }

    [Theory]
    [InlineData("{\"page\":")]
    [InlineData("\0\0\0\0")]
    public void Damaged_file_is_kept_and_its_backup_is_read(string damaged)
    {
        Preferences.SetInt("page", 3);
        Preferences.Flush();
        System.IO.File.WriteAllText(File, damaged);
        DataFiles.Open(folder);

        Assert.Equal(damaged, System.IO.File.ReadAllText(Path.Combine(folder, "damaged-preferences.json")));
        Assert.Equal(3, Preferences.GetInt("page"));
    }

    [Fact]
    public void Preferences_report_a_failure_until_writing_succeeds()
    {
        Directory.CreateDirectory(File);
        Preferences.SetInt("page", 1);
        Preferences.Flush();
        Assert.True(Preferences.IsFailing);

        Directory.Delete(File);
        Assert.True(GameLoop.StepUntil(() => !Preferences.IsFailing, frameSeconds: 1));
        DataFiles.Open(folder);
        Assert.Equal(1, Preferences.GetInt("page"));
    }
}
