using System.Numerics;

namespace Game;

/// <summary>
/// Creates the spawn points for resource nodes in a world. Each row holds the places of one profession. Their ids (<c>w1_mining_003</c>)
/// count up from <see cref="Row.first"/>. On land, the ground at each place is leveled and only low plants grow there.
/// <code>
/// &lt;GatheringPlaces world="1"&gt;&lt;rows&gt;
///   &lt;Row profession="Mining" once="Stone" first="1" places="32 -15, 34.5 -19"/&gt;
///   &lt;Row profession="Fishing" first="3" height="-1" places="-11 -79.4, 40 -75.6"/&gt;
/// &lt;/rows&gt;&lt;/GatheringPlaces&gt;
/// </code>
/// </summary>
public sealed class GatheringPlaces : Component, INeedsClearing
{
    public int world = 1;

    /// <summary>Diameter of the level ground at each place on land.</summary>
    public float clearing = 4;
    public List<Row> rows = [];

    IEnumerable<(Vector3 Position, float Width)> INeedsClearing.Clearings =>
        rows.Where(static row => row.height is null)
            .SelectMany(static row => row.places)
            .Select(position => (Transform.Point(new(position.X, 0, position.Y)), clearing));

    protected override void Created()
    {
        // Copies that are made while the game is running already contain the spawn points.
        if (Object.GetInChildren<ProfessionInteractSpawnPoint>() is not null)
            return;
        foreach (var row in rows)
            for (int i = 0; i < row.places.Length; i++)
            {
                string id = $"w{world}_{row.profession.ToString().ToLowerInvariant()}_{row.first + i:D3}";
                var place = SceneObject.Create(id, Transform);
                var at = Transform.Point(new(row.places[i].X, 0, row.places[i].Y));
                place.Transform.Position = at.WithY(row.height ?? Terrain.HeightAt(at));
                var point = place.Add<ProfessionInteractSpawnPoint>();
                point.professionType = row.profession;
                point.uniqueId = id;
                point.isOneTimeUse = row.once is not null;
                point.oneTimeUseNodeType = row.once ?? default;
            }
    }

    /// <summary>The places of one profession.</summary>
    [Authored]
    public sealed class Row
    {
        public ProfessionType profession;

        /// <summary>Kind of node that appears once at each place and never again. Null for random nodes, which are replaced every day.</summary>
        public ResourceNodeType? once;

        /// <summary>Number in the id of the first place. The other places count up from it.</summary>
        public int first;

        /// <summary>Height of the water surface. Null for places on land.</summary>
        public float? height;

        /// <summary>Horizontal positions (x and z) relative to this object.</summary>
        public Vector2[] places = [];
    }
}
