namespace Workshop;

/// <summary>
/// Starts a level of the rift directly, for tests:
/// <c>--view RiftTest --play "call Start Enter 35; call Start Choose Doomball; …"</c>.
/// </summary>
public sealed class RiftGround : Component
{
    private SceneObject? arena;

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    /// <summary>Starts the first floor of a level, with the island that belongs to it.</summary>
    public void Enter(int level) => Begin(level, heroic: false).Forget();

    public void EnterHeroic(int level) => Begin(level, heroic: true).Forget();

    /// <summary>Gives the hero all five levels of an upgrade. Also works for evolved upgrades.</summary>
    public void Choose(EternalRiftTemporaryUpgrade upgrade)
    {
        for (int i = 0; i < EternalRiftTemporaryAbilityController.maxLevel; i++)
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(upgrade, instant: false);
    }

    public void OfferUpgrades() => Rift.temporaryAbilityController.ShowTemporaryUpgradeSelection();

    /// <summary>Removes all upgrades.</summary>
    public void Forget() => Rift.temporaryAbilityController.BeginRun();

    /// <summary>Skips to the last wave of the last floor, which is the boss.</summary>
    public void GoToBoss()
    {
        var floors = Rift.levelLayout.floors;
        floors.RemoveRange(0, floors.Count - 1);
        floors[0].waves.RemoveRange(0, floors[0].waves.Count - 1);
        KillAll();
    }

    public void Vault(EternalRiftLevelEnvironment kind)
    {
        this.StopCall(EternalRiftWaveSpawner.Tag);
        DontDestroyOnLoad();
        Rift.BringVaultFloor(kind);
    }

    /// <summary>Keeps everything but the arena when the next scene loads. Otherwise the managers would be destroyed together with the test scene.</summary>
    private static void DontDestroyOnLoad()
    {
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads |= root.GetInChildren<EternalRiftArenaSetter>() is null;
    }

    public void KillAll()
    {
        foreach (var enemy in ST.EnemyManager.activeEnemies.ToArray())
            if (enemy is EnemyBoss boss)
                boss.DieInstantly();
            else if (enemy.Alive() && enemy.genericType != EnemyGenericType.Crate)
                ST.GameplayManager.player.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }

    private async Task Begin(int level, bool heroic)
    {
        arena.OrNull()?.DestroyNow();
        arena = Templates.Get("RiftArena")!.Instantiate();
        Templates.Get($"RiftIsland{Rift.GetLevelEnvironment(level)}")!.Instantiate(arena.Transform);
        // The island has just been created, so put the hero on its ground.
        Scene.FindFirst<TestGround>()!.StandAt(default);
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        Rift.activeRiftData = new() { heroicModeOn = heroic };
        Rift.SetUpForLevel(level);
        await Rift.LoadEternalRiftPrefabs();
        await ST.EnemyManager.LoadEnemyPrefabList(Rift.GetAllEnemiesForLevel(level));
        Rift.StartEternalRift(continueSession: false, startWithSpeedMode: false);
    }
}
