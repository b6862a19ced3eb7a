using System.Numerics;

namespace Game;

/// <summary>Determines the size of a pack and when it respawns.</summary>
public enum PackKind
{
    Normal,
    Shooters,
    Elites,

    /// <summary>A single loot goblin. It is shown on the map.</summary>
    LootGoblin,

    /// <summary>Enemies close to the goal of a quest. They notice the hero when he gets there or on his way back.</summary>
    Uninvited,
}

/// <summary>
/// Creates the packs of enemies in a region, with a row for each enemy type. Each pack gets level ground and a <see cref="Spawner"/>. The IDs of the spawners
/// in a row are consecutive.
/// <code>
/// &lt;Packs spawnerIds="w1_spawner_"&gt;
///   &lt;rows&gt;
///     &lt;Row first="60" enemy="Cactus" level="20" places="203 143, 238 142"/&gt;
///     &lt;Row first="69" enemy="ScorpionKing" kind="Elites" level="24" with="Scorpling" company="2" places="185 261"/&gt;
///   &lt;/rows&gt;
/// &lt;/Packs&gt;
/// </code>
/// </summary>
public sealed class Packs : Component, INeedsClearing
{
    /// <summary>Prefix of the spawner IDs, before the three-digit number. Saves contain these IDs, so never change or reuse one.</summary>
    public string spawnerIds = "";

    /// <summary>Width of the level ground for each pack.</summary>
    public float clearing = 17;

    /// <summary>Seconds between the first death in a normal pack and its respawn. Long enough for the player to look at the loot.</summary>
    private const float RespawnSeconds = 45;

    /// <summary>
    /// Width of the level ground for <see cref="PackKind.Uninvited"/> packs. They need less space, because they are next to the goal of a quest.
    /// </summary>
    private const float UninvitedClearing = 9;

    public List<Row> rows = [];

    IEnumerable<(Vector3 Position, float Width)> INeedsClearing.Clearings =>
        from row in rows from place in row.places select (PositionOf(place), row.kind == PackKind.Uninvited ? UninvitedClearing : clearing);

    protected override void Created()
    {
        // Copies of an initialized object already have their packs.
        if (Transform.ChildCount > 0)
            return;
        var template = Templates.Get("SpawnPoint")!;
        foreach (var row in rows)
            for (int i = 0; i < row.places.Length; i++)
            {
                var group = SceneObject.Create(row.enemy.ToString(), Transform);
                group.Active = false;
                group.Transform.Position = PositionOf(row.places[i]);
                var spawner = template.Instantiate(group.Transform).Get<Spawner>()!;
                spawner.uniqueID = $"{spawnerIds}{row.first + i:D3}";
                spawner.spawnerList = [.. row.Entries()];
                if (row.kind == PackKind.LootGoblin)
                    spawner.spawnerType = SpawnerType.LootGoblin;
                group.Active = true;
            }
    }

    private Vector3 PositionOf(Vector2 position) => Transform.Point(new(position.X, 0, position.Y));

    /// <summary>Packs with the same enemies.</summary>
    [Authored]
    public sealed class Row
    {
        public EnemyType enemy;
        public PackKind kind;
        public int level = 1;

        /// <summary>Number of enemies in an uninvited pack. For other packs, the kind determines it.</summary>
        public int count = 1;

        /// <summary>Type of the additional enemies in each pack, or null if there are none.</summary>
        public EnemyType? with;

        /// <summary>Number of additional enemies.</summary>
        public int company = 1;

        /// <summary>Whether a loot goblin respawns at midnight instead of after an hour.</summary>
        public bool daily;

        /// <summary>Number in the first spawner's ID. The others count up from there.</summary>
        public int first;

        /// <summary>Positions (x and z), relative to this object.</summary>
        public Vector2[] places = [];

        internal IEnumerable<Spawner.SpawnerDetail> Entries()
        {
            yield return Own();
            if (this.with is { } other)
                yield return new() { enemyType = other, count = company, range = 8, respawnTimer = RespawnSeconds, level = level };
        }

        private Spawner.SpawnerDetail Own() => kind switch
        {
            PackKind.Shooters => new() { enemyType = enemy, count = 4, range = 8, respawnTimer = RespawnSeconds, level = level },
            PackKind.Elites => new() { enemyType = enemy, count = 2, range = 6, respawnTimer = 60, level = level },
            PackKind.LootGoblin => new() { enemyType = enemy, count = 1, range = 4, respawnTimer = 3600, dailySpawn = daily, level = level },
            PackKind.Uninvited => new() { enemyType = enemy, count = count, range = 4, respawnTimer = 60, level = level },
            _ => new() { enemyType = enemy, count = 5, range = 8, respawnTimer = RespawnSeconds, level = level },
        };
    }
}
