using System.Collections;
using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// Vaults: occasional floors full of treasure, with a short time limit.
public partial class EternalRiftController
{
    private static readonly (int Weight, EnemyType Gold, EnemyType Dust)[] treasures =
    [
        (50, EnemyType.GoldCreatureSmall, EnemyType.DustCreatureSmall),
        (30, EnemyType.GoldCreatureMedium, EnemyType.DustCreatureMedium),
        (20, EnemyType.GoldCreatureLarge, EnemyType.DustCreatureLarge),
    ];

    /// <summary>Whether the hero is in a vault or on his way there. Stays true until he takes the stairs.</summary>
    [NotAuthored] public bool inVaultFloor;

    [NotAuthored] public bool vaultOnCooldown;

    private EnvironmentSetting environmentBeforeVault = new();
    private float vaultEnemySpawnTimer;
    private Routine? currentSpawnCoroutine;

    /// <summary>Raised when the time in the vault is over.</summary>
    private Event OnVaultFloorTimeUp = new();

    private bool IsOfGold => activeRiftData!.vault == EternalRiftLevelEnvironment.Gold;

    /// <summary>Not used by the game.</summary>
    public bool IsInVault() => inVaultFloor;

    /// <summary>Randomly starts a vault instead of the next floor. Returns whether a vault has started.</summary>
    internal bool ShouldEnterVault()
    {
        const LimitedUseageContent counter = LimitedUseageContent.EternalRiftVaultFloor;
        // Continue an interrupted vault. It has already been counted toward the daily limit.
        if (activeRiftData!.vaultSecondsLeft > 0)
        {
            BringVaultFloor(activeRiftData.vault);
            return true;
        }
        if (Hub.playerLevelController.playerLevel < EternalRiftSettings.Min_PlayerLevelFor_VaultFloor || vaultOnCooldown)
            return false;
        var progress = ST.SaveManager.playerProgressData;
        progress.AddOrUpdateLimit(counter, EternalRiftSettings.Max_VaultFloor_SpawnDaily, ResetType.IntervalInDailyMidnight, 0, 1);
        if (progress.GetUsedLimit(counter) >= EternalRiftSettings.Max_VaultFloor_SpawnDaily)
            return false;
        float roll = Rng.Value, dust = EternalRiftSettings.GetForgingDustVaultFloorChance(activeLevel);
        if (roll >= dust + EternalRiftSettings.GetGoldVaultFloorChance(activeLevel))
            return false;
        progress.UseLimit(counter);
        BringVaultFloor(roll < dust ? EternalRiftLevelEnvironment.ForgingDust : EternalRiftLevelEnvironment.Gold);
        vaultOnCooldown = true;
        this.CallAfter(() => vaultOnCooldown = false, EternalRiftSettings.minTimePassedSince_NextVaultFloor);
        return true;
    }

    /// <param name="type">Whether the vault contains gold or forging dust.</param>
    public void BringVaultFloor(EternalRiftLevelEnvironment type)
    {
        if (type is not (EternalRiftLevelEnvironment.Gold or EternalRiftLevelEnvironment.ForgingDust))
            throw new ArgumentOutOfRangeException(nameof(type), type, null);
        var run = activeRiftData!;
        // After an interruption, the run continues on the floor before the vault. The hero then enters the vault again for the remaining time.
        run.vault = type;
        run.isFloorCleared = false;
        if (run.vaultSecondsLeft <= 0)
        {
            run.vaultSecondsLeft = EternalRiftSettings.GetVaultFloorDuration(activeLevel);
            run.vaultCratesLeft = EternalRiftSettings.vaultFloorCrateCount;
            run.isVaultGoblinLeft = true;
        }
        inVaultFloor = true;
        Hub.affixController.ResetAffixes();
        environmentBeforeVault = levelEnvironmentSetting;
        levelEnvironmentSetting = GetEnvironmentSettingFor(type);
        waveSpawner.spawnedEnemies.Clear();
        ChangeFloor(levelEnvironmentSetting.scenes[0], () =>
        {
            UpdateHeader();
            ST.AudioManager.PlayMusic(levelEnvironmentSetting.musicKey);
        }, FillVault);
    }

