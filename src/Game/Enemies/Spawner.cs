using System.Numerics;

namespace Game;

/// <summary>Creates the enemies at one place in the world, and respawns them. The save contains the number of dead enemies.</summary>
public partial class Spawner : Component, IMapPoi
{
    private const float saveDataTimer = 1;
    private const int PlacingTries = 10;

    /// <summary>Squared distance between two enemies of a pack at which they have enough space.</summary>
    private const float EnoughSpace = 3 * 3;

    /// <summary>Respawn time in seconds above which a death is saved on the server immediately.</summary>
    private const float LongRespawn = 180;

    /// <summary>Factor for the respawn time if the player is inactive.</summary>
    private const float IdleFactor = 3;

    private const int MaxLevel = 50000;

    /// <summary>Identifies the spawner in its scene and in the save. Must never change.</summary>
    public string uniqueID = "";

    public bool ignoreSaveData;

    /// <summary>Whether practice dummies from this spawner count as bosses.</summary>
    public bool isBossDummy;

    public SpawnerType spawnerType;
    public List<SpawnerDetail> spawnerList = [];

    /// <summary>One record for each entry of <see cref="spawnerList"/>. Only saved while an enemy is dead.</summary>
    [NotAuthored] public List<SpawnerData>? spawnerSaveData;

    /// <summary>Shows the time until the respawn. Null if the template has no label.</summary>
    [NotAuthored] public WorldLabel? infoText;

    [NotAuthored] public bool isFirstUpdateTick = true;

    private float saveDataTimerCounter;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    /// <summary>Enemies of one type that belong to the spawner.</summary>
    public sealed class SpawnerDetail
    {
        public EnemyType enemyType;
        public int count = 6;

        /// <summary>Width of the area in which the enemies appear and roam.</summary>
        public float range = 5;

        /// <summary>Seconds between the first death and the respawn of all dead enemies.</summary>
        public float respawnTimer = 10;

        public int level = 1;

        /// <summary>Whether a countdown above the spawner shows the time until the respawn.</summary>
        public bool shouldShowTimerInfo;

        /// <summary>Whether the enemies respawn at midnight instead of after <see cref="respawnTimer"/>.</summary>
        public bool dailySpawn;
    }

    private string SaveKey => $"{Scene.ActiveKey}_Spwnr_{uniqueID}";

    protected override void Created()
    {
        if (!ST.WorldManager.Alive())
        {
            // The scene is only being viewed, without a running game.
            Enabled = false;
            return;
        }
        ST.WorldManager.AddSpawner(this);
        // Remove the marker that shows content authors where the spawner is.
        GetInChildren<SpriteRenderer>()?.Object.Destroy();
        infoText = GetInChildren<WorldLabel>();
        if (infoText is not null)
            infoText.Text = "";
        ShowTimer(false);
        LoadSpawnerData();
    }

    protected override void FirstFrame() => RegisterPoi();

    protected override void Destroyed() => ST.WorldManager.OrNull()?.RemoveSpawner(this);

    protected override void Frame()
    {
        var hub = ST.GameplayManager;
        if (ST.IsSceneTransitioning || !hub.IsInGame() || !hub.player.Alive()
            || Vector3.DistanceSquared(hub.player.Transform.Position, Transform.Position) > EnemyManager.disableEnemiesDistance)
            return;
        if (Time.Scale == 0 || hub.player.disabledByUi)
            PostponeRespawns(Time.RealStep);
        saveDataTimerCounter += Time.Step;
        if (saveDataTimerCounter < saveDataTimer)
            return;
        saveDataTimerCounter = 0;
        if (spawnerSaveData is null)
        {
            Log.Error("SpawnerSaveData is null. Loading...");
            LoadSpawnerData();
        }
        if (spawnerSaveData!.Count == 0)
            return;
        foreach (var record in spawnerSaveData)
            if (EntryOf(record.enemyType) is { } entry)
                UpdateEntry(entry, record);
        isFirstUpdateTick = false;
        SaveSpawnerData();
    }

    /// <summary>
    /// Postpones respawns while the game is stopped or a window disables the hero. Otherwise players who read something during a fight would find the dead
    /// enemies alive again.
    /// </summary>
    private void PostponeRespawns(float seconds)
    {
        foreach (var record in spawnerSaveData ?? [])
            if (record.deadCount != 0 && record.onCooldown && EntryOf(record.enemyType) is { dailySpawn: false, respawnTimer: <= LongRespawn })
                record.cooldownEndTime = DateTime.FromBinary(record.cooldownEndTime).AddSeconds(seconds).ToBinary();
    }

