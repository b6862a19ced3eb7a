using Engine;
using Engine.Desktop;
using Game;
using Protocol;
using static Protocol.EternalRiftTemporaryUpgrade;

namespace Benchmarks;

internal static partial class Fight
{
    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    /// <summary>Measures a fight in the rift, with 60 enemies at any time and six temporary abilities at their highest level.</summary>
    public static int RunInRift()
    {
        const int enemyCount = 60;
        Workbench.Open();
        Scene.AddNow("RiftTest");
        Play(Loading);
        var ground = Scene.FindFirst<RiftGround>()!;
        ground.Enter(35);
        TestInput.WaitUntil(() => Scene.FindFirst<EternalRiftStartingUiController>() is not null);
        TestInput.Wait(1);
        TestInput.Click("ReadyButton");
        TestInput.WaitUntil(() => Rift.canExit);
        MemoryTrimmer.GiveBack();
        Rift.isAutoSelectingUpgrades = true;
        // The hero gets one ability after another, as in a normal run.
        var coming = new Queue<EternalRiftTemporaryUpgrade>([Doomball, Orbitol, Bladesurge, Fireball, Flamethrower, Crashling]);
        return Measure("a full rift", 30 * Second, Refill) ? 0 : 1;

        void Refill()
        {
            if (Time.Frame % Second == 0 && coming.TryDequeue(out var upgrade))
                ground.Choose(upgrade);
            if (Time.Frame % Second == 0 && enemyCount - ST.EnemyManager.GetActiveEnemyCount() is > 0 and var missing)
                Rift.waveSpawner.SpawnWave(new()
                {
                    enemyType = EternalRiftEnemyClass.NormalMelee,
                    shape = EternalRiftController.WavePreset.RandomInsideCircleAroundPlayer,
                    amount = missing,
                    spacing = 1,
                });
        }
    }
}
