using System.Collections;
using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    /// <summary>Squared distance that the hero must move before the path grid follows him.</summary>
    private const float GridMoveSquared = 280;

    /// <summary>Height of the path grid, which only detects ground above itself. In deep regions, this value is added to the hero's height.</summary>
    private const float GridHeight = -13;
    private static readonly Vector3 nowhere = new(9999);

    private Vector3 lastPlayerPosition = nowhere;
    private readonly Wait updateGraphWait = Wait.Seconds(1.25);
    public readonly List<WorldAltar> activeAltarsOnMap = [];
    public readonly List<WorldInteractableObjectController> activeInteractObjectsOnMap = [];

    /// <summary>Creates the parent of all objects in the world.</summary>
    public void CreateWorld() => ST.WorldManager.world = ST.ContentManager.InstantiatePrefabNonAsync("WorldTransform", Vector3.Zero)!.Transform;

    public void CreatePlayer()
    {
        var created = ST.ContentManager.InstantiatePrefabNonAsync("Player", GetValidPlayerSpawnPosition(), Quaternion.Identity)!;
        created.SurvivesSceneLoads = true;
        player = created.Get<PlayerController>()!;
        player.SetUp();
        GiveDefaultPlayerItems();
        lastPlayerPosition = nowhere;
        UpdateGraph(isForced: false);
        player.Disable(true);
        player.OnTeleport += OnPlayerTeleport;
    }

    /// <summary>Gives a new hero his first equipment. Happens once per save, even if the game was closed before the first world had loaded.</summary>
    private void GiveDefaultPlayerItems()
    {
        const float rankRoll = 1.25f;
        var progress = ST.SaveManager.playerProgressData;
        if (progress.hasStarterItems)
            return;
        progress.hasStarterItems = true;
        // Older saves don't have this flag. If they contain a weapon, the hero has already received his equipment.
        if (progress.inventoryData.Exists(static item => item.itemType == ItemGreaterType.Weapon))
            return;
        Give(6, ItemRefinementQuality.Normal);
        for (int id = 36; id <= 42; id++)
            Give(id, ItemRefinementQuality.Poor);

        void Give(int id, ItemRefinementQuality quality) =>
            player.inventory.AddItemToInventory(id, ItemRank.Basic, 1, quality, alsoEquip: true, rankRollOverride: rankRoll);
    }

    /// <summary>Returns the saved position of the hero, or the last checkpoint if he can't stand there.</summary>
    public Vector3 GetValidPlayerSpawnPosition()
    {
        const float heroRadius = 0.25f, rayHeight = 20, bankHeight = 0.5f;
        var save = ST.SaveManager;
        var saved = save.playerWorldData.lastPosition;
        var position = new Vector3(saved[0], saved[1], saved[2]);
        if (Physics.CheckSphere(position + new Vector3(0, 0.3f, 0), heroRadius, ST.notValidSpawnPosMask))
        {
            Log.Info("Player starting inside a collider. Relocating...");
            return save.GetPlayerLastCheckpoint();
        }
        if (Physics.SphereCast(position + new Vector3(0, 5, 0), heroRadius, -Vector3.UnitY, out var hit, 20, ST.layerMask)
            && hit.Layer is Layer.Ground or Layer.Climbable
            // Reject chasms, ice water and lava. Otherwise the hero could fall or die as soon as the game starts.
            && !Physics.CheckSphere(hit.Point, heroRadius, LayerMask.Of(Layer.FallToDeath))
            && !(Physics.RayCast(hit.Point + new Vector3(0, rayHeight, 0), -Vector3.UnitY, out var water, rayHeight + bankHeight, LayerMask.Of(Layer.Water))
                && WaterTypeSetter.IsHarmful(water.Collider)))
            return hit.Point;
        Log.Info("Valid Player Position Not Found! Using last checkpoint position!");
        return save.GetPlayerLastCheckpoint();
    }

    /// <summary>Moves the path grid to the hero and scans it, if he has moved far enough or <paramref name="isForced"/> is set.</summary>
    public void UpdateGraph(bool isForced = false)
    {
        if (ST.IsSceneTransitioning || PathService.Active is not { Grid: { } grid } paths || ActiveMode?.ScansPaths(paths) == true)
            return;
        const int gridSize = 42;
        if (gameMode == GameMode.OpenWorld && (grid.Columns != gridSize || grid.Rows != gridSize))
        {
            grid.Columns = gridSize;
            grid.Rows = gridSize;
            grid.NodeSize = 2.75f;
        }
        var here = player.Transform.Position;
        if (!isForced && Vector3.DistanceSquared(here, lastPlayerPosition) <= GridMoveSquared)
            return;
        // In game modes, the grid covers the arena. Around the hero, it would extend beyond the edge of the arena.
        if (gameMode == GameMode.OpenWorld)
            grid.Center = new(here.X, MathF.Min(GridHeight, here.Y + GridHeight), here.Z);
        paths.Scan();
        lastPlayerPosition = here;
    }

    /// <summary>Scans the path grid again after 0.1 seconds. Calls in the meantime are combined.</summary>
    public void ForceUpdateGraph() => this.OnceSoon(() => UpdateGraph(isForced: true), 0.1f);

    private void OnPlayerTeleport(Vector3 pos) => ForceUpdateGraph();

    private IEnumerator UpdateGraphCoroutine()
    {
        while (true)
        {
            yield return updateGraphWait;
            UpdateGraph(isForced: false);
        }
    }

    // The following methods keep track of objects that quest arrows can point at.

    public void UpdateAvailableAltars(WorldAltar? altar = null)
    {
        activeAltarsOnMap.RemoveAll(a => !a.Alive());
        if (altar is not null && !activeAltarsOnMap.Contains(altar))
            activeAltarsOnMap.Add(altar);
    }

    public void OnAltarActivated()
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.AltarActivated, 1);
        OnAltarActivatedEvent.Raise();
    }

    public void NotifyInteractableObject(WorldInteractableObjectController worldInteractableObjectController, bool add)
    {
        if (!add)
            activeInteractObjectsOnMap.Remove(worldInteractableObjectController);
        else if (!activeInteractObjectsOnMap.Contains(worldInteractableObjectController))
            activeInteractObjectsOnMap.Add(worldInteractableObjectController);
    }

    public WorldInteractableObjectController? GetInteractableObjectByUniqueId(string? uid)
    {
        if (string.IsNullOrEmpty(uid))
            return null;
        activeInteractObjectsOnMap.RemoveAll(o => !o.Alive());
        return activeInteractObjectsOnMap.FindLast(o => o.uniqueID == uid);
    }
}