    /// <summary>Spawns the living enemies at the first update, and respawns the dead ones when their time is over.</summary>
    private void UpdateEntry(SpawnerDetail entry, SpawnerData record)
    {
        if (isFirstUpdateTick)
            SpawnEnemies(entry.count - record.deadCount, entry, record, resetDeadCount: false);
        if (record.deadCount != 0)
        {
            double remaining = (DateTime.FromBinary(record.cooldownEndTime) - ZavikTimeManager.ServerTime).TotalSeconds;
            // Don't show the countdown until the victory scene is over.
            if (entry.shouldShowTimerInfo && !ST.GameplayManager.specialBossEffectIsActive)
            {
                ShowTimer(true);
                if (infoText.Alive())
                    infoText.Text = ST.FormatSeconds((int)remaining);
            }
            if (remaining <= 0)
                SpawnEnemies(record.deadCount, entry, record, resetDeadCount: true);
        }
        if (record.deadCount == 0 && entry.shouldShowTimerInfo)
            ShowTimer(false);
    }

    private void SpawnEnemies(int count, SpawnerDetail entry, SpawnerData record, bool resetDeadCount)
    {
        if (count <= 0)
            return;
        for (int i = 0; i < count; i++)
        {
            var enemy = SpawnEnemy(entry);
            Action handler = null!;
            handler = () => HandleDeath(record, enemy, handler, entry.dailySpawn, entry.respawnTimer);
            enemy.OnDeath += handler;
        }
        if (resetDeadCount)
        {
            record.deadCount = 0;
            ShowTimer(false);
        }
        SaveSpawnerData();
    }

    private Enemy SpawnEnemy(SpawnerDetail entry)
    {
        var rotation = entry.count == 1 ? Transform.Rotation : Rotations.FromEuler(0, Rng.Whole(0, 359), 0);
        var enemy = ST.EnemyManager.InstantiateEnemy(entry.enemyType, FindPosition(entry.range), rotation, Transform, entry.level);
        if (isBossDummy && enemy.type == EnemyType.PracticeDummy)
        {
            enemy.genericType = EnemyGenericType.BossMob;
            if (enemy.col is CapsuleCollider capsule)
            {
                capsule.Radius = 1;
                capsule.Height = 3;
            }
            enemy.hitboxRadius = 6;
        }
        if (enemy.genericType == EnemyGenericType.NormalMob)
            enemy.level = Math.Clamp(enemy.level + Rng.Whole(-1, 1), 1, MaxLevel);
        enemy.spawner = this;
        return enemy;
    }

    /// <summary>Returns free ground near the spawner, or the spawner's own position if there is none.</summary>
    private Vector3 FindPosition(float range)
    {
        return FindSpace(FreeGround, enemy: null) ?? Transform.Position;

        Vector3? FreeGround()
        {
            var offset = Rng.InDisc() * range / 2;
            var above = Transform.Position + new Vector3(offset.X, 2, offset.Y);
            return !Physics.CheckSphere(above - Vector3.UnitY, 0.25f, ST.notValidSpawnPosMask)
                && Physics.RayCast(above, -Vector3.UnitY, out var hit, 60, ST.sightBlockMask) && hit.Layer is Layer.Ground or Layer.Climbable
                ? hit.Point
                : null;
        }
    }

    /// <summary>
    /// Returns the first of several random positions that is far enough from the rest of the pack. If none is, it returns the best one, or null if
    /// <paramref name="draw"/> finds none at all. Without this, the enemies would crowd together.
    /// </summary>
    private Vector3? FindSpace(Func<Vector3?> draw, Enemy? enemy)
    {
        Vector3? best = null;
        float bestSpace = -1;
        for (int i = 0; i < PlacingTries && bestSpace < EnoughSpace; i++)
            if (draw() is { } position && SpaceAt(position, enemy) is var space && space > bestSpace)
            {
                best = position;
                bestSpace = space;
            }
        return best;
    }

    private float SpaceAt(Vector3 position, Enemy? enemy)
    {
        float space = float.MaxValue;
        foreach (var other in ST.EnemyManager.activeEnemies)
            if (other != enemy && other.spawner == this)
            {
                space = MathF.Min(space, Vector3.DistanceSquared(other.Transform.Position, position));
                if (other.state == EnemyState.Roaming && other.pathfinder.Alive())
                    space = MathF.Min(space, Vector3.DistanceSquared(other.pathfinder.Destination, position));
            }
        return space;
    }

