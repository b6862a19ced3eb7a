using System.Diagnostics;
using System.Numerics;

namespace Desktop.Tests;

/// <summary>
/// Touches by chance whatever a player could touch, first what it has touched least, and tells of errors and of places that nobody gets out of.
/// </summary>
internal sealed class Monkey(Random random)
{
    /// <summary>Seconds without a free hero after which he tries nothing but Escape, and then counts as stuck.</summary>
    private const double Patience = 60;

    /// <summary>Behind these the game ends.</summary>
    private static readonly string[] spared = ["LogoutButton", "DeleteAccountButton", "ExitButton"];

    private readonly List<string> deeds = [];
    private readonly Dictionary<string, int> touched = [];
    private int faults;

    private static bool IsFree => ST.GameplayManager.player.OrNull() is { CanOperate: true } && Time.Scale > 0;

    /// <summary>With a hero whose save lies in the folder.</summary>
    public static int Play(string folder, double minutes, int seed)
    {
        var monkey = new Monkey(new(seed));
        Log.Written += (level, text) =>
        {
            if (level == LogLevel.Error)
                monkey.Tell(text);
        };
        using var player = new Player(folder);
        Player.GoOn();
        double lastFree = Time.RealNow;
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalMinutes < minutes;)
        {
            monkey.DoSomething();
            if (IsFree)
                lastFree = Time.RealNow;
            else if (Time.RealNow - lastFree > Patience)
            {
                monkey.GetOut();
                lastFree = Time.RealNow;
            }
        }
        Console.WriteLine($"{monkey.touched.Count} things touched in {Time.RealNow / 60:0} minutes of play, {monkey.faults} faults");
        return monkey.faults > 0 ? 1 : 0;
    }

    private void Tell(string fault)
    {
        faults++;
        Console.WriteLine($"{fault}\n    after {string.Join(", ", deeds.TakeLast(30))}");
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
                    Do("drag", () => TestInput.Drag(AnyPlace(), AnyPlace()));
                    break;
                case 2 or 3:
                    Do("walk", () =>
                    {
                        TestInput.HoldStick(AnyPlace() / Screen.Size * 2 - Vector2.One);
                        Player.Wait(1 + 3 * random.NextDouble());
                        TestInput.HoldStick(Vector2.Zero);
                    });
                    break;
                default:
                    TouchSomething();
                    break;
            }
        }
        catch (InvalidOperationException)
        {
            // It has slipped away from under the finger.
        }
        Player.Wait(0.1 + (random.Next(4) == 0 ? 2 : 0.5) * random.NextDouble());
    }

    private void Do(string name, Action deed)
    {
        deeds.Add(name);
        deed();
    }

    private void TouchSomething()
    {
        var within = Scene.FindAll<Control>().Where(static control => control.Reacts).Select(static control => control.Object)
            .Where(static thing => !spared.Contains(thing.Name) && TestInput.PlaceOf(thing) is not null).GroupBy(NameOf).ToList();
        if (within.Count == 0)
            return;
        int least = within.Min(group => touched.GetValueOrDefault(group.Key));
        var news = within.Where(group => touched.GetValueOrDefault(group.Key) <= least + 1).ToList();
        var chosen = random.Next(3) == 0 ? within[random.Next(within.Count)] : news[random.Next(news.Count)];
        touched[chosen.Key] = touched.GetValueOrDefault(chosen.Key) + 1;
        Do(chosen.Key, () => TestInput.Click(chosen.First()));
    }

    private void GetOut()
    {
        for (int i = 0; i < Patience && !IsFree; i++)
        {
            TestInput.Tap(Key.Escape);
            Player.Wait(1);
        }
        if (!IsFree)
            Tell($"Nobody gets out of here; time runs at {Time.Scale}.");
    }

    private Vector2 AnyPlace() => Screen.Size * new Vector2(random.NextSingle(), random.NextSingle());

    private static string NameOf(SceneObject thing) => $"{thing.Transform.Parent?.Parent?.Object.Name}/{thing.Transform.Parent?.Object.Name}/{thing.Name}";
}
