using System.Numerics;

namespace Desktop.Tests;

/// <summary>Somebody closes the game in the middle of a run that cannot go on later: he is back at his place, and has paid once.</summary>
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
    public void A_run_that_was_cut_off_costs_one_entry_and_leaves_the_hero_where_he_was(GameMode mode, LimitedUseageContent entries)
    {
        Vector3 place;
        using (new Player(folder))
        {
            Player.BeginAt(35, 60);
            place = Hub.player.Transform.Position;
            Progress.provingGroundsData.lastCheckPoint = 40;
            Open(mode);
            Player.Wait(1);
            Player.Click("EnterButton");
            Player.Click("ReadyButton");
            Player.Wait(6);
            Assert.Equal((mode, 1), (Hub.gameMode, Progress.GetUsedLimit(entries)));
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.GoOn();
            Assert.True(Vector3.Distance(place, Hub.player.Transform.Position) < 2, $"{Hub.player.Transform.Position} instead of {place}");
            Assert.Equal((GameMode.OpenWorld, 1), (Hub.gameMode, Progress.GetUsedLimit(entries)));
            // The way to the checkpoint was paid at the start.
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
