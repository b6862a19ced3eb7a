namespace Desktop.Tests;

public sealed class PlayTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("play").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_new_player_comes_into_the_world()
    {
        using var player = new Player(folder);
        Player.SignIn();
        Assert.Equal("", Player.Errors);
    }
}
