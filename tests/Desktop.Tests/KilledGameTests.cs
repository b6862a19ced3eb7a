namespace Desktop.Tests;

public sealed class KilledGameTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("killed").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void However_often_the_program_is_killed_the_next_start_misses_only_the_last_seconds_and_nothing_comes_twice()
    {
        var game = new KilledGame(folder, new Random(4));
        for (int kill = 0; kill < 5; kill++)
            game.PlayUntilKilled(3_000);
        Assert.Empty(game.Wrongs);
    }
}
