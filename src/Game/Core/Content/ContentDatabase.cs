using System.Numerics;

namespace Game;

/// <summary>Provides the game's content by ID or enum member, and creates instances of templates by name.</summary>
public partial class ContentDatabase : Component
{
    private static readonly Vector3[] spawnPoints =
        [new(8.77f, 0.2f, -9.72f), new(2.05f, 0.314f, -6.75f), new(76.41f, 3.72f, 162f), new(-17.43f, 5.9f, -380.9f)];

    private readonly Dictionary<string, Loading<SceneObject>> handledForUnload = [];
    private readonly OrderedDictionary<int, ItemDatabase.ItemDatabaseEntry> _itemDatabaseDictionary = [];
    private readonly Dictionary<ItemRank, GradePresentationData> gradePresentationDict = [];
    private readonly Dictionary<ItemGreaterType, TypePresentationData> typePresentationDict = [];
    private readonly Dictionary<EquipmentSlot, SlotPresentationData> slotPresentationDict = [];
    private readonly Dictionary<ShopTreasureChestType, ShopTreasurePresentationData> shopTreasurePresentationDict = [];
    private readonly Dictionary<WorldNpcType, QVNpcData> _npcDictionary = [];
    private ItemDatabase _itemDatabase = null!;

    [NotAuthored]
    public ItemGradePresentationData itemPresentationData { get; private set; } = null!;

    protected override void Created()
    {
        RootManager.gameContent = this;
        _itemDatabase = new();
        foreach (var item in _itemDatabase.items)
            _itemDatabaseDictionary.Add(item.id, item);
        foreach (var npc in Data.All<QVNpcData>())
            _npcDictionary.Add(npc.npcId, npc);
        itemPresentationData = Data.Single<ItemGradePresentationData>();
        foreach (var look in itemPresentationData.gradePresentations)
            gradePresentationDict.Add(look.rank, look);
        foreach (var look in itemPresentationData.typePresentations)
            typePresentationDict.Add(look.itemType, look);
        foreach (var look in itemPresentationData.slotPresentations)
            slotPresentationDict.Add(look.itemSlot, look);
        foreach (var look in itemPresentationData.shopTreasurePresentation)
            shopTreasurePresentationDict.Add(look.chestType, look);
    }

    public ItemDatabase.ItemDatabaseEntry? GetItemData(int itemId) => Entry(itemId, nameof(GetItemData));

    public SceneObject? GetItemPrefab(int itemId) => Entry(itemId, "Item Prefab Request")?.prefab;

    public ItemDatabase.ItemPresentationDataEntry? GetItemPresentation(int itemId) => Entry(itemId, "Item Presentation Request")?.presentationData;

    /// <summary>Not used by the game.</summary>
    public bool IsSecuredOnDrop(int itemId) => _itemDatabaseDictionary[itemId].isSecuredOnDrop;

    public int[] getAllItems() => [.. _itemDatabaseDictionary.Keys];

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<int, ItemDatabase.ItemDatabaseEntry> GetItemDatabase() => _itemDatabaseDictionary;

    private ItemDatabase.ItemDatabaseEntry? Entry(int itemId, string caller)
    {
        if (_itemDatabaseDictionary.TryGetValue(itemId, out var entry))
            return entry;
        Log.Error($"({caller}) - Item with id {itemId} not found.");
        return null;
    }

    public QVNpcData? GetNpcData(WorldNpcType npcType)
    {
        if (_npcDictionary.TryGetValue(npcType, out var data))
            return data;
        Log.Error($"(GetNpcData) - Npc with type {npcType} not found.");
        return null;
    }

    // The next four methods throw an exception if the content has no entry for the enum member.

    public GradePresentationData GetItemGradePresentationData(ItemRank rank) => gradePresentationDict[rank];

    public TypePresentationData GetItemTypePresentationData(ItemGreaterType type) => typePresentationDict[type];

    public SlotPresentationData GetItemSlotPresentationData(EquipmentSlot slot) => slotPresentationDict[slot];

