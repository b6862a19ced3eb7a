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
        // What is still being written would miss its folder in the middle of another test.
        Preferences.Flush();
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
        // As a shell completes it.
        DataFiles.Open(folder + Path.DirectorySeparatorChar);

        Assert.Equal((2, 1f, "2026-01-01T00:00:00Z"), (Preferences.GetInt("page"), Preferences.GetFloat("size"), Preferences.GetString("day")));
        Assert.False(Preferences.Has("gone"));
    }

    [Fact]
    public void They_are_written_at_once_and_twice_a_second_at_most()
    {
        Preferences.SetInt("page", 1);
        Assert.True(GameLoop.StepUntil(() => Text.Contains(": 1"), frameSeconds: 0));

        Preferences.SetInt("page", 2);
        GameLoop.Step(0.3);
        Preferences.SetInt("page", 3);
        Assert.True(GameLoop.StepUntil(() => !Text.Contains(": 1"), frameSeconds: 0.1));
        Assert.Contains(": 3", Text);
    }

    [Theory]
    [InlineData("{\"page\":")]
    [InlineData("\0\0\0\0")]
    public void A_damaged_file_is_kept_aside_and_its_copy_read(string damaged)
    {
        Preferences.SetInt("page", 3);
        Preferences.Flush();
        System.IO.File.WriteAllText(File, damaged);
        DataFiles.Open(folder);

        Assert.Equal(damaged, System.IO.File.ReadAllText(Path.Combine(folder, "damaged-preferences.json")));
        Assert.Equal(3, Preferences.GetInt("page"));
    }

    [Fact]
    public void A_full_disk_is_told_until_something_could_be_written()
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
