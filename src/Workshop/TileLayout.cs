using System.Numerics;

namespace Workshop;

/// <summary>
/// Places tiles according to a plan. Each text in it is a row, starting with the farthest one. A digit places a tile on the floor with that number, and any
/// other character leaves a gap.
/// <code>&lt;TileLayout tiles="LabyrinthTileIce1, LabyrinthTileIce2" plan="..11.., 0000..., ..0...."/&gt;</code>
/// </summary>
public sealed class TileLayout : Component
{
    /// <summary>Templates of the tiles. Each tile uses a random one.</summary>
    public string[] Tiles { get; set; } = [];

    public string[] Plan { get; set; } = [];

    public float TileSize { get; set; } = 4;

    public int Seed { get; set; } = 1;

    protected override void Created()
    {
        // A copy of an existing layout already has its tiles.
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
