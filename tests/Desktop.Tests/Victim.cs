using System.Globalization;

namespace Desktop.Tests;

/// <summary>A player who earns and saves all the time, in a process of its own: it is there to be killed.</summary>
internal static class Victim
{
    /// <summary>Writes what the save held, then what was earned at which second.</summary>
    public static void Main(string[] arguments)
    {
        Log.Written += (_, text) => Console.WriteLine(text);
        using var player = new Player(arguments[0]);
        Player.SignIn();
        var progress = RootManager.saveManager.playerProgressData;
        Console.WriteLine($"Found {progress.GetStatistics(Statistics.ItemForged)}");
        while (true)
        {
            progress.ProgressStatistics(Statistics.ItemForged, 1);
            RootManager.saveManager.SavePlayerProgressData();
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"Earned {progress.GetStatistics(Statistics.ItemForged)} {Time.RealNow}"));
            TestInput.Step();
            Thread.Sleep(1);
        }
    }
}
