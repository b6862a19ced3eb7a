namespace Desktop.Tests;

public sealed class KilledGameTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("killed").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Killed_game_loses_only_last_seconds_and_gives_nothing_twice()
    {
        var game = new KilledGame(folder, new Random(4));
        for (int kill = 0; kill < 5; kill++)
            game.PlayUntilKilled(3_000);
        Assert.Empty(game.Errors);
    }
}
