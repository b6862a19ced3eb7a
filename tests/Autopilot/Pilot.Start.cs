namespace Autopilot;

// Starting in the middle of the story.
internal sealed partial class Pilot
{
    /// <summary>Marks all quests before this one as completed, and gives the hero their rewards and a suitable level.</summary>
    private void SkipTo(int first)
    {
        var levels = Hub.playerLevelController;
        var saved = Quests.GetPlayerQuestSaveData();
        saved.activeQuests.Clear();
        var world = ST.SaveManager.playerWorldData;
        world.climbUnlocked = world.ropeSlideUnlocked = first > 24;
        int level = Quests.GetQuestById(first)!.requiredPlayerLevel;
        foreach (int id in (IEnumerable<int>)[.. Enumerable.Range(0, first), .. Enumerable.Range(100, 100)])
            if (Quests.GetQuestById(id) is { type: QuestType.Main or QuestType.Side } before
                && (id < first && first < 100 || before.requiredPlayerLevel < level))
            {
                saved.completedQuestIds.Add(id);
                // Later quests may lead through gates that earlier ones have opened.
                foreach (var task in before.objectives)
                    if (task.type == QuestObjectiveType.Interact)
                        Use(task.targetItemName!);
                if (Quests.GetSpecificRewardsForQuestId(id) is not { } rewards)
                    continue;
                foreach (var (currency, amount) in rewards.currencyRewards)
                    ST.CurrencyManager.AddAmount(currency, amount);
                if (rewards.isCachedItems)
                    Hero.inventory.AddConsumableItemToInventory(
                        new(ConsumableItemType.ItemCache, 0) { itemCacheContent = QuestManager.MakeCache(rewards).itemCacheContent });
                else
                    foreach (int item in rewards.itemIds)
                        Hero.inventory.AddItemToInventory(
                            item, rewards.itemRank, rewards.itemLevel, rewards.itemRefinementQuality, alsoEquip: false, rewards.itemRankPower);
            }
        foreach (var (quest, key) in (ReadOnlySpan<(int, string)>)[(24, "w1_key_001"), (44, "w2_key_001"), (58, "w3_key_001"), (84, "w4_key_001")])
            if (first > quest)
                world.collectedSecretKeys[key] = true;
        world.swimUnlocked = saved.completedQuestIds.Contains(26);
        levels.SetPlayerLevel(level);
        ST.MasteryManager.GetMastery(Upkeep.Mastery).level = level;
        ST.MasteryManager.ApplyMasteryBonuses();
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = first > RiftQuest ? level / 2 : 0;
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        // The first quests would have unlocked the pages.
        var bar = ST.UIManager.footer!;
        bar.Object.Active = true;
        bar.OnQuestComplete(Quests.GetQuestById(2)!);
        ST.UIManager.UIVisibleMode();
        lastUpkeep = -SecondsBetweenUpkeep;
        int worldId = Quests.GetQuestById(first)!.worldId;
        Travel(Quests.GetQuestStartPosition(first), worldId == Hub.GetWorldLevel() ? null : worldId);
        Quests.OnOpenWorldSceneLoaded();

        void Use(string thing)
        {
            if (Hub.GetInteractableObjectByUniqueId(thing) is { toggleState: false } here)
                here.OnInteract(isPlayerInteract: false);
            else
                world.WorldObjectStates[thing] = 1;
        }
    }
}
