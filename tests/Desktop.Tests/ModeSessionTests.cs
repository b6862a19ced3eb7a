using System.Numerics;

namespace Desktop.Tests;

/// <summary>Tests what happens if the player closes the game during a run that can't be continued.</summary>
public sealed class ModeSessionTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("modes").FullName;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static long SoulGems => ST.CurrencyManager.GetAmount(CurrencyType.SoulGem);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData(GameMode.Labyrinth, LimitedUseageContent.Labyrinth)]
    [InlineData(GameMode.BossTower, LimitedUseageContent.BossTower)]
    [InlineData(GameMode.ProvingGrounds, LimitedUseageContent.ProvingGroundsDailyEntries)]
    public void Interrupted_run_costs_one_entry_and_returns_hero_to_his_position(GameMode mode, LimitedUseageContent entryCounter)
    {
        Vector3 position;
        using (new Player(folder))
        {
            Player.StartAtQuest(35, 60);
            position = Hub.player.Transform.Position;
            Progress.provingGroundsData.lastCheckPoint = 40;
            Open(mode);
            Player.Wait(1);
            Player.Click("EnterButton");
            Player.Click("ReadyButton");
            Player.Wait(6);
            Assert.Equal((mode, 1), (Hub.gameMode, Progress.GetUsedLimit(entryCounter)));
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.ContinueGame();
            Assert.True(Vector3.Distance(position, Hub.player.Transform.Position) < 2, $"{Hub.player.Transform.Position} instead of {position}");
            Assert.Equal((GameMode.OpenWorld, 1), (Hub.gameMode, Progress.GetUsedLimit(entryCounter)));
            // The reward for the waves up to the checkpoint was given when the run started.
            Assert.Equal(mode == GameMode.ProvingGrounds ? 400 : 0, SoulGems);
            Assert.Equal("", Player.Errors);
        }
    }

    private static void Open(GameMode mode)
    {
        var ui = ST.UIManager;
        switch (mode)
        {
            case GameMode.Labyrinth:
                ui.OpenLabyrinthPanel();
                break;
            case GameMode.BossTower:
                ui.OpenTheTowerPanel();
                break;
            default:
                ui.OpenProvingGroundsPanel();
                break;
        }
    }
}
