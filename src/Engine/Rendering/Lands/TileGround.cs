using System.Numerics;

namespace Engine;

/// <summary>
/// Uses all tiles in its object's hierarchy as the ground of the terrain on the same object. Call <see cref="Refresh"/> after adding or removing tiles.
/// </summary>
public sealed class TileGround : Component
{
    /// <summary>Name of the model for the upper side of a tile.</summary>
    private const string Top = "TileTop";

    public float TileSize { get; set; } = 4;

    protected override void FirstFrame() => Refresh();

    public void Refresh()
    {
        var tops = new List<Vector3>();
        foreach (var renderer in Object.GetAllInChildren<MeshRenderer>())
            if (renderer.Model == Top)
                tops.Add(renderer.Transform.Position);
        Get<Terrain>()?.Lay(tops, TileSize);
    }
}
