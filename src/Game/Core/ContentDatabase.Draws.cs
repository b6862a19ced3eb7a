namespace Game;

// Which item drops.
public partial class ContentDatabase
{
    /// <summary>One of the items that pass, all equally likely.</summary>
    /// <param name="worldId">The world from which the item comes.</param>
    public ItemDatabase.ItemDatabaseEntry? RandomItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        var eligible = Eligible(filter, ignoreLevel, worldId, gameMode, ignoreWorldLevelCheck, ignoreGameModeDropCheck);
        return eligible.Count > 0 ? Rng.Pick(eligible) : null;
    }

    /// <summary>All that pass; none instead of an empty list.</summary>
    public List<int>? GetAllItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        var eligible = Eligible(filter, ignoreLevel, worldId, gameMode, ignoreWorldLevelCheck, ignoreGameModeDropCheck);
        return eligible.Count > 0 ? [.. eligible.Select(entry => entry.id)] : null;
    }

    /// <summary>An ordinary reward; -1 for none.</summary>
    public int RandomItemID() => DrawHere(static entry => entry.canDropFromRewardContent)?.id ?? -1;

    /// <summary>-1 for none.</summary>
    public int RandomItemIDForShopTreasure() =>
        RandomItemID(static entry => entry.canDropFromShopTreasureChest, true, ignoreWorldLevelCheck: true, ignoreGameModeDropCheck: true)?.id ?? -1;

    public List<int>? GetAllItemsThatCanDropFromShopTreasure() =>
        GetAllItemID(static entry => entry.canDropFromShopTreasureChest, true, ignoreWorldLevelCheck: true, ignoreGameModeDropCheck: true);

    /// <summary>What only this enemy leaves. The caller rolls the chance.</summary>
    public SpecificItemDrop RandomItemIDForEnemyDrop(EnemyType enemyType) =>
        DrawHere(entry => entry.isSpecificEnemyDrop && entry.sourceEnemyType == enemyType) is { } drawn ? new(drawn.id, drawn.baseDropChance) : new(-1, 0);

    public List<int> GetItemIdsWithSpecificEnemyDrop(EnemyType enemyType) =>
        [.. _itemDatabase.items.Where(entry => entry.isSpecificEnemyDrop && entry.sourceEnemyType == enemyType).Select(entry => entry.id)];

    /// <summary>For a hero of this level in this world and mode.</summary>
    private ItemDatabase.ItemDatabaseEntry? DrawHere(Func<ItemDatabase.ItemDatabaseEntry, bool> filter) =>
        RandomItemID(filter, false, ST.GameplayManager.GetWorldLevel(), ST.GameplayManager.gameMode);

    private List<ItemDatabase.ItemDatabaseEntry> Eligible(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId, GameMode? gameMode, bool ignoreWorldLevelCheck,
        bool ignoreGameModeDropCheck)
    {
        int level = ST.GameplayManager.player.Alive() ? ST.GameplayManager.playerLevelController.playerLevel : 1;
        List<ItemDatabase.ItemDatabaseEntry> eligible =
        [
            .. _itemDatabaseDictionary.Values.Where(entry => filter(entry)
                && (ignoreLevel || level >= entry.requiredLevelForDrop)
                && (ignoreWorldLevelCheck || worldId >= entry.requiredWorldLevelForDrop)
                && (ignoreGameModeDropCheck || !entry.isSpecificGameModeDrop || gameMode == entry.specificGameMode)),
        ];
        if (eligible.Count == 0)
            Log.Warning("No eligible items found for the given criteria.");
        return eligible;
    }
}
