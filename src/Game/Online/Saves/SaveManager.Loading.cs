using System.Collections;

namespace Game;

// Loads the save when the game starts. Removes everything that is unknown or has expired, and converts data of older versions.
public partial class SaveManager
{
    private const int LastTutorialQuest = 2;

    private void LoadSaveDatas()
    {
        var save = ST.CloudManager.OrNull()?.LoadedCombinedPlayerSaveData ?? DefaultCombinedPlayerSaveData();
        FillGaps(save);
        Run(ValidateQuests());
        Run(ValidateTalents());
        ChooseExistingPreset(save.playerProgressData.playerSkillTreeData);
        RemoveUnknownItems(save.playerProgressData.inventoryData);
        playerProgressData = save.playerProgressData;
        playerWorldData = save.playerWorldData;
        playerAccountData = save.playerAccountData;
        LoadedGameDataVersion = save.gameVersion;
        if (playerAccountData.beforeLeap is { } copy)
        {
            playerAccountData.beforeLeaps = [copy];
            playerAccountData.beforeLeap = null;
        }
        ClockChangeBackup.CheckDate(save, ZavikTimeManager.ServerTime);
        ShortenRunawayWaits(save, ZavikTimeManager.ServerTime);
        RemoveExpiredTimers(playerWorldData, ZavikTimeManager.ServerTime);
        ResetPositionOnce();
        ReplaceInvalidPosition(playerWorldData);
        ConvertShopHistory(playerAccountData.shopData.history);
        ConvertMasteries(playerProgressData);
        if (playerAccountData.outfitBeforeTicket is { } before)
        {
            playerAccountData.outfitData = before;
            playerAccountData.outfitBeforeTicket = null;
        }
        isDataLoadedAndReady = true;
        StartRemoteSaveCooldown(RemoteSaveCooldownAfterLoading);
    }

    /// <summary>Creates missing records, so that the game can start with a damaged save.</summary>
    private static void FillGaps(CombinedPlayerSaveData save)
    {
        save.playerProgressData ??= GetDefaultPlayerProgress();
        save.playerWorldData ??= GetDefaultPlayerWorldData();
        save.playerAccountData ??= GetDefaultPlayerAccountData();
        var progress = save.playerProgressData;
        progress.tutorialProgressData ??= [];
        progress.questSaveData ??= new();
        progress.masteryData ??= new();
        progress.inventoryData ??= [];
        progress.currencyData ??= [];
    }

    private static void ChooseExistingPreset(PlayerSkillTreeData tree)
    {
        if (tree.activePresetId != -1 && !tree.presets.ContainsKey(tree.activePresetId))
            tree.activePresetId = tree.presets.Count == 0 ? -1 : tree.presets.GetAt(0).Key;
    }

    private static void RemoveUnknownItems(List<QVInventory.QVItemData> items)
    {
        items.RemoveAll(item => item is null);
        // Don't remove items if no item database is loaded, because all of them would seem unknown.
        var database = Data.All<ItemDatabase.ItemDatabaseEntry>();
        if (database.Count == 0)
            return;
        var itemIds = database.Select(entry => entry.id).ToHashSet();
        items.RemoveAll(item => !itemIds.Contains(item.itemId));
    }

    private static void RemoveExpiredTimers(PlayerWorldData world, DateTime now)
    {
        foreach (var (key, entries) in world.Spawners.ToList())
        {
            entries.RemoveAll(entry => DateTime.FromBinary(entry.cooldownEndTime) <= now);
            if (entries.Count == 0)
                world.Spawners.Remove(key);
        }
        foreach (var (key, end) in world.TreasureChestCooldown.ToList())
        {
            if (DateTime.FromBinary(end) <= now)
                world.TreasureChestCooldown.Remove(key);
        }
    }

    /// <summary>
    /// Moves the hero to the origin of the first world if the save is from a version without this flag. The landscape has changed since then, so his old
    /// position may be inside an object or in the air.
    /// </summary>
    private void ResetPositionOnce()
    {
        var flags = playerAccountData.temporaryFlagBoolCollection;
        if (flags.resetPlayerPos)
            return;
        flags.resetPlayerPos = true;
        if (playerProgressData.sessionCount > 2 && playerWorldData.lastWorldIndex == 1
            && playerProgressData.questSaveData.completedQuestIds.Contains(LastTutorialQuest))
        {
            playerWorldData.lastPosition = [0, 0, 0];
            playerWorldData.lastCheckpoint = [0, 0, 0];
        }
    }

    /// <summary>
    /// Moves the hero to the start of the first world if his world doesn't exist, for example because the save comes from a newer version of the game, or if
    /// his position is damaged. Otherwise the loading screen would never close.
    /// </summary>
    private static void ReplaceInvalidPosition(PlayerWorldData world)
    {
        if (Scene.Exists($"World{world.lastWorldIndex}") && world.lastPosition is [_, _, _])
            return;
        var start = GetDefaultPlayerWorldData();
        world.lastWorldIndex = start.lastWorldIndex;
        world.lastPosition = start.lastPosition;
        world.lastCheckpoint = start.lastCheckpoint;
    }

    private static void ConvertShopHistory(ShopPurchaseHistory history)
    {
        if (history.purchaseRecords is not { Count: > 0 } records)
            return;
        foreach (var record in records)
            history.AddPurchaseRecord(record.productId!);
        history.purchaseRecords = null;
    }

    private static void ConvertMasteries(PlayerProgressData progress)
    {
        var masteries = progress.masteryData;
        if (masteries.data is not null)
            return;
        masteries.data = [];
        if (masteries.masteries is null)
            return;
        foreach (var old in masteries.masteries)
            masteries.data[old.type] = new MasterySaveData { level = old.level, xp = old.currentXp, points = PointsByTalent(old.talentPoints) };
        foreach (var loadout in progress.loadouts.Values)
        {
            if (loadout.includeMastery)
                loadout.talents = PointsByTalent(loadout.talentPoints);
            loadout.talentPoints = null;
        }
        masteries.masteries = null;
    }

    private static OrderedDictionary<int, SecureInt> PointsByTalent(List<TalentPoint>? old)
    {
        var points = new OrderedDictionary<int, SecureInt>();
        foreach (var point in old ?? [])
            points[point.talentID] = point.pointsSpent;
        return points;
    }

    private IEnumerator ValidateQuests()
    {
        while (!ST.QuestManager.Alive())
            yield return null;
        var quests = playerProgressData.questSaveData;
        quests.activeQuests.RemoveAll(static quest => quest is not null && !ST.QuestManager.QuestExists(quest.id));
        quests.completedQuestIds.RemoveAll(static id => !ST.QuestManager.QuestExists(id));
    }

    private IEnumerator ValidateTalents()
    {
        while (!ST.MasteryManager.Alive())
            yield return null;
        yield return null;
        foreach (var (type, mastery) in playerProgressData.masteryData.data!)
            RemoveUnknownTalents(mastery.points, $"mastery {type}");
        foreach (var (index, loadout) in playerProgressData.loadouts)
            RemoveUnknownTalents(loadout.talents, $"loadout {index}");
    }

    private static void RemoveUnknownTalents(OrderedDictionary<int, SecureInt>? points, string owner)
    {
        foreach (int id in points?.Keys.Where(id => !ST.MasteryManager.IsTalentExists(id)).ToList() ?? [])
        {
            Log.Info($"Removed invalid talent {id} from {owner}");
            points!.Remove(id);
        }
    }
}
