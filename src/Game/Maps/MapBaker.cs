using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Position and images of a world's map. The first image shows the terrain. The second one, drawn on top, shows obstacles and where the hero can walk and
/// climb.
/// </summary>
public partial class MapBaker : Component
{
    private const int ChartSize = 640;

    /// <summary>Size of the map along x and z.</summary>
    public Vector2 boundsSize = new(700, 700);
    public int textureSize = 1024;
    public float castTopY = 200;
    public float castBottomY = -50;
    public float maxWalkSlopeDeg = 45;

    /// <summary>A wall counts as climbable if the angle between its normal and the upward direction is at least this many degrees.</summary>
    public float minClimbNormalDeg = 75;
    public float clearanceHeight = 1.8f;
    public bool useSphereCastForObstacles = true;
    public float obstacleSphereRadius = 0.15f;
    public Color walkableFill = new(0.8f, 0.8f, 0.8f, 0.45f);
    public Color climbableFill = new(0.8f, 0.8f, 0.8f, 0.65f);
    public Color walkOutlineColor = new(0.75f, 0.75f, 0.75f);
    public int walkOutlineThickness = 2;
    public Color obstacleFill = new(0.775f, 0.775f, 0.775f);
    public Color obstacleOutlineColor = Color.White;
    public int obstacleOutlineThickness = 2;
    public int walkBlurRadius = 6;
    public int obstacleBlurRadius = 3;
    public int obstacleProximityPixels = 1;

    /// <summary>Name of the second image (<c>content/maps/NAME.png</c>), which <see cref="Save"/> creates.</summary>
    public string picture = "";

    [NotAuthored] public Texture? bakedTexture;

    /// <summary>Image of the terrain. It is drawn while the world loads.</summary>
    [NotAuthored] public Texture? chart;

    private Task<(Texture Chart, Texture? Baked, RouteMap? Ways)>? drawing;

    private Vector2 Extent => Vector2.Max(boundsSize, Vector2.One);

    private Vector2 Min => new Vector2(Transform.Position.X, Transform.Position.Z) - Extent / 2;

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.GameplayManager.Alive() || !ST.MapManager.Alive())
            yield return null;
        var sheet = new WorldMapPainter(Min, Extent, Scene.FindAll<Collider>().Where(c => c.Object.Tag == "Water").Select(PoolOf));
        drawing = Task.Run(() => (sheet.Draw(ChartSize), ReadPicture(), ReadWays()));
        while (!drawing.IsCompleted)
            yield return null;
        (chart, bakedTexture, ways) = drawing.Result;
        ST.MapManager.UpdateMapBaker(this);
    }

    private static Pool PoolOf(Collider water)
    {
        var color = Color.Parse((water.Get<WaterTypeSetter>()?.waterType ?? WaterType.Water) switch
        {
            WaterType.Lava => "#e88a4a",
            WaterType.ColdWater => "#a9cfe0",
            _ => "#86b6bd",
        });
        var bounds = water.Bounds;
        return new(new(bounds.Min.X, bounds.Min.Z), new(bounds.Max.X, bounds.Max.Z), bounds.Max.Y, color);
    }

    private Texture? ReadPicture()
    {
        string file = ContentFiles.PathOf($"maps/{picture}.png");
        if (picture.Length == 0 || !File.Exists(file) || Png.Read(File.ReadAllBytes(file)) is not { } sheet)
            return null;
        // Make the edge transparent. Outside the image, its pixels are repeated and would look like long lines.
        for (int i = 0; i < sheet.Width; i++)
            sheet[i, 0] = sheet[i, sheet.Height - 1] = Color.Transparent;
        for (int j = 0; j < sheet.Height; j++)
            sheet[0, j] = sheet[sheet.Width - 1, j] = Color.Transparent;
        return sheet;
    }

    public Vector2 WorldToUV(Vector3 world) => Vector2.Clamp((new Vector2(world.X, world.Z) - Min) / Extent, Vector2.Zero, Vector2.One);

    public Vector3 UVToWorld(Vector2 uv, float y)
    {
        var position = Min + Extent * Vector2.Clamp(uv, Vector2.Zero, Vector2.One);
        return new(position.X, y, position.Y);
    }

    public Texture? GetBakedTexture() => bakedTexture;

    /// <summary>Scans the world and writes the second image. Call this during development, after the world has changed.</summary>
    public void Save()
    {
        BakeNow();
        string file = ContentFiles.PathOf($"maps/{picture}.png");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, Png.Write(bakedTexture!));
        Log.Info($"{file} has been saved.");
    }
}
