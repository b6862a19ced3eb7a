using System.Diagnostics;
using System.Numerics;
using System.Runtime;
using Engine;
using Engine.Desktop;
using Game;
using Protocol;

namespace Benchmarks;

/// <summary>
/// Measures the longest frames of fights in the real game, without drawing. The first fight is a normal one, in which much code runs for the first time. Then
/// the hero fights 30 enemies with each weapon, with all of its talents, two pets and a relic.
/// </summary>
internal static partial class Fight
{
    private const int Loading = 30, Second = 60, Crowd = 30;

    /// <summary>Maximum milliseconds of work per frame. Players don't notice a single frame of this length.</summary>
    private const double MaxWork = 33;

    private static PlayerController Hero => ST.GameplayManager.player;

    public static int Run()
    {
        long began = Stopwatch.GetTimestamp();
        Workbench.Open();
        Scene.AddNow("EnemyTest");
        Play(Loading);
        // The game also does this behind its loading screen.
        MemoryTrimmer.GiveBack();
        Console.WriteLine($"the scene has loaded after {Stopwatch.GetElapsedTime(began).TotalMilliseconds:F0} ms");
        bool isGood = Measure("the first fight", 30 * Second);

        var ground = Scene.FindFirst<TestGround>()!;
        foreach (string item in (string[])["Ignito", "MrMittens", "Ragecore"])
            ground.EquipEternal(item);
        foreach (string weapon in (string[])["IronGreatsword", "IronSwordShield", "IronBlades", "WoodenBow", "BronzeRifle", "IronScythe", "WoodenStaff",
            "CrudeOrb", "BronzeDualPistol"])
        {
            ground.EquipEternal(weapon);
            Play(2 * Second);
            ground.LearnAllTalents();
            SurroundHero();
            isGood &= Measure(weapon, 10 * Second);
        }
        return isGood ? 0 : 1;
    }

    private static void Play(int frames)
    {
        for (int i = 0; i < frames; i++)
            GameLoop.Step(1 / 60.0);
    }

    /// <summary>Surrounds the hero with enemies that he can't kill.</summary>
    private static void SurroundHero()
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
        // Enemies calculate their stats one after another, so keep changing them for a while.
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
        Console.WriteLine($"{name,-16} {times[frames / 2]:F2} ms and {allocated / frames} bytes a frame; longest: {longest:F0} ms of work (at most {MaxWork}), "
            + $"{compiled} methods compiled, {times[^1]:F0} ms of real time");
        return longest <= MaxWork;
    }
}