    public ShopTreasurePresentationData GetShopTreasurePresentationData(ShopTreasureChestType type) => shopTreasurePresentationDict[type];

    /// <summary>Returns the data for a mount. Throws an exception if the content has no entry for it.</summary>
    public MountsData.MountDefinition GetMountData(MountType mount) => Data.Single<MountsData>().GetMountData(mount);

    /// <summary>Returns how much a refinement changes an item's stats, for example 0.1 for 10% more.</summary>
    public static float GetRefinementBuffValue(ItemRefinementQuality quality) => GameProgressConfig.ItemUpgradeSettings.Refinement_Modifiers[(int)quality];

    /// <summary>Returns the position that a stuck hero is moved to in a world.</summary>
    public static Vector3 GetWorldDefaultSpawnPoint(int worldLevel) =>
        worldLevel >= 1 && worldLevel <= spawnPoints.Length ? spawnPoints[worldLevel - 1] : Vector3.Zero;

    /// <summary>Returns a template by name. If there is none, logs a warning and returns null.</summary>
    public SceneObject? GetPrefabNonAsync(string prefabName)
    {
        if (Templates.Exists(prefabName))
            return Templates.Get(prefabName);
        Log.Warning($"Prefab with name {prefabName} not found.");
        return null;
    }

    /// <summary>Creates an instance of a template, or returns null if there is no such template. The default parent is the world.</summary>
    /// <param name="worldPosStay">Whether the position and rotation are those in the world, instead of being relative to the parent.</param>
    public SceneObject? InstantiatePrefabNonAsync(
        string prefabName, Vector3? position = null, Quaternion? rotation = null, Transform? parent = null, bool worldPosStay = true)
    {
        if (GetPrefabNonAsync(prefabName) is not { } template)
            return null;
        parent = parent.OrNull() ?? ST.WorldManager.OrNull()?.world;
        if (position is null && rotation is null)
            return template.Instantiate(parent);
        if (worldPosStay)
            return template.Instantiate(position ?? Vector3.Zero, rotation, parent);
        var instance = template.Instantiate(position ?? Vector3.Zero, rotation);
        instance.Transform.SetParent(parent, keepWorldPose: false);
        return instance;
    }

    /// <summary>Loads a template and creates an instance. If that fails, logs an error and returns null.</summary>
    /// <param name="addToUnloadList">Whether <see cref="UnloadPrefab"/> can release the template later.</param>
    public async Task<SceneObject?> InstantiatePrefab(
        string prefabName, Vector3? position = null, Quaternion? rotation = null, Transform? parent = null, bool worldPosStay = true,
        bool addToUnloadList = false, PrefabSource source = PrefabSource.Generic)
    {
        if (!Templates.Exists(prefabName))
        {
            Log.Error($"There is no template {prefabName}.{Nearest.Hint(prefabName, Templates.Keys)}");
            return null;
        }
        bool isPlaced = position is not null || rotation is not null;
        var handle = Loader.Instance(prefabName, isPlaced ? null : parent);
        var instance = await handle;
        if (instance is null)
        {
            Log.Error($"The template {prefabName} couldn't be instantiated.");
            return null;
        }
        if (addToUnloadList)
            handledForUnload[prefabName] = handle;
        if (!isPlaced)
            return instance;
        instance.Transform.SetPose(position ?? Vector3.Zero, rotation ?? Quaternion.Identity);
        instance.Transform.SetParent(parent.OrNull() ?? ST.WorldManager.OrNull()?.world, worldPosStay);
        return instance;
    }

    public void UnloadPrefab(string prefabName)
    {
        if (!handledForUnload.TryGetValue(prefabName, out var handle))
            Log.Warning($"Attempted to unload prefab '{prefabName}' but it was not loaded.");
        else if (!handle.IsValid)
            Log.Warning($"Attempted to unload prefab '{prefabName}' but its handle is invalid.");
        else
        {
            handle.Release();
            handledForUnload.Remove(prefabName);
        }
    }
}
