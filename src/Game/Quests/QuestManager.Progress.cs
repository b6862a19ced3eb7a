namespace Game;

// The progress of quests, from their start to the reward.
public partial class QuestManager
{
    /// <summary>
    /// Subscribes to the events that count toward quests. There is no need to unsubscribe, because the objects that raise them exist as long as the quest
    /// manager does.
    /// </summary>
    private void SubscribeToProgress()
    {
        foreach (var (type, definition) in objectiveDefinitions)
            definition.CountEvents?.Invoke(ST.GameplayManager, (amount, isMatch) => TryProgressQuests(type, isMatch ?? (static _ => true), amount));
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp += _ => UpdateAvailableQuestsOnChapter();
    }

    /// <summary>Starts a quest that is offered in this world.</summary>
    public void StartQuestById(int i)
    {
        if (IsQuestActiveOrCompleted(i))
            return;
        foreach (var quest in availableQuestsForTaking)
            if (quest.id == i)
            {
                StartQuest(quest);
                return;
            }
    }

    private void StartQuest(Quest quest)
    {
        Saved.activeQuests.Add(quest);
        availableQuestsForTaking.Remove(quest);
        quest.state = QuestState.InProgress;
        if (IsObjectivesAreComplete(quest, atStart: true))
            quest.state = QuestState.ReadyToTurn;
        Announce("quest_started", quest);
        GetQuestNpc(quest)?.QuestStarted();
        AddQuestToPanel(quest);
        Save.SavePlayerProgressData();
        OnQuestStart.Raise(quest);
        PrepareObjectives(quest);
    }

    private static void PrepareObjectives(Quest quest)
    {
        foreach (var objective in quest.objectives)
            if (objective.activeAmount < objective.targetAmount)
                objectiveDefinitions[objective.type].Prepare?.Invoke(objective);
    }

    private static void Announce(string key, Quest quest) => ST.UIManager.AddNotification(
        ST.Text(key, $"<color=green>{GetQuestName(quest.id)}</color>"), NotificationType.System);

    /// <summary>Updates all active objectives of a type that match an event.</summary>
    private void TryProgressQuests(QuestObjectiveType type, Func<QuestObjective, bool> isMatch, long value)
    {
        if (ST.GameplayManager.ActiveMode?.CountsForQuests(type) == false)
            return;
        var active = Saved.activeQuests;
        for (int i = 0; i < active.Count; i++)
        {
            var quest = active[i];
            foreach (var objective in quest.objectives)
                if (objective.type == type && isMatch(objective))
                    ProgressQuest(quest, objective, value);
        }
    }

    internal void ProgressQuest(Quest quest, QuestObjective objective, long value)
    {
        objective.activeAmount = Capped(objective.activeAmount + value, objective);
        quest.state = IsObjectivesAreComplete(quest, atStart: false) ? QuestState.ReadyToTurn : QuestState.InProgress;
        if (quest.state == QuestState.ReadyToTurn && GetQuestNpc(quest) is { } npc)
        {
            OnQuestObjectivesComplete.Raise(quest);
            npc.UpdateQuestMark();
        }
        UpdatePanelQuestDisplayFor(quest);
        Save.SavePlayerProgressData();
        OnQuestProgress.Raise(quest, (int)Math.Min(value, int.MaxValue));
    }

    /// <summary>Limits progress to the target. Amounts of currencies can be too large for an int.</summary>
    private static int Capped(long amount, QuestObjective objective) => (int)Math.Min(amount, objective.targetAmount);

    /// <summary>
    /// Returns whether all objectives are done. First updates those that depend on the hero's current state, such as his level, his weapon or his records in
    /// game modes.
    /// </summary>
    private static bool IsObjectivesAreComplete(Quest quest, bool atStart)
    {
        bool isComplete = true;
        foreach (var objective in quest.objectives)
        {
            objective.activeAmount = Capped(objectiveDefinitions[objective.type].GetCurrentAmount(objective, atStart) ?? objective.activeAmount, objective);
            isComplete &= objective.activeAmount >= objective.targetAmount;
        }
        return isComplete;
    }

    /// <summary>
    /// Returns whether the hero has the gear or the key that lies at an objective's place, or null if nothing lies there. He may have found it before he got
    /// the quest.
    /// </summary>
    private static bool? HasItemAt(string? place)
    {
        var keys = Save.playerWorldData.collectedSecretKeys;
        return place switch
        {
            "w1_kettle" => PlayerController.canSwim,
            // Climbing gear lies there as well. The hero needs both to get to the island.
            "w1_zipline" => PlayerController.canZipline && PlayerController.canClimb,
            "w1_web_key" => keys.ContainsKey("w1_key_001"),
            "w2_stone_key" => keys.ContainsKey("w2_key_001"),
            "w3_scarecrow" => keys.ContainsKey("w3_key_001"),
            "w4_sewing_basket" => keys.ContainsKey("w4_key_001"),
            _ => null,
        };
    }

