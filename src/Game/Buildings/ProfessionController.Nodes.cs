namespace Game;

// Each world gets new resource nodes once a day. When the hero has used one up, another one appears elsewhere.
public partial class ProfessionController
{
    private const float SpawnDelay = 0.1f;

    /// <summary>New nodes may require a higher rank than the hero has, unless there are already more than this many such nodes.</summary>
    private const int LockedNodeThreshold = 3;

    private const float BiasScale = 15;

    /// <summary>Spawn points in the loaded scene, except those that are used only once.</summary>
    [NotAuthored] public readonly List<ProfessionInteractSpawnPoint> SpawnPointPool = [];

    /// <summary>Number of nodes of each profession at the spawn points in <see cref="SpawnPointPool"/>.</summary>
    [NotAuthored] public readonly Dictionary<ProfessionType, int> ActiveResourceNodes = [];

    public static OrderedDictionary<string, ResourceNodeType> SavedWorldProfessionInteractData => ST.SaveManager.playerWorldData.ProfessionResourceNodes;

    public void RegisterSpawnPoint(ProfessionInteractSpawnPoint point)
    {
        SpawnPointPool.Add(point);
        this.OnceSoon(HandleProfessionSpawns, SpawnDelay);
    }

    private void OnSceneUnloaded(string scene)
    {
        ActiveResourceNodes.Clear();
        SpawnPointPool.Clear();
    }

