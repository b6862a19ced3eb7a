using System.Numerics;

namespace Game;

/// <summary>Fills a place of the world with enemies and brings them back. The save knows who is dead.</summary>
public partial class Spawner : Component, IMapPoi
{
    private const float saveDataTimer = 1;
    private const int PlacingTries = 10;

    /// <summary>Between two of a pack, squared.</summary>
    private const float EnoughRoom = 3 * 3;

    /// <summary>Whoever comes back later than this many seconds is worth a save on the server.</summary>
    private const float LongRespawn = 180;

    /// <summary>How many times longer an idle hero waits.</summary>
    private const float IdleDelay = 3;

    private const int HighestLevel = 50000;

    /// <summary>Within its scene; never changed, since saves hold it.</summary>
    public string uniqueID = "";

    public bool ignoreSaveData;

    /// <summary>Its practice dummies count as bosses.</summary>
    public bool isBossDummy;

    public SpawnerType spawnerType;
    public List<SpawnerDetail> spawnerList = [];

    /// <summary>One for each entry; the very list of the save while somebody is dead.</summary>
    [NotAuthored] public List<SpawnerData>? spawnerSaveData;

    /// <summary>Counts down to the return, if the template has such a label.</summary>
    [NotAuthored] public WorldLabel? infoText;

    [NotAuthored] public bool isFirstUpdateTick = true;

    private float saveDataTimerCounter;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    /// <summary>One kind of enemy at this place.</summary>
    public sealed class SpawnerDetail
    {
        public EnemyType enemyType;
        public int count = 6;

        /// <summary>Across.</summary>
        public float range = 5;

        /// <summary>Seconds.</summary>
        public float respawnTimer = 10;

        public int level = 1;

        /// <summary>Counts down above the place.</summary>
        public bool shouldShowTimerInfo;

        /// <summary>Back at midnight instead of after the time.</summary>
        public bool dailySpawn;
    }

    private string SaveKey => $"{Scene.ActiveKey}_Spwnr_{uniqueID}";

    protected override void Created()
    {
        if (!ST.WorldManager.Alive())
        {
            // Somebody only looks at the land.
            Enabled = false;
            return;
        }
        ST.WorldManager.AddSpawner(this);
        // The mark by which builders see the place.
        GetInChildren<SpriteRenderer>()?.Object.Destroy();
        infoText = GetInChildren<WorldLabel>();
        if (infoText is not null)
            infoText.Text = "";
        ShowTimer(false);
        LoadSpawnerData();
    }

    protected override void Started() => RegisterPoi();

    protected override void Destroyed() => ST.WorldManager.OrNull()?.RemoveSpawner(this);

    protected override void Frame()
    {
        var hub = ST.GameplayManager;
        if (ST.IsSceneTransitioning || !hub.IsInGame() || !hub.player.Alive()
            || Vector3.DistanceSquared(hub.player.Transform.Position, Transform.Position) > EnemyManager.disableEnemiesDistance)
            return;
        if (Time.Scale == 0 || hub.player.disabledByUi)
            LetThemLie(Time.RealStep);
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
                Tend(entry, record);
        isFirstUpdateTick = false;
        SaveSpawnerData();
    }

    /// <summary>Whoever reads in the middle of a fight must not find its dead around him again.</summary>
    private void LetThemLie(float seconds)
    {
        foreach (var record in spawnerSaveData ?? [])
            if (record.deadCount != 0 && record.onCooldown && EntryOf(record.enemyType) is { dailySpawn: false, respawnTimer: <= LongRespawn })
                record.cooldownEndTime = DateTime.FromBinary(record.cooldownEndTime).AddSeconds(seconds).ToBinary();
    }

