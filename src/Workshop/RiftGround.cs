namespace Workshop;

/// <summary>
/// Lets one try a single floor of the rift without the way to it: <c>--view RiftTest --play "call Start Enter 35; call Start Choose Doomball; …"</c>.
/// </summary>
public sealed class RiftGround : Component
{
    private SceneObject? arena;

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    /// <summary>The first floor of a level, in its own place.</summary>
    public void Enter(int level) => Begin(level, false).Forget();

    public void EnterHeroic(int level) => Begin(level, true).Forget();

    /// <summary>Five levels of an upgrade, or an evolved one.</summary>
    public void Choose(EternalRiftTemporaryUpgrade upgrade)
    {
        for (int i = 0; i < EternalRiftTemporaryAbilityController.maxLevel; i++)
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(upgrade, false);
    }

    public void OfferUpgrades() => Rift.temporaryAbilityController.ShowTemporaryUpgradeSelection();

    /// <summary>All upgrades.</summary>
    public void Forget() => Rift.temporaryAbilityController.BeginRun();

    /// <summary>The last floor: its next group is the boss.</summary>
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

    /// <summary>A test scene's managers go with it otherwise.</summary>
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
        // Until now there was nothing under his feet.
        Scene.FindFirst<TestGround>()!.StandAt(default);
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        Rift.activeRiftData = new() { heroicModeOn = heroic };
        Rift.SetUpForLevel(level);
        await Rift.LoadEternalRiftPrefabs();
        await ST.EnemyManager.LoadEnemyPrefabList(Rift.GetAllEnemiesForLevel(level));
        Rift.StartEternalRift(false, false);
    }
}
