namespace Desktop.Tests;

public sealed class PlayTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("play").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_new_player_shapes_a_hero_and_lands()
    {
        using var player = new Player(folder);
        Player.SignIn();
        Player.Click("DoneButton");
        Player.Click("ConfirmButton");
        Player.Until("the hero has landed", () => RootManager.gameplayManager.gameState == GameState.InGame && RootManager.gameplayManager.player.isGrounded);
        Player.Wait(10);
        Assert.Equal("", Player.Errors);
    }
}
