using System.Numerics;

namespace Game;

/// <summary>How enemies of a pack live.</summary>
public enum PackKind
{
    Normal,
    Shooters,
    Elites,

    /// <summary>One alone, on the map.</summary>
    LootGoblin,

    /// <summary>Close to where a quest seems done: they see the hero there, or on his way back.</summary>
    Uninvited,
}

/// <summary>
/// The packs of a region, a line for each sort of enemy. Each gets a level clearing and a <see
/// cref="Spawner"/>, whose id counts up from the line's first number.
/// <code>
/// &lt;Packs spawnerIds="w1_spawner_"&gt;
///   &lt;rows&gt;
///     &lt;Cactus first="60" level="20" places="203 143, 238 142"/&gt;
///     &lt;ScorpionKing first="69" kind="Elites" level="24" with="Scorpling" company="2" places="185 261"/&gt;
///   &lt;/rows&gt;
/// &lt;/Packs&gt;
/// </code>
/// </summary>
public sealed class Packs : Component, INeedsClearing
{
    /// <summary>Before the number of three digits. Saves hold the whole: never change or reuse one.</summary>
    public string spawnerIds = "";

    public float clearing = 17;

    /// <summary>Seconds from the first of a pack's deaths until it is whole again: there is time to look at what they have left.</summary>
    private const float BackAfter = 45;

    /// <summary>Those who stand beside something need no more.</summary>
    private const float UninvitedClearing = 9;

    public List<Row> rows = [];

    IEnumerable<(Vector3 Place, float Width)> INeedsClearing.Clearings =>
        from row in rows from place in row.places select (PlaceOf(place), row.kind == PackKind.Uninvited ? UninvitedClearing : clearing);

    protected override void Created()
    {
        // A copy of a live one has them already.
        if (Transform.ChildCount > 0)
            return;
        var template = Templates.Get("SpawnPoint")!;
        foreach (var row in rows)
            for (int i = 0; i < row.places.Length; i++)
            {
                var group = SceneObject.Create(row.enemy.ToString(), Transform);
                group.Active = false;
                group.Transform.Position = PlaceOf(row.places[i]);
                var spawner = template.Instantiate(group.Transform).Get<Spawner>()!;
                spawner.uniqueID = $"{spawnerIds}{row.first + i:D3}";
                spawner.spawnerList = [.. row.Entries()];
                if (row.kind == PackKind.LootGoblin)
                    spawner.spawnerType = SpawnerType.LootGoblin;
                group.Active = true;
            }
    }

    private Vector3 PlaceOf(Vector2 place) => Transform.Point(new(place.X, 0, place.Y));

    /// <summary>Packs of one sort.</summary>
    [Authored]
    public sealed class Row
    {
        public EnemyType enemy;
        public PackKind kind;
        public int level = 1;

        /// <summary>How many come uninvited.</summary>
        public int count = 1;

        /// <summary>Who lives among them: a shooter between brawlers, helpers beside the strong.</summary>
        public EnemyType? with;

        public int company = 1;

        /// <summary>Back at midnight instead of after a while.</summary>
        public bool daily;

        /// <summary>The number of the first one's id.</summary>
        public int first;

        /// <summary>x z.</summary>
        public Vector2[] places = [];

        internal IEnumerable<Spawner.SpawnerDetail> Entries()
        {
            yield return Own();
            if (this.with is { } other)
                yield return new() { enemyType = other, count = company, range = 8, respawnTimer = BackAfter, level = level };
        }

        private Spawner.SpawnerDetail Own() => kind switch
        {
            PackKind.Shooters => new() { enemyType = enemy, count = 4, range = 8, respawnTimer = BackAfter, level = level },
            PackKind.Elites => new() { enemyType = enemy, count = 2, range = 6, respawnTimer = 60, level = level },
            PackKind.LootGoblin => new() { enemyType = enemy, count = 1, range = 4, respawnTimer = 3600, dailySpawn = daily, level = level },
            PackKind.Uninvited => new() { enemyType = enemy, count = count, range = 4, respawnTimer = 60, level = level },
            _ => new() { enemyType = enemy, count = 5, range = 8, respawnTimer = BackAfter, level = level },
        };
    }
}
