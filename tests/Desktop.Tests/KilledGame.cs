using System.Diagnostics;
using System.Globalization;

namespace Desktop.Tests;

/// <summary>Starts the <see cref="Victim"/> again and again, kills it at random moments, and records what is missing at the next start.</summary>
internal sealed class KilledGame(string folder, Random random)
{
    /// <summary>Maximum number of seconds of play that may be lost when the game is killed. The game saves every 15 seconds, which takes a moment.</summary>
    private const double MaxLostSeconds = 15.5;

    /// <summary>Number of points in the save at the last start. Later saves must contain at least as many.</summary>
    private int expected;
    private int reported, kills;

    /// <summary>What the player was doing when the last game was killed.</summary>
    private string lastAction = "nothing";

    public List<string> Errors { get; } = [];

    public SortedDictionary<string, int> ActionCounts { get; } = [];

    public double LongestLoss { get; private set; }

    /// <summary>What the game has said about each action that it couldn't do.</summary>
    private readonly Dictionary<string, string> failures = [];

    /// <summary>Points that the player had at each time during the last game.</summary>
    private List<(int Count, double Second)> earned = [];

    /// <summary>Kills the game this many times, each time after at most this many seconds of play. Returns 1 if there were errors, otherwise 0.</summary>
    public static int KillRepeatedly(string folder, int kills, int maxSeconds)
    {
        var game = new KilledGame(folder, new Random());
        for (int kill = 1; kill <= kills; kill++)
        {
            game.PlayUntilKilled(maxSeconds * 1000);
            game.Report(withSummary: kill % 10 == 0);
        }
        // An action can fail now and then. If it always does, it hasn't been tested.
        var untested = game.failures.Where(failure => !game.ActionCounts.ContainsKey($"{failure.Key} done")).Select(static failure => failure.Value).ToList();
        untested.ForEach(Console.WriteLine);
        return game.Errors.Count + untested.Count > 0 ? 1 : 0;
    }

    /// <summary>Kills the game during its first two starts, then after each step of each action. Returns 1 if there were errors, otherwise 0.</summary>
    public static int KillAfterEachStep(string folder, IEnumerable<string> actions)
    {
        var game = new KilledGame(folder, new Random());
        for (int start = 0; start < 2; start++)
        {
            game.PlayUntilKilled(0);
            game.Report();
        }
        foreach (string action in actions)
        {
            for (int step = 1; game.PlayUntilKilled(0, action, step); step++)
                game.Report();
            game.Report();
        }
        // Start once more, to find out what is missing after the last kill.
        game.PlayUntilKilled(1_000);
        game.Report(withSummary: true);
        return game.Errors.Count > 0 ? 1 : 0;
    }

    private void Report(bool withSummary = false)
    {
        kills++;
        Console.WriteLine($"{DateTime.Now:T} {kills}: {lastAction}");
        foreach (string error in Errors.Skip(reported))
            Console.WriteLine($"{kills}: {error}");
        reported = Errors.Count;
        if (withSummary)
            Console.WriteLine($"At most {LongestLoss:0.0} s lost; {string.Join(", ", ActionCounts.Select(static action => $"{action.Key} {action.Value}"))}");
    }

    /// <param name="maxMilliseconds">
    /// Maximum time between the loading of the save and the kill. One in five games is killed earlier, while it starts. If this is 0, all games are. Has no
    /// effect if <paramref name="firstAction"/> is given.
    /// </param>
    /// <param name="firstAction">Action to perform first, or null for random actions. The game is killed after one of its steps.</param>
    /// <param name="step">Number of that step, starting with 1.</param>
    /// <returns>Whether the action has that step.</returns>
    public bool PlayUntilKilled(int maxMilliseconds, string? firstAction = null, int step = 0)
    {
        string[] arguments = firstAction is null
            ? [typeof(Victim).Assembly.Location, folder]
            : [typeof(Victim).Assembly.Location, folder, "begins", firstAction];
        using var game = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var killer = firstAction is null && (maxMilliseconds == 0 || random.Next(5) == 0) ? KillAfter(game, random.Next(200, 8_000)) : null;
        string action = "start", begun = "", before = lastAction;
        int steps = 0;
        while (game.StandardOutput.ReadLine() is { } line)
        {
            switch (line.Split(' ', 2))
            {
                case ["Found", var found]:
                    Compare(int.Parse(found, CultureInfo.InvariantCulture));
                    if (firstAction is null)
                        killer ??= KillAfter(game, random.Next(20, maxMilliseconds));
                    break;
                case ["Earned", var rest] when rest.Split(' ') is [var count, { Length: > 0 } second]:
                    earned.Add((int.Parse(count, CultureInfo.InvariantCulture), double.Parse(second, CultureInfo.InvariantCulture)));
                    break;
                case ["Step", var counted]:
                    Count($"{counted} counted");
                    action = counted;
                    if (firstAction is null ? random.Next(2) == 0 : ++steps == step)
                        killer = Task.WhenAll(killer ?? Task.CompletedTask, KillAfter(game, random.Next(1_500)));
                    break;
                case ["Begins", var name]:
                    action = begun = name;
                    break;
                case ["Did", var done]:
                    action = $"rest after {done}";
                    Count($"{done} done");
                    if (firstAction is not null)
                        killer ??= KillAfter(game, 0);
                    break;
                case ["Gave", var reason]:
                    action = reason;
                    Count(reason);
                    failures[begun] = line;
                    if (firstAction is not null)
                    {
                        Errors.Add(line);
                        killer ??= KillAfter(game, 0);
                    }
                    break;
                case ["Wrong" or "Error", _]:
                    Errors.Add($"{line} ({before}; {action})");
                    break;
            }
        }
        game.WaitForExit();
        killer?.Wait();
        if (game.ExitCode != 137)
            Errors.Add($"The game ended by itself, with {game.ExitCode}.");
        lastAction = action;
        return firstAction is not null && steps >= step;
    }

    private static Task KillAfter(Process game, int milliseconds) => Task.Run(async () =>
    {
        await Task.Delay(milliseconds);
        if (!game.HasExited)
            game.Kill();
    });

    private void Count(string what) => ActionCounts[what] = ActionCounts.GetValueOrDefault(what) + 1;

    /// <summary>Checks how many seconds of the last game are missing in the save.</summary>
    private void Compare(int found)
    {
        if (earned.Count > 0)
        {
            int saved = earned.FindLastIndex(entry => entry.Count <= found);
            double lost = earned[^1].Second - (saved < 0 ? earned[0].Second : earned[saved].Second);
            LongestLoss = Math.Max(LongestLoss, lost);
            if (lost > MaxLostSeconds)
                Errors.Add($"Wrong time: {lost:0.0} s are lost");
        }
        else if (found < expected)
            Errors.Add($"Wrong time: {expected} were earned, {found} are left");
        expected = found;
        earned = [];
    }
}
