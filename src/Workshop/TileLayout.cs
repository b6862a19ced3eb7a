using System.Numerics;

namespace Workshop;

/// <summary>
/// Lays tiles by a plan: rows from far to near, a digit for the floor on which a tile lies, anything else for none.
/// <code>&lt;TileLayout tiles="LabyrinthTileIce1, LabyrinthTileIce2" plan="..11.., 0000..., ..0...."/&gt;</code>
/// </summary>
public sealed class TileLayout : Component
{
    /// <summary>Templates to choose from.</summary>
    public string[] Tiles { get; set; } = [];

    public string[] Plan { get; set; } = [];

    public float TileSize { get; set; } = 4;

    public int Seed { get; set; } = 1;

    protected override void Created()
    {
        // A copy of a live one has its tiles already.
        if (Transform.ChildCount > 0 || Tiles.Length == 0)
            return;
        var random = new Random(Seed);
        for (int row = 0; row < Plan.Length; row++)
            for (int column = 0; column < Plan[row].Length; column++)
                if (Plan[row][column] is >= '0' and <= '9' and var floor && Templates.Get(Tiles[random.Next(Tiles.Length)]) is { } template)
                {
                    var tile = template.Instantiate(Transform).Transform;
                    tile.LocalPosition = new Vector3(column - Plan[row].Length / 2, floor - '0', Plan.Length / 2 - row) * TileSize;
                    tile.LocalRotation = Rotations.Yaw(random.Next(4) * 90);
                }
    }
}
