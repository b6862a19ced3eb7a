using System.Diagnostics;
using System.Globalization;

namespace Desktop.Tests;

/// <summary>Starts the victim again and again, kills it at a moment given by chance, and notes what the next start misses.</summary>
internal sealed class KilledGame(string folder, Random random)
{
    /// <summary>The save is written every 15 seconds, and on its way for a moment.</summary>
    private const double MostSeconds = 15.5;

    private int expected;
    private int reported;

    public List<string> Wrongs { get; } = [];

    public SortedDictionary<string, int> Deeds { get; } = [];

    public double MostLost { get; private set; }

    private List<(int Count, double Second)> earned = [];

    public static int Series(string folder, int kills, int mostSeconds)
    {
        var game = new KilledGame(folder, new Random());
        for (int kill = 1; kill <= kills; kill++)
        {
            game.PlayUntilKilled(mostSeconds * 1000);
            foreach (string wrong in game.Wrongs.Skip(game.reported))
                Console.WriteLine($"Kill {kill}: {wrong}");
            game.reported = game.Wrongs.Count;
            if (kill % 10 == 0)
                Console.WriteLine($"{DateTime.Now:T} {kill} kills, at most {game.MostLost:0.0} s lost; "
                    + $"{string.Join(", ", game.Deeds.Select(static deed => $"{deed.Key} {deed.Value}"))}");
        }
        return game.Wrongs.Count;
    }

    /// <param name="most">Milliseconds after the save was found; one game in five ends while it starts.</param>
    public void PlayUntilKilled(int most)
    {
        using var game = Process.Start(new ProcessStartInfo("dotnet", [typeof(Victim).Assembly.Location, folder]) { RedirectStandardOutput = true })!;
        bool isStarted = !File.Exists(Path.Combine(folder, "born")) || random.Next(5) > 0;
        var killer = isStarted ? null : KillAfter(game, random.Next(200, 8_000));
        string deed = "start";
        while (game.StandardOutput.ReadLine() is { } line)
        {
            switch (line.Split(' ', 2))
            {
                case ["Found", var found]:
                    Compare(int.Parse(found, CultureInfo.InvariantCulture));
                    killer ??= KillAfter(game, random.Next(20, most));
                    break;
                case ["Earned", var rest] when rest.Split(' ') is [var count, { Length: > 0 } second]:
                    earned.Add((int.Parse(count, CultureInfo.InvariantCulture), double.Parse(second, CultureInfo.InvariantCulture)));
                    break;
                case ["Step", var step]:
                    Count($"{step} counted");
                    if (random.Next(2) == 0)
                        killer = Task.WhenAll(killer!, KillAfter(game, random.Next(1_500)));
                    break;
                case ["Begins", var begun]:
                    deed = begun;
                    break;
                case ["Did", var done]:
                    deed = "rest";
                    Count($"{done} done");
                    break;
                case ["Gave", var reason]:
                    deed = "rest";
                    Count($"{reason}");
                    break;
                case ["Wrong" or "Error", _]:
                    Wrongs.Add(line);
                    break;
            }
        }
        game.WaitForExit();
        killer?.Wait();
        if (game.ExitCode != 137)
            Wrongs.Add($"The game ended by itself, with {game.ExitCode}.");
        Count($"killed in {deed}");
    }

    private static Task KillAfter(Process game, int milliseconds) => Task.Run(async () =>
    {
        await Task.Delay(milliseconds);
        if (!game.HasExited)
            game.Kill();
    });

    private void Count(string what) => Deeds[what] = Deeds.GetValueOrDefault(what) + 1;

    /// <summary>How many seconds of the last game are missing.</summary>
    private void Compare(int found)
    {
        if (earned.Count > 0)
        {
            int last = earned.FindLastIndex(entry => entry.Count <= found);
            double lost = earned[^1].Second - (last < 0 ? earned[0].Second : earned[last].Second);
            MostLost = Math.Max(MostLost, lost);
            if (lost > MostSeconds)
                Wrongs.Add($"Wrong time: {lost:0.0} s are lost");
        }
        else if (found < expected)
            Wrongs.Add($"Wrong time: {expected} were earned, {found} are left");
        expected = found;
        earned = [];
    }
}