    public void HandleProfessionSpawns()
    {
        // When a world is loaded again, its new spawn points may be registered before the old ones are destroyed.
        if (SpawnPointPool.RemoveAll(static point => !point.Alive()) > 0)
            ActiveResourceNodes.Clear();
        if (!(ProfessionData.lastResourceNodesRefreshTime?.Date >= Now.Date))
        {
            ProfessionData.lastResourceNodesRefreshTime = Now;
            SavedWorldProfessionInteractData.Clear();
            ActiveResourceNodes.Clear();
        }
        var byId = new Dictionary<string, ProfessionInteractSpawnPoint>();
        foreach (var point in SpawnPointPool)
            if (!byId.TryAdd(point.uniqueId, point))
                Log.Error($"Two resource nodes have the id {point.uniqueId}. Each needs its own.");
        foreach (var (id, node) in SavedWorldProfessionInteractData)
            if (byId.TryGetValue(id, out var point))
                SpawnProfessionInteractable(point, node);
        foreach (var profession in GetProfessions())
            UpdateSpawnPointForProfession(
                profession, GetLimitForResourceNode(profession) - ActiveResourceNodes.GetValueOrDefault(profession), PointsOf(profession), "");
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private List<ProfessionInteractSpawnPoint> PointsOf(ProfessionType profession) => SpawnPointPool.FindAll(point => point.professionType == profession);

    public static int GetLimitForResourceNode(ProfessionType profession)
    {
        var definition = GetProfessionDefinition(profession);
        return definition.maxActiveNodeOnWorldByID.GetValueOrDefault(ST.GameplayManager.GetWorldLevel(), definition.maxActiveNodeOnWorldDefault);
    }

    public static SceneObject GetProfessionInteractablePrefab(ProfessionType profession) =>
        professionDefinitionData.ProfessionDefinitions.TryGetValue(profession, out var definition)
            ? Templates.Get(definition.professionInteractablePrefab.Key)!
            : throw new KeyNotFoundException($"Profession definition not found for {profession}");

    public void SpawnProfessionInteractable(ProfessionInteractSpawnPoint point, ResourceNodeType nodeType)
    {
        if (!point.isOneTimeUse)
            ActiveResourceNodes[point.professionType] = ActiveResourceNodes.GetValueOrDefault(point.professionType) + 1;
        var node = GetProfessionInteractablePrefab(point.professionType).Instantiate(point.Transform.Position).Get<ProfessionInteractable>()!;
        node.Transform.Rotation = Rotations.FromEuler(0, Rng.Looks.Next(360), 0);
        node.spawnPoint = point;
        node.nodeType = nodeType;
        node.Spawned();
    }

    /// <summary>Creates up to <paramref name="amount"/> nodes at random free spawn points, but none at <paramref name="exceptionUniqueId"/>.</summary>
    public void UpdateSpawnPointForProfession(ProfessionType profession, int amount, List<ProfessionInteractSpawnPoint> points, string exceptionUniqueId)
    {
        var free = points.FindAll(point => point.uniqueId != exceptionUniqueId && !SavedWorldProfessionInteractData.ContainsKey(point.uniqueId));
        int count = Math.Min(amount, free.Count);
        for (int i = 0; i < count; i++)
        {
            int other = Rng.Index(i, free.Count);
            (free[i], free[other]) = (free[other], free[i]);
        }
        for (int i = 0; i < count; i++)
            if (GetSuitableResourceNode(profession) is { } node)
            {
                SpawnProfessionInteractable(free[i], node);
                SavedWorldProfessionInteractData[free[i].uniqueId] = node;
            }
    }

    public static List<ResourceNodeType> GetNodeTypesForProfession(
        ProfessionType profession, int worldLevel, ProfessionRank requiredRankBelow, ProfessionRank requiredRankAbove) =>
    [
        .. from entry in professionDefinitionData.ResourceNodeDefinitions
           let node = entry.Value
           where node.forProfession == profession && node.requiredRank >= requiredRankBelow && node.requiredRank <= requiredRankAbove
               && node.canAppearOnWorldIdMin <= worldLevel && worldLevel <= node.canAppearOnWorldIdMax
           select entry.Key,
    ];

    /// <summary>
    /// Returns a random kind of node for the current world, or null if none is possible. The higher the hero's rank, the more likely rare kinds are.
    /// </summary>
    public static ResourceNodeType? GetSuitableResourceNode(ProfessionType profession)
    {
        var rank = GetProfessionRankFor(profession);
        var all = GetNodeTypesForProfession(profession, ST.GameplayManager.GetWorldLevel(), ProfessionRank.Novice, ProfessionRank.Legendary);
        if (all.Count == 0)
            return null;
        bool IsLocked(ResourceNodeType node) => GetRequiredRankFor(node) > rank;
        int locked = SavedWorldProfessionInteractData.Values.Count(node => GetProfessionTypeFor(node) == profession && IsLocked(node));
        List<ResourceNodeType> candidates = [.. all.Where(node => !IsLocked(node)), .. locked <= LockedNodeThreshold ? all.Where(IsLocked) : []];
        if (candidates.Count == 0)
            return all.Find(static node => GetNodeRankFor(node) == ItemRank.Basic);

        var weights = candidates.ConvertAll(
            static node => professionDefinitionData.ResourceNodeRankDefinitions.GetValueOrDefault(GetNodeRankFor(node))?.baseAppearanceChance ?? 0);
        float total = weights.Sum();
        if (total == 0)
            return null;
        float bias = GetCumulativeAppearanceBonus(rank) * GetProfessionDefinition(profession).bonusChanceMultiplier / BiasScale;
        weights = weights.ConvertAll(weight => weight / total * MathF.Pow(2 - weight / total, bias));
        float drawn = Rng.Value * weights.Sum();
        for (int i = 0; i < candidates.Count; i++)
            if ((drawn -= weights[i]) <= 0)
                return candidates[i];
        return candidates[^1];
    }

    public static float GetCumulativeAppearanceBonus(ProfessionRank rank) => professionDefinitionData.ProfessionRankDefinitions
        .Where(entry => entry.Key <= rank).Sum(static entry => entry.Value.betterRankResourceAppearanceChanceIncreasePercentage);

    public void OnAnyResourceNodeCollected(ProfessionInteractSpawnPoint point)
    {
        if (point.isOneTimeUse)
            ST.SaveManager.playerWorldData.ProfessionOneTimeUseNodes[point.uniqueId] = true;
        else
        {
            if (SavedWorldProfessionInteractData.Remove(point.uniqueId))
                ActiveResourceNodes[point.professionType] = ActiveResourceNodes.GetValueOrDefault(point.professionType) - 1;
            UpdateSpawnPointForProfession(point.professionType, 1, PointsOf(point.professionType), point.uniqueId);
        }
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
