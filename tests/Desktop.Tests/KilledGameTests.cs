using System.Diagnostics;
using System.Globalization;

namespace Desktop.Tests;

public sealed class KilledGameTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("killed").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void However_often_the_program_is_killed_the_next_start_finds_all_but_the_last_seconds()
    {
        const double mostSeconds = 15;
        var random = new Random(4);
        int expected = 0;
        for (int kill = 0; kill < 5; kill++)
        {
            var (found, earned) = PlayUntilKilled(random.Next(20, 900));
            Assert.True(found >= expected, $"Start {kill + 1}: {expected} were earned in time, {found} are left.");
            double end = earned[^1].Second;
            expected = earned.LastOrDefault(e => e.Second < end - mostSeconds, (found, 0)).Count;
        }
    }

    private (int Found, List<(int Count, double Second)> Earned) PlayUntilKilled(int milliseconds)
    {
        using var game = Process.Start(new ProcessStartInfo("dotnet", [typeof(Victim).Assembly.Location, folder]) { RedirectStandardOutput = true })!;
        int? found = null;
        var earned = new List<(int, double)>();
        var clock = new Stopwatch();
        while (game.StandardOutput.ReadLine() is { } line)
        {
            if (line.Split(' ') is ["Found", var before])
            {
                found = int.Parse(before, CultureInfo.InvariantCulture);
                clock.Start();
            }
            else if (line.Split(' ') is ["Earned", var count, { Length: > 0 } second])
                earned.Add((int.Parse(count, CultureInfo.InvariantCulture), double.Parse(second, CultureInfo.InvariantCulture)));
            if (clock.ElapsedMilliseconds > milliseconds && !game.HasExited)
                game.Kill();
        }
        return (found ?? throw new InvalidOperationException("The game did not come to its save."), earned);
    }
}
