using System.Collections;
using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const string GraphTag = "ForceUpdateGraph";
    private const float GridMoveSquared = 280;

    /// <summary>The grid finds only ground above its own height: in deep regions it goes down with the hero.</summary>
    private const float GridHeight = -13;
    private static readonly Vector3 nowhere = new(9999);

    private Vector3 lastPlayerPosition = nowhere;
    private readonly Wait updateGraphWait = Wait.Seconds(1.25);
    public readonly List<WorldAltar> activeAltarsOnMap = [];
    public readonly List<WorldInteractableObjectController> activeInteractObjectsOnMap = [];

    /// <summary>The object below which everything of the world stands.</summary>
    public void CreateWorld() => ST.WorldManager.world = ST.ContentManager.InstantiatePrefabNonAsync("WorldTransform", Vector3.Zero)!.Transform;

    public void CreatePlayer()
    {
        var made = ST.ContentManager.InstantiatePrefabNonAsync("Player", GetValidPlayerSpawnPosition(), Quaternion.Identity)!;
        made.SurvivesSceneLoads = true;
        player = made.Get<PlayerController>()!;
        player.SetUp();
        GiveDefaultPlayerItems();
        lastPlayerPosition = nowhere;
        UpdateGraph(false);
        player.Disable(true);
        player.OnTeleport += OnPlayerTeleport;
    }

    /// <summary>Once a save, also where the game ended before its first world stood.</summary>
    private void GiveDefaultPlayerItems()
    {
        const float power = 1.25f;
        var progress = ST.SaveManager.playerProgressData;
        if (progress.hasStarterItems)
            return;
        progress.hasStarterItems = true;
        // Older saves lack the flag. There a weapon shows that the items were given.
        if (progress.inventoryData.Exists(static item => item.itemType == ItemGreaterType.Weapon))
            return;
        Give(6, ItemRefinementQuality.Normal);
        for (int id = 36; id <= 42; id++)
            Give(id, ItemRefinementQuality.Poor);

        void Give(int id, ItemRefinementQuality quality) =>
            player.inventory.AddItemToInventory(id, ItemRank.Basic, 1, quality, alsoEquip: true, rankRollOverride: power);
    }

    /// <summary>Where the save left the hero, if one can stand there; else the last checkpoint.</summary>
    public Vector3 GetValidPlayerSpawnPosition()
    {
        const float probe = 0.25f, depth = 20, bank = 0.5f;
        var save = ST.SaveManager;
        var saved = save.playerWorldData.lastPosition;
        var position = new Vector3(saved[0], saved[1], saved[2]);
        if (Physics.CheckSphere(position + new Vector3(0, 0.3f, 0), probe, ST.notValidSpawnPosMask))
        {
            Log.Info("Player starting inside a collider. Relocating...");
            return save.GetPlayerLastCheckpoint();
        }
        if (Physics.SphereCast(position + new Vector3(0, 5, 0), probe, -Vector3.UnitY, out var hit, 20, ST.layerMask)
            && hit.Layer is Layer.Ground or Layer.Climbable
            // Who ended the game while he fell would fall again, and who ended it in ice water or lava, or on the bank, would die before he looks.
            && !Physics.CheckSphere(hit.Point, probe, LayerMask.Of(Layer.FallToDeath))
            && !(Physics.RayCast(hit.Point + new Vector3(0, depth, 0), -Vector3.UnitY, out var water, depth + bank, LayerMask.Of(Layer.Water))
                && WaterTypeSetter.IsHarmful(water.Collider)))
            return hit.Point;
        Log.Info("Valid Player Position Not Found! Using last checkpoint position!");
        return save.GetPlayerLastCheckpoint();
    }

    // The grid of paths follows the hero.

    public void UpdateGraph(bool isForced = false)
    {
        if (ST.IsSceneTransitioning || PathService.Active is not { Grid: { } grid } paths || ActiveMode?.ScansPaths(paths) == true)
            return;
        const int worldSize = 42;
        if (gameMode == GameMode.OpenWorld && (grid.Columns != worldSize || grid.Rows != worldSize))
            (grid.Columns, grid.Rows, grid.NodeSize) = (worldSize, worldSize, 2.75f);
        var here = player.Transform.Position;
        if (!isForced && Vector3.DistanceSquared(here, lastPlayerPosition) <= GridMoveSquared)
            return;
        // The arena of a mode lies in its own grid: one around the hero would reach into the deep beside it.
        if (gameMode == GameMode.OpenWorld)
            grid.Center = new(here.X, MathF.Min(GridHeight, here.Y + GridHeight), here.Z);
        paths.Scan();
        lastPlayerPosition = here;
    }

    /// <summary>Looks at the walls around the hero again in a moment; a burst of requests looks once.</summary>
    public void ForceUpdateGraph() => this.OnceSoon(GraphTag, () => UpdateGraph(true), 0.1f);

    private void OnPlayerTeleport(Vector3 pos) => ForceUpdateGraph();

    private IEnumerator UpdateGraphCoroutine()
    {
        while (true)
        {
            yield return updateGraphWait;
            UpdateGraph(false);
        }
    }

    // What quests point at.

    public void UpdateAvailableAltars(WorldAltar? altar = null)
    {
        activeAltarsOnMap.RemoveAll(a => !a.Alive());
        if (altar is not null && !activeAltarsOnMap.Contains(altar))
            activeAltarsOnMap.Add(altar);
    }

    public void OnAltarActivated()
    {
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.AltarActivated, 1);
        OnAltarActivatedEvent?.Invoke();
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
