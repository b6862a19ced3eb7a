namespace Game;

// Selects random items.
public partial class ContentDatabase
{
    /// <summary>Returns a random item that matches, or null if there is none. All items are equally likely.</summary>
    /// <param name="worldId">World number. Items that only drop in later worlds are excluded.</param>
    public ItemDatabase.ItemDatabaseEntry? RandomItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        var eligible = Eligible(filter, ignoreLevel, worldId, gameMode, ignoreWorldLevelCheck, ignoreGameModeDropCheck);
        return eligible.Count > 0 ? Rng.Pick(eligible) : null;
    }

    /// <summary>Returns the IDs of all matching items, or null if there are none.</summary>
    public List<int>? GetAllItemID(
        Func<ItemDatabase.ItemDatabaseEntry, bool> filter, bool ignoreLevel, int worldId = -1, GameMode? gameMode = null,
        bool ignoreWorldLevelCheck = false, bool ignoreGameModeDropCheck = false)
    {
        var eligible = Eligible(filter, ignoreLevel, worldId, gameMode, ignoreWorldLevelCheck, ignoreGameModeDropCheck);
        return eligible.Count > 0 ? [.. eligible.Select(entry => entry.id)] : null;
    }

    /// <summary>Returns the ID of a random item for an ordinary reward, or -1 if there is none.</summary>
    public int RandomItemID() => DrawHere(static entry => entry.canDropFromRewardContent)?.id ?? -1;

    /// <summary>Returns the ID of a random item for a treasure chest in the shop, or -1 if there is none.</summary>
    public int RandomItemIDForShopTreasure() =>
        RandomItemID(static entry => entry.canDropFromShopTreasureChest, ignoreLevel: true, ignoreWorldLevelCheck: true, ignoreGameModeDropCheck: true)?.id
        ?? -1;

    public List<int>? GetAllItemsThatCanDropFromShopTreasure() =>
        GetAllItemID(static entry => entry.canDropFromShopTreasureChest, ignoreLevel: true, ignoreWorldLevelCheck: true, ignoreGameModeDropCheck: true);

    /// <summary>
    /// Returns a random item that only this enemy drops, and its drop chance, which the caller has to apply. The ID is -1 if there is none.
    /// </summary>
    public SpecificItemDrop RandomItemIDForEnemyDrop(EnemyType enemyType) =>
        DrawHere(entry => entry.isSpecificEnemyDrop && entry.sourceEnemyType == enemyType) is { } drawn ? new(drawn.id, drawn.baseDropChance) : new(-1, 0);

    public List<int> GetItemIdsWithSpecificEnemyDrop(EnemyType enemyType) =>
        [.. _itemDatabase.items.Where(entry => entry.isSpecificEnemyDrop && entry.sourceEnemyType == enemyType).Select(entry => entry.id)];

    /// <summary>Returns a random item that can drop at the hero's level in the current world and game mode, or null if there is none.</summary>
    private ItemDatabase.ItemDatabaseEntry? DrawHere(Func<ItemDatabase.ItemDatabaseEntry, bool> filter) =>
        RandomItemID(filter, ignoreLevel: false, ST.GameplayManager.GetWorldLevel(), ST.GameplayManager.gameMode);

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
