using System.Diagnostics;
using System.Globalization;

namespace Desktop.Tests;

/// <summary>Starts the victim again and again, kills it at a moment given by chance, and notes what the next start misses.</summary>
internal sealed class KilledGame(string folder, Random random)
{
    /// <summary>The save is written every 15 seconds, and on its way for a moment.</summary>
    private const double MostSeconds = 15.5;

    private int expected;
    private int reported, kills;

    /// <summary>Where the last game ended.</summary>
    private string last = "nothing";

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
            game.Report(isWhole: kill % 10 == 0);
        }
        return game.Wrongs.Count;
    }

    /// <summary>During the first start, then after each step of each deed.</summary>
    public static int AllSteps(string folder, IEnumerable<string> deeds)
    {
        var game = new KilledGame(folder, new Random());
        for (int start = 0; start < 2; start++)
        {
            game.PlayUntilKilled(0);
            game.Report();
        }
        foreach (string deed in deeds)
        {
            for (int step = 1; game.PlayUntilKilled(0, deed, step); step++)
                game.Report();
            game.Report();
        }
        // What the last one misses.
        game.PlayUntilKilled(1_000);
        game.Report(isWhole: true);
        return game.Wrongs.Count;
    }

    private void Report(bool isWhole = false)
    {
        kills++;
        Console.WriteLine($"{DateTime.Now:T} {kills}: {last}");
        foreach (string wrong in Wrongs.Skip(reported))
            Console.WriteLine($"{kills}: {wrong}");
        reported = Wrongs.Count;
        if (isWhole)
            Console.WriteLine($"At most {MostLost:0.0} s lost; {string.Join(", ", Deeds.Select(static deed => $"{deed.Key} {deed.Value}"))}");
    }

    /// <param name="most">Milliseconds after the save was found; one game in five ends while it starts, and all do with 0.</param>
    /// <param name="wanted">What he shall do at once: he dies after the given step of it, counted from 1.</param>
    /// <returns>Whether there was such a step.</returns>
    public bool PlayUntilKilled(int most, string? wanted = null, int step = 0)
    {
        string[] arguments = wanted is null ? [typeof(Victim).Assembly.Location, folder] : [typeof(Victim).Assembly.Location, folder, "begins", wanted];
        using var game = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var killer = wanted is null && (most == 0 || random.Next(5) == 0) ? KillAfter(game, random.Next(200, 8_000)) : null;
        string deed = "start", before = last;
        int steps = 0;
        while (game.StandardOutput.ReadLine() is { } line)
        {
            switch (line.Split(' ', 2))
            {
                case ["Found", var found]:
                    Compare(int.Parse(found, CultureInfo.InvariantCulture));
                    if (wanted is null)
                        killer ??= KillAfter(game, random.Next(20, most));
                    break;
                case ["Earned", var rest] when rest.Split(' ') is [var count, { Length: > 0 } second]:
                    earned.Add((int.Parse(count, CultureInfo.InvariantCulture), double.Parse(second, CultureInfo.InvariantCulture)));
                    break;
                case ["Step", var counted]:
                    Count($"{counted} counted");
                    deed = counted;
                    if (wanted is null ? random.Next(2) == 0 : ++steps == step)
                        killer = Task.WhenAll(killer ?? Task.CompletedTask, KillAfter(game, random.Next(1_500)));
                    break;
                case ["Begins", var begun]:
                    deed = begun;
                    break;
                case ["Did", var done]:
                    deed = $"rest after {done}";
                    Count($"{done} done");
                    if (wanted is not null)
                        killer ??= KillAfter(game, 0);
                    break;
                case ["Gave", var reason]:
                    deed = reason;
                    Count(reason);
                    if (wanted is not null)
                        killer ??= KillAfter(game, 0);
                    break;
                case ["Wrong" or "Error", _]:
                    Wrongs.Add($"{line} ({before}; {deed})");
                    break;
            }
        }
        game.WaitForExit();
        killer?.Wait();
        if (game.ExitCode != 137)
            Wrongs.Add($"The game ended by itself, with {game.ExitCode}.");
        last = deed;
        return wanted is not null && steps >= step;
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
