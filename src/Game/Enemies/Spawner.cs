namespace Game;

/// <summary>Fills a place of the world with enemies and brings them back. The save knows who is dead.</summary>
public partial class Spawner : Component, IMapPoi
{
    /// <summary>Within its scene; never changed, since saves hold it.</summary>
    public string uniqueID = "";

    public bool ignoreSaveData;

    /// <summary>Its practice dummies count as bosses.</summary>
    public bool isBossDummy;

    public SpawnerType spawnerType;
    public List<SpawnerDetail> spawnerList = [];

    /// <summary>One for each entry; the very list of the save while somebody is dead.</summary>
    [NotAuthored] public List<SpawnerData>? spawnerSaveData;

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

    public string GetPoiUid() => uniqueID;

    [NotBuilt]
    public void RegisterPoi() => NotBuilt.Report();

    [NotBuilt]
    public PoiStatus? GetPoiStatus()
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Half the width of the square in which a type roams.</summary>
    [NotBuilt]
    public float GetSpawnRange(EnemyType type)
    {
        NotBuilt.Report();
        return 0;
    }

    /// <summary>A date with its kind, on the server's clock.</summary>
    [NotBuilt]
    public long GetBossRespawnDate(EnemyType type)
    {
        NotBuilt.Report();
        return 0;
    }

    [NotBuilt]
    public bool AnyEnemyAlive(EnemyType wantedType)
    {
        NotBuilt.Report();
        return false;
    }
}