    private void FillVault()
    {
        var run = activeRiftData!;
        int seconds = run.vaultSecondsLeft;
        for (int i = run.vaultCratesLeft; i > 0; i--)
        {
            var crate = (EnemyEternalRiftCrate)SpawnCrate()!;
            crate.SetPowerUpToSpawn(IsOfGold ? PowerUpType.GainGold : PowerUpType.ForgingDust);
            crate.OnDeath += () => run.vaultCratesLeft--;
        }
        SendTreasures();
        if (run.isVaultGoblinLeft)
            SpawnLootGoblin().OnDeath += () => run.isVaultGoblinLeft = false;
        isVaultTime = true;
        StartTimer(seconds, ST.Text("vault_floor_title"));
        OnVaultFloorTimeUp += EndVault;
        EternalRiftUpdateTick += UpdateVault;
        OnEternalRiftEnd += ForgetVault;
    }

    private void SendTreasures()
    {
        currentSpawnCoroutine?.Stop();
        currentSpawnCoroutine = Run(Send());
        vaultEnemySpawnTimer = 0;

        IEnumerator Send()
        {
            for (int remaining = Rng.Whole(3, 6); remaining > 0; remaining--)
            {
                SpawnTreasure();
                yield return Wait.Seconds(0.1);
            }
        }
    }

    private void SpawnTreasure()
    {
        if (floorTransitioning || Hero.disabledByUi)
            return;
        int roll = Rng.Index(treasures.Sum(static kind => kind.Weight)), next = 0;
        while (roll >= treasures[next].Weight)
            roll -= treasures[next++].Weight;
        var position = AnyPosition();
        var (_, gold, dust) = treasures[next];
        var creature = ST.EnemyManager.InstantiateEnemy(
            IsOfGold ? gold : dust, position, Quaternion.Identity, parent: null, waveSpawner.CalculateEnemyLevelAddition());
        EternalRiftWaveSpawner.ShowArrival("EnemyAppearVfx", position);
        waveSpawner.spawnedEnemies.Add(creature);
    }

    public Enemy SpawnLootGoblin()
    {
        const float range = 20, levelFactor = 1.2f;
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.LootGoblinAppearance);
        var position = Hero.Transform.Position + (Rng.InSphere() * range).Flat();
        var goblin = ST.EnemyManager.InstantiateEnemy(
            EnemyType.LootGoblin, gridGraph?.Nearest(position)?.Position ?? position, Quaternion.Identity, parent: null,
            (int)(Hub.playerLevelController.playerLevel * levelFactor), chanceToSpawnGoblin: false);
        Hub.pointerController.AddPointer(goblin.Transform, destroyOnReach: false, textAbove: EnemyManager.GetEnemyName(EnemyType.LootGoblin, 1));
        ST.AudioManager.PlaySound("GoblinSpawn");
        waveSpawner.spawnedEnemies.Add(goblin);
        return goblin;
    }

    private void UpdateVault()
    {
        vaultEnemySpawnTimer += Time.Step;
        if (vaultEnemySpawnTimer >= EternalRiftSettings.vaultFloorEnemySpawnInterval
            && waveSpawner.spawnedEnemies.Count < EternalRiftSettings.vaultFloorMaxEnemyCount)
            SendTreasures();
    }

    private void ForgetVault()
    {
        currentSpawnCoroutine?.Stop();
        OnVaultFloorTimeUp -= EndVault;
        EternalRiftUpdateTick -= UpdateVault;
        OnEternalRiftEnd -= ForgetVault;
        isVaultTime = false;
        activeRiftData!.vaultSecondsLeft = 0;
    }

    private void EndVault()
    {
        ForgetVault();
        UI.ShowAnimatedNotification(ST.Text("vault_floor_completed"), orange);
        foreach (var enemy in waveSpawner.spawnedEnemies.ToArray())
            if (enemy.Alive())
                enemy.DieInstantly();
        waveSpawner.spawnedEnemies.Clear();
        activeWaveExactAmountToKill = 0;
        ClearCrates();
        levelEnvironmentSetting = environmentBeforeVault;
        eternalRiftHeader.SetTimeVisible(heroicModeOn);
        ST.AudioManager.PlayMusic(levelEnvironmentSetting.musicKey);
        ShouldBringStairs();
    }
}