    private void HandleDeath(SpawnerData record, Enemy enemy, Action handler, bool dailySpawn, float respawnTimer)
    {
        record.deadCount++;
        enemy.OnDeath -= handler;
        // A countdown is already running. All dead enemies respawn when it ends.
        if (record.onCooldown)
            return;
        if (dailySpawn)
        {
            record.cooldownEndTime = ZavikTimeManager.ServerTime.Date.AddDays(1).ToBinary();
            SaveSpawnerData();
            ST.SaveManager.ForcedRemoteAndLocalSave();
            return;
        }
        if (respawnTimer > 0)
        {
            if (ST.GameplayManager.afkController.OrNull()?.isPlayerAfk == true)
                respawnTimer *= IdleFactor;
            record.cooldownEndTime = ZavikTimeManager.ServerTime.AddSeconds(respawnTimer).ToBinary();
        }
        SaveSpawnerData();
        if (respawnTimer > LongRespawn)
            ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Makes a boss respawn immediately. Used for quests, because the hero may have defeated the boss before the quest started.</summary>
    internal void BringBack(EnemyType type)
    {
        if (spawnerType == SpawnerType.Boss && spawnerSaveData?.Find(record => record.enemyType == type && record.onCooldown) is { } record)
            record.cooldownEndTime = ZavikTimeManager.ServerTime.ToBinary();
    }

    private void ShowTimer(bool show)
    {
        if (infoText.Alive())
            infoText.Object.Active = show;
    }

    private void LoadSpawnerData()
    {
        if (!ignoreSaveData && ST.SaveManager.playerWorldData.Spawners.TryGetValue(SaveKey, out var saved))
            spawnerSaveData = saved;
        else
            spawnerSaveData = [.. spawnerList.Select(entry => new SpawnerData { enemyType = entry.enemyType })];
    }

    /// <summary>Saves the records if any enemy is dead. Otherwise removes them from the save.</summary>
    private void SaveSpawnerData()
    {
        if (ignoreSaveData)
            return;
        var saved = ST.SaveManager.playerWorldData.Spawners;
        if (spawnerSaveData!.Exists(record => record.deadCount >= 1))
            saved[SaveKey] = spawnerSaveData;
        else
            saved.Remove(SaveKey);
    }

    private SpawnerDetail? EntryOf(EnemyType type) => spawnerList.Find(entry => entry.enemyType == type);

    /// <summary>Returns half the width of the square in which enemies of a type roam.</summary>
    public float GetSpawnRange(EnemyType type) => EntryOf(type)!.range / 2;

    /// <summary>Returns a position to which a roaming enemy can walk next.</summary>
    public Vector3 GetPositionFor(Enemy enemy)
    {
        float half = GetSpawnRange(enemy.type);
        return FindSpace(() => Transform.Position + new Vector3(Rng.Between(-half, half), 0, Rng.Between(-half, half)), enemy)!.Value;
    }

    /// <summary>Returns the server time at which a boss respawns, as a binary <see cref="DateTime"/>.</summary>
    public long GetBossRespawnDate(EnemyType type) => spawnerSaveData!.Find(record => record.enemyType == type)!.cooldownEndTime;

    public bool AnyEnemyAlive(EnemyType wantedType)
    {
        for (int i = 0; i < Math.Min(spawnerList.Count, spawnerSaveData?.Count ?? 0); i++)
            if (spawnerList[i].enemyType == wantedType && spawnerSaveData![i].enemyType == wantedType)
                return spawnerList[i].count - spawnerSaveData[i].deadCount > 0;
        return false;
    }

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi()
    {
        if (spawnerType != SpawnerType.Regular)
            ST.MapManager.RegisterPoi(this, spawnerType switch
            {
                SpawnerType.Boss => MapPoiType.Boss,
                SpawnerType.LootGoblin => MapPoiType.LootGoblinSpawnPoint,
                _ => MapPoiType.TargetDummy,
            });
    }

    public PoiStatus? GetPoiStatus()
    {
        if (spawnerType is not (SpawnerType.Boss or SpawnerType.LootGoblin) || spawnerList.Count == 0 || spawnerSaveData is not [var record, ..])
            return null;
        // When the time is over, the enemy counts as alive, because it respawns as soon as the hero comes close.
        bool isDepleted = record.deadCount != 0 && record.onCooldown;
        int timeLeft = isDepleted ? (int)(DateTime.FromBinary(record.cooldownEndTime) - ZavikTimeManager.ServerTime).TotalSeconds : 0;
        return new(isDepleted, timeLeft, EnemyManager.GetEnemyName(spawnerType == SpawnerType.Boss ? spawnerList[0].enemyType : EnemyType.LootGoblin, 1));
    }
}
