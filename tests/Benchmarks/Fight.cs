using System.Diagnostics;
using System.Numerics;
using System.Runtime;
using Engine;
using Engine.Desktop;
using Game;
using Protocol;

namespace Benchmarks;

/// <summary>
/// The real game without its picture. First from the first enemy on: cold code, first wounds, first deaths. Then the most that a fight can hold: with each
/// weapon all talents of its tree, two pets and a relic, among thirty enemies. No frame may make it stumble.
/// </summary>
internal static partial class Fight
{
    private const int Loading = 30, Second = 60, Crowd = 30;

    /// <summary>Milliseconds that nobody notices once in a while.</summary>
    private const double Most = 33;

    private static PlayerController Hero => ST.GameplayManager.player;

    public static int Run()
    {
        long began = Stopwatch.GetTimestamp();
        Workbench.Open();
        Scene.AddNow("EnemyTest");
        Play(Loading);
        MemoryTrimmer.GiveBack();     // as under the game's loading screen
        Console.WriteLine($"the scene stands after {Stopwatch.GetElapsedTime(began).TotalMilliseconds:F0} ms");
        bool isGood = Measure("the first fight", 30 * Second);

        var ground = Scene.FindFirst<TestGround>()!;
        foreach (string worn in (string[])["Ignito", "MrMittens", "Ragecore"])
            ground.Wear(worn);
        foreach (string weapon in (string[])["IronGreatsword", "IronSwordShield", "IronBlades", "WoodenBow", "BronzeRifle", "IronScythe", "WoodenStaff",
            "CrudeOrb", "BronzeDualPistol"])
        {
            ground.Wear(weapon);
            Play(2 * Second);
            ground.LearnAllTalents();
            Gather();
            isGood &= Measure(weapon, 10 * Second);
        }
        return isGood ? 0 : 1;
    }

    private static void Play(int frames)
    {
        for (int i = 0; i < frames; i++)
            GameLoop.Step(1 / 60.0);
    }

    /// <summary>Enemies all around him, whom he does not kill.</summary>
    private static void Gather()
    {
        foreach (var enemy in ST.EnemyManager.activeEnemies.ToList())
            enemy.Object.DestroyNow();
        ST.EnemyManager.activeEnemies.Clear();
        for (int i = 0; i < Crowd; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Crowd);
            ST.EnemyManager.InstantiateEnemy(
                i % 2 == 0 ? EnemyType.Wolf : EnemyType.Werewolf, Hero.Transform.Position + new Vector3(sin, 0, cos) * (4 + i % 3 * 2), Quaternion.Identity,
                ST.WorldManager.world, 3);
        }
        // They find out their strength one after the other.
        for (int i = 0; i < Second / 2; i++)
        {
            Play(1);
            foreach (var enemy in ST.EnemyManager.activeEnemies)
            {
                enemy.stats.SetStat(Stat.MaxHp, 1e25f);
                enemy.stats.SetStat(Stat.CurrentHp, 1e25f);
            }
        }
    }

    private static bool Measure(string name, int frames, Action? meanwhile = null)
    {
        var (times, works) = (new List<double>(frames), new List<double>(frames));
        double longest = 0;
        long compiled = 0;
        long allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < frames; i++)
        {
            meanwhile?.Invoke();
            long start = Stopwatch.GetTimestamp();
            double before = ThreadClock.Worked();
            long compiledBefore = JitInfo.GetCompiledMethodCount(currentThread: true);
            GameLoop.Step(1 / 60.0);
            works.Add(ThreadClock.Worked() - before);
            if (works[^1] > longest)
                (longest, compiled) = (works[^1], JitInfo.GetCompiledMethodCount(currentThread: true) - compiledBefore);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        long allocated = GC.GetAllocatedBytesForCurrentThread() - allocatedBefore;
        times.Sort();
        Console.WriteLine($"{name,-16} {times[frames / 2]:F2} ms and {allocated / frames} bytes a frame, the longest {longest:F0} ms of work (at most {Most}), "
            + $"{compiled} methods compiled in it, {times[^1]:F0} by the clock");
        return longest <= Most;
    }
}
