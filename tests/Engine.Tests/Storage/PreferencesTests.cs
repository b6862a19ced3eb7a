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

    public void Dispose()
    {
        DataFiles.Close();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void They_outlive_the_game()
    {
        Preferences.SetInt("page", 2);
        Preferences.SetFloat("size", 1);
        Preferences.SetString("day", "2026-01-01T00:00:00Z");
        Preferences.SetString("gone", "x");
        Preferences.Delete("gone");
        GameLoop.Shutdown();

        // What a cut in the middle of a write leaves behind.
        System.IO.File.WriteAllText(File + ".new", "{\"page\":");
        DataFiles.Open(folder);

        Assert.Equal((2, 1f, "2026-01-01T00:00:00Z"), (Preferences.GetInt("page"), Preferences.GetFloat("size"), Preferences.GetString("day")));
        Assert.False(Preferences.Has("gone"));
    }

    [Fact]
    public void They_are_written_a_few_seconds_after_a_change()
    {
        Preferences.SetInt("page", 1);
        GameLoop.Step(1);
        Preferences.SetInt("page", 2);
        GameLoop.Step(1);
        Assert.False(System.IO.File.Exists(File));

        GameLoop.Step(1);
        Assert.True(GameLoop.StepUntil(() => System.IO.File.Exists(File), frameSeconds: 0));
        DataFiles.Open(folder);
        Assert.Equal(2, Preferences.GetInt("page"));
    }

    [Fact]
    public void A_damaged_file_is_kept_aside()
    {
        System.IO.File.WriteAllText(File, "{\"page\":");
        DataFiles.Open(folder);
        Preferences.SetInt("page", 3);
        Preferences.Flush();

        Assert.Equal("{\"page\":", System.IO.File.ReadAllText(Path.Combine(folder, "damaged-preferences.json")));
        DataFiles.Open(folder);
        Assert.Equal(3, Preferences.GetInt("page"));
    }
}