    private void CompleteQuest(Quest quest)
    {
        rewardsEnd = Time.Now + RewardSeconds;
        var hub = ST.GameplayManager;
        Saved.activeQuests.Remove(quest);
        Saved.completedQuestIds.Add(quest.id);
        quest.state = QuestState.Finished;
        Announce("quest_completed", quest);
        if (quest.id <= LastTutorialQuest)
            hub.RewardTutorialQuestContent(quest.id, quest.getQuestEndPosition);
        else
            hub.RewardContent(RewardingContentType.Quest, PlayerLevel, quest.getQuestEndPosition);
        TryRewardSpecificRewardsForQuestId(quest.id);
        // Collect the rewards for the hero, because many players hand in a quest while running past.
        hub.LootAllItemsOnGround(1.5f);
        var giver = Holder(quest);
        RemoveQuestNpcForQuest(quest);
        RefreshOffers();
        if (giver is not null)
            SendAway(giver, quest);
        Save.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerQuestComplete);
        Save.SavePlayerProgressData();
        OnQuestComplete.Raise(quest);
        if (quest.type == QuestType.Main && isStoryOver)
            ScheduleLastPage();
        GetPanelQuestDisplay(quest)?.Object.Destroy();
    }

    private void TryRewardSpecificRewardsForQuestId(int id)
    {
        if (GetSpecificRewardsForQuestId(id) is not { } rewards)
            return;
        var hub = ST.GameplayManager;
        var position = hub.player.Transform.Position;
        if (rewards.itemIds.Length > 0 && rewards.isCachedItems)
            hub.SpawnConsumable(ConsumableItemType.ItemCache, 0, position, MakeCache(rewards), exactPos: true);
        else
            foreach (int itemId in rewards.itemIds)
                hub.SpawnItem(itemId, position, rewards.itemRank, rewards.itemLevel, rewards.itemRefinementQuality, rewards.itemRankPower, exactPos: true)
                    .why = "quests";
        foreach (var (currency, amount) in rewards.currencyRewards)
            hub.SpawnCurrency(currency, amount, position);
        Save.ForcedRemoteAndLocalSave();
    }

    /// <summary>Gives the first weapon to players who lack it: those with an older save in which quest 3 is completed, but not quest 4.</summary>
    private void GiveMissedWeapon()
    {
        const int weaponQuest = 3, nextQuest = 4;
        var flags = Save.playerAccountData.temporaryFlagBoolCollection;
        if (flags.firstWeaponMoved)
            return;
        flags.firstWeaponMoved = true;
        if (IsQuestCompleted(weaponQuest) && !IsQuestCompleted(nextQuest) && GetSpecificRewardsForQuestId(weaponQuest) is { } rewards)
            ST.GameplayManager.player.inventory.AddConsumableItemToInventory(MakeCache(rewards));
    }

    /// <summary>Creates the item cache that a quest gives. Also used to show it when the quest is offered.</summary>
    internal static QVInventory.QVConsumableItemData MakeCache(QuestRewardDefinition rewards) => new(ConsumableItemType.ItemCache, 0)
    {
        itemCacheContent = ItemCacheFactory.CreateItemCacheContent(
            [.. rewards.itemIds], rewards.itemRank, rewards.itemRefinementQuality, rewards.itemRankPower, rewards.itemLevel, rewards.cacheSelectableItemCount,
            rewards is { containsExpiringItems: true, daysToExpire: > 0 } ? rewards.daysToExpire : null),
    };

    /// <summary>Not used by the game.</summary>
    public void AbandonQuest(int questId)
    {
        if (GetActiveQuestById(questId) is not { } quest)
            return;
        Saved.activeQuests.Remove(quest);
        RemoveQuestNpcForQuest(quest);
        RefreshOffers();
        Save.SavePlayerProgressData();
        GetPanelQuestDisplay(quest)?.Object.Destroy();
    }

    private void RefreshOffers()
    {
        UpdateNpcs();
        UpdateAvailableQuestsOnChapter();
    }

    // For support and testing.

    public void ForgetQuest(int questId)
    {
        if (!Saved.completedQuestIds.Remove(questId))
            return;
        RefreshOffers();
        Save.SavePlayerProgressData();
        Log.Info($"Quest {questId} no longer counts as completed.");
    }

    public void ForgetLastQuest() => ForgetQuest(GetLastCompletedQuestId());

    public void ForgetAllQuests()
    {
        Saved.completedQuestIds.Clear();
        Saved.activeQuests.Clear();
        RefreshOffers();
        Save.SavePlayerProgressData();
    }

    public void SetQuestCompleted(int i)
    {
        if (IsQuestCompleted(i))
            return;
        Saved.completedQuestIds.Add(i);
        RefreshOffers();
        Save.SavePlayerProgressData();
    }

    public void MarkAllQuestsAsCompleted()
    {
        Saved.activeQuests.Clear();
        foreach (int id in questDatabase.GetQuestIds())
            if (!IsQuestCompleted(id))
                Saved.completedQuestIds.Add(id);
    }
}
