using System.Numerics;

namespace Engine;

/// <summary>Makes one ground of all tiles below its object, for the terrain on it. Call <see cref="Refresh"/> when tiles have come or gone.</summary>
public sealed class TileGround : Component
{
    /// <summary>The model of a tile's upper side.</summary>
    private const string Top = "TileTop";

    public float TileSize { get; set; } = 4;

    protected override void Started() => Refresh();

    public void Refresh()
    {
        var tops = new List<Vector3>();
        foreach (var renderer in Object.GetAllInChildren<MeshRenderer>())
            if (renderer.Model == Top)
                tops.Add(renderer.Transform.Position);
        Get<Terrain>()?.Lay(tops, TileSize);
    }
}