    /// <summary>The living come at the first look, the dead when their time is over.</summary>
    private void Tend(SpawnerDetail entry, SpawnerData record)
    {
        if (isFirstUpdateTick)
            SpawnEnemies(entry.count - record.deadCount, entry, record, false);
        if (record.deadCount != 0)
        {
            double remaining = (DateTime.FromBinary(record.cooldownEndTime) - ZavikTimeManager.ServerTime).TotalSeconds;
            // The countdown is hidden while the boss's end is still being shown.
            if (entry.shouldShowTimerInfo && !ST.GameplayManager.specialBossEffectIsActive)
            {
                ShowTimer(true);
                if (infoText.Alive())
                    infoText.Text = ST.FormatSeconds((int)remaining);
            }
            if (remaining <= 0)
                SpawnEnemies(record.deadCount, entry, record, true);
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
        var enemy = ST.EnemyManager.InstantiateEnemy(entry.enemyType, FindPlace(entry.range), rotation, Transform, entry.level);
        if (isBossDummy && enemy.type == EnemyType.PracticeDummy)
        {
            enemy.genericType = EnemyGenericType.BossMob;
            if (enemy.col is CapsuleCollider capsule)
                (capsule.Radius, capsule.Height) = (1, 3);
            enemy.hitboxRadius = 6;
        }
        if (enemy.genericType == EnemyGenericType.NormalMob)
            enemy.level = Math.Clamp(enemy.level + Rng.Whole(-1, 1), 1, HighestLevel);
        enemy.spawner = this;
        return enemy;
    }

    /// <summary>Free ground around the spawner; its own place when there is none.</summary>
    private Vector3 FindPlace(float range)
    {
        return WithRoom(FreeGround, null) ?? Transform.Position;

        Vector3? FreeGround()
        {
            var aside = Rng.InDisc() * range / 2;
            var above = Transform.Position + new Vector3(aside.X, 2, aside.Y);
            return !Physics.CheckSphere(above - Vector3.UnitY, 0.25f, ST.notValidSpawnPosMask)
                && Physics.RayCast(above, -Vector3.UnitY, out var hit, 60, ST.sightBlockMask) && hit.Layer is Layer.Ground or Layer.Climbable
                ? hit.Point
                : null;
        }
    }

    /// <summary>The first of a few places that is far enough from the others of the pack, or else the best: they would stand in one heap.</summary>
    private Vector3? WithRoom(Func<Vector3?> draw, Enemy? who)
    {
        Vector3? best = null;
        float most = -1;
        for (int i = 0; i < PlacingTries && most < EnoughRoom; i++)
            if (draw() is { } place && RoomAt(place, who) is var room && room > most)
                (best, most) = (place, room);
        return best;
    }

    private float RoomAt(Vector3 place, Enemy? who)
    {
        float room = float.MaxValue;
        foreach (var other in ST.EnemyManager.activeEnemies)
            if (other != who && other.spawner == this)
                room = MathF.Min(room, Vector3.DistanceSquared(other.Transform.Position, place));
        return room;
    }

    private void HandleDeath(SpawnerData record, Enemy enemy, Action handler, bool dailySpawn, float respawnTimer)
    {
        record.deadCount++;
        enemy.OnDeath -= handler;
        // A countdown is running already, and brings all of them back together.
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
                respawnTimer *= IdleDelay;
            record.cooldownEndTime = ZavikTimeManager.ServerTime.AddSeconds(respawnTimer).ToBinary();
        }
        SaveSpawnerData();
        if (respawnTimer > LongRespawn)
            ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Who has beaten a boss before anybody asked for it need not wait hours until he can do so.</summary>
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

    // The save.

    private void LoadSpawnerData()
    {
        if (!ignoreSaveData && ST.SaveManager.playerWorldData.Spawners.TryGetValue(SaveKey, out var kept))
            spawnerSaveData = kept;
        else
            spawnerSaveData = [.. spawnerList.Select(entry => new SpawnerData { enemyType = entry.enemyType })];
    }

    /// <summary>Whoever lives needs no record.</summary>
    private void SaveSpawnerData()
    {
        if (ignoreSaveData)
            return;
        var kept = ST.SaveManager.playerWorldData.Spawners;
        if (spawnerSaveData!.Exists(record => record.deadCount >= 1))
            kept[SaveKey] = spawnerSaveData;
        else
            kept.Remove(SaveKey);
    }

    // What others ask.

    private SpawnerDetail? EntryOf(EnemyType type) => spawnerList.Find(entry => entry.enemyType == type);

    /// <summary>Half the width of the square in which a type roams.</summary>
    public float GetSpawnRange(EnemyType type) => EntryOf(type)!.range / 2;

    /// <summary>Where one of the pack may go next.</summary>
    public Vector3 GetPlaceFor(Enemy enemy)
    {
        float half = GetSpawnRange(enemy.type);
        return WithRoom(() => Transform.Position + new Vector3(Rng.Between(-half, half), 0, Rng.Between(-half, half)), enemy)!.Value;
    }

    /// <summary>A date with its kind, on the server's clock.</summary>
    public long GetBossRespawnDate(EnemyType type) => spawnerSaveData!.Find(record => record.enemyType == type)!.cooldownEndTime;

    public bool AnyEnemyAlive(EnemyType wantedType)
    {
        for (int i = 0; i < Math.Min(spawnerList.Count, spawnerSaveData?.Count ?? 0); i++)
            if (spawnerList[i].enemyType == wantedType && spawnerSaveData![i].enemyType == wantedType)
                return spawnerList[i].count - spawnerSaveData[i].deadCount > 0;
        return false;
    }

    // The map.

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
        // Whoever's time is over stands there when the hero comes.
        bool isDepleted = record.deadCount != 0 && record.onCooldown;
        int timeLeft = isDepleted ? (int)(DateTime.FromBinary(record.cooldownEndTime) - ZavikTimeManager.ServerTime).TotalSeconds : 0;
        return new(isDepleted, timeLeft, EnemyManager.GetEnemyName(spawnerType == SpawnerType.Boss ? spawnerList[0].enemyType : EnemyType.LootGoblin, 1));
    }
}
