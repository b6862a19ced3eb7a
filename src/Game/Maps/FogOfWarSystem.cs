using System.Numerics;

namespace Game;

/// <summary>Stores which parts of the current world the player has explored. Each world has its own file on the device.</summary>
public class FogOfWarSystem : Component
{
    public const int FogSize = 64;
    private const float StampInterval = 0.5f;
    private const float MinMoveToStamp = 2;
    private const float RevealRadiusWorld = 20;
    private const float RevealFeatherWorld = 8;
    private const float AutoSaveInterval = 15;

    private readonly Texture exploredRT = new(FogSize, FogSize, gray: true);
    private Vector3 lastStampPos;
    private float stampTimer, autoSaveTimer;

    /// <summary>
    /// World number of the explored areas, or 0 before the first world has loaded. Stored here because the map may already be gone when the areas are saved.
    /// </summary>
    private int worldNumber;

    private static MapBaker? mapData => ST.MapManager.OrNull()?.activeMapBaker.OrNull();

    private static PlayerController? Hero => ST.Hero;

    private static string SavePath(int worldNumber) => $"RTfg{worldNumber}.png";

    public Texture GetExploredRT() => exploredRT;

    protected override void FirstFrame()
    {
        if (!LoadExplored())
            ClearExplored();
        TryStamp(isForced: true);
    }

    protected override void Activated()
    {
        ST.MapManager.OnMapIsChanging.While(this, SaveExplored);
        ST.MapManager.OnMapChanged.While(this, OnMapChanged);
        TryStamp(isForced: true);
    }

    protected override void Frame()
    {
        if (Hero is null || mapData is null)
            return;
        if ((stampTimer += Time.Step) >= StampInterval)
        {
            stampTimer = 0;
            TryStamp(isForced: false);
        }
        if ((autoSaveTimer += Time.RealStep) >= AutoSaveInterval)
        {
            autoSaveTimer = 0;
            SaveExplored();
        }
    }

    private void OnMapChanged()
    {
        if (!LoadExplored())
            ClearExplored();
        lastStampPos = Vector3.Zero;
        TryStamp(isForced: true);
    }

    public void TryStamp(bool isForced)
    {
        if (mapData is null || Hero is not { } hero)
            return;
        var position = hero.Transform.Position;
        if (!isForced && Vector3.DistanceSquared(position, lastStampPos) < MinMoveToStamp * MinMoveToStamp)
            return;
        RevealAtWorld(position, RevealRadiusWorld, RevealFeatherWorld);
        lastStampPos = position;
    }

    /// <summary>Marks the area around a position as explored. Never hides areas that are already explored.</summary>
    public void RevealAtWorld(Vector3 worldPos, float radiusWorld, float featherWorld)
    {
        if (mapData is not { } map)
            return;
        var center = map.WorldToUV(worldPos);
        float width = MathF.Max(map.boundsSize.X, 1), radius = radiusWorld / width, feather = MathF.Max(featherWorld / width, 1e-4f);
        exploredRT.Shade((u, v, color) =>
        {
            float explored = Maths.Clamp01((radius - Vector2.Distance(new(u, v), center)) / feather + 1);
            return explored > color.R ? new(explored, explored, explored) : color;
        });
    }

    protected override void Quitting() => SaveExplored();

    public void SaveExplored()
    {
        if (worldNumber == 0)
            return;
        try
        {
            if (!DataFiles.Write(SavePath(worldNumber), Png.Write(exploredRT)))
                Log.Warning("[FogOfWar] Save failed: The file can't be written.");
        }
        catch (Exception e)
        {
            Log.Exception(e, "[FogOfWar] Save failed");
        }
    }

    public bool LoadExplored()
    {
        if (mapData is null)
            return false;
        worldNumber = ST.GameplayManager.GetWorldLevel();
        if (DataFiles.Read(SavePath(worldNumber)) is not { } file)
            return false;
        if (Png.Read(file) is not { } picture)
        {
            Log.Warning("[FogOfWar] Load failed: The picture is damaged.");
            return false;
        }
        exploredRT.CopyFrom(picture);
        return true;
    }

    public void ClearExplored() => exploredRT.Fill(Color.Black);
}
