using System.Diagnostics;
using System.Numerics;

namespace Desktop.Tests;

/// <summary>
/// Clicks random objects that a player could click, preferring those it has clicked least. Reports errors and situations in which the player is stuck.
/// </summary>
internal sealed class Monkey(Random random)
{
    /// <summary>
    /// Seconds without control of the hero after which the monkey only presses Escape. If that doesn't help for the same time, the player is stuck.
    /// </summary>
    private const double MaxSecondsStuck = 60;

    /// <summary>Buttons that end the game.</summary>
    private static readonly string[] excludedButtons = ["LogoutButton", "DeleteAccountButton", "ExitButton"];

    private readonly List<string> actions = [];
    private readonly Dictionary<string, int> clickCounts = [];
    private int errorCount;

    private static bool IsFree => ST.GameplayManager.player.OrNull() is { CanOperate: true } && Time.Scale > 0;

    /// <summary>Plays with the save in a folder. Returns 1 if there were errors, otherwise 0.</summary>
    public static int Play(string folder, double minutes, int seed)
    {
        var monkey = new Monkey(new(seed));
        Log.Written += (level, text) =>
        {
            if (level == LogLevel.Error)
                monkey.Report(text);
        };
        using var player = new Player(folder);
        Player.ContinueGame();
        double lastFree = Time.RealNow;
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalMinutes < minutes;)
        {
            monkey.DoSomething();
            if (IsFree)
                lastFree = Time.RealNow;
            else if (Time.RealNow - lastFree > MaxSecondsStuck)
            {
                monkey.PressEscape();
                lastFree = Time.RealNow;
            }
        }
        Console.WriteLine($"{monkey.clickCounts.Count} things clicked in {Time.RealNow / 60:0} minutes of play, {monkey.errorCount} errors");
        return monkey.errorCount > 0 ? 1 : 0;
    }

    private void Report(string error)
    {
        errorCount++;
        Console.WriteLine($"{error}\n    after {string.Join(", ", actions.TakeLast(30))}");
    }

    private void DoSomething()
    {
        try
        {
            switch (random.Next(24))
            {
                case 0:
                    Do("Escape", () => TestInput.Tap(Key.Escape));
                    break;
                case 1:
                    Do("drag", () => TestInput.Drag(RandomPosition(), RandomPosition()));
                    break;
                case 2 or 3:
                    Do("walk", () =>
                    {
                        TestInput.HoldStick(RandomPosition() / Screen.Size * 2 - Vector2.One);
                        Player.Wait(1 + 3 * random.NextDouble());
                        TestInput.HoldStick(Vector2.Zero);
                    });
                    break;
                default:
                    ClickSomething();
                    break;
            }
        }
        catch (InvalidOperationException)
        {
            // The object has moved or disappeared before the click.
        }
        Player.Wait(0.1 + (random.Next(4) == 0 ? 2 : 0.5) * random.NextDouble());
    }

    private void Do(string name, Action action)
    {
        actions.Add(name);
        action();
    }

    private void ClickSomething()
    {
        var targets = Scene.FindAll<Control>().Where(static control => control.Reacts).Select(static control => control.Object)
            .Where(static target => !excludedButtons.Contains(target.Name) && TestInput.PositionOf(target) is not null).GroupBy(NameOf).ToList();
        if (targets.Count == 0)
            return;
        int minClicks = targets.Min(group => clickCounts.GetValueOrDefault(group.Key));
        var rarelyClicked = targets.Where(group => clickCounts.GetValueOrDefault(group.Key) <= minClicks + 1).ToList();
        var chosen = random.Next(3) == 0 ? targets[random.Next(targets.Count)] : rarelyClicked[random.Next(rarelyClicked.Count)];
        clickCounts[chosen.Key] = clickCounts.GetValueOrDefault(chosen.Key) + 1;
        Do(chosen.Key, () => TestInput.Click(chosen.First()));
    }

    private void PressEscape()
    {
        for (int i = 0; i < MaxSecondsStuck && !IsFree; i++)
        {
            TestInput.Tap(Key.Escape);
            Player.Wait(1);
        }
        if (!IsFree)
            Report($"The player is stuck here. Time scale: {Time.Scale}.");
    }

    private Vector2 RandomPosition() => Screen.Size * new Vector2(random.NextSingle(), random.NextSingle());

    private static string NameOf(SceneObject target) => $"{target.Transform.Parent?.Parent?.Object.Name}/{target.Transform.Parent?.Object.Name}/{target.Name}";
}
