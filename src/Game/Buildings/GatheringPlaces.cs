using System.Numerics;

namespace Game;

/// <summary>
/// The places to gather of a world, a line for each sort. Each gets its id (<c>w1_mining_003</c>), which counts up from the line's first number,
/// and on land a small clearing.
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
    public float clearing = 4;
    public List<Row> rows = [];

    IEnumerable<(Vector3 Place, float Width)> INeedsClearing.Clearings =>
        rows.Where(static row => row.height is null)
            .SelectMany(static row => row.places)
            .Select(place => (Transform.Point(new(place.X, 0, place.Y)), clearing));

    protected override void Created()
    {
        // A copy of a live one has them already.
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
                (point.professionType, point.uniqueId) = (row.profession, id);
                (point.isOneTimeUse, point.oneTimeUseNodeType) = (row.once is not null, row.once ?? default);
            }
    }

    /// <summary>Places of one sort.</summary>
    [Authored]
    public sealed class Row
    {
        public ProfessionType profession;

        /// <summary>What stands there, only once.</summary>
        public ResourceNodeType? once;

        /// <summary>The number of the first one's id.</summary>
        public int first;

        /// <summary>Height of the water's surface; null if the place lies on dry ground.</summary>
        public float? height;

        /// <summary>x z.</summary>
        public Vector2[] places = [];
    }
}
