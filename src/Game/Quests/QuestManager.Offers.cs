using System.Numerics;

namespace Game;

// Offers the quests of the current world. Checks whether the hero is at a place where he can accept them, make progress or hand them in.
public partial class QuestManager
{
    private const int LastTutorialQuest = 2;

    /// <summary>Quests with an ID up to this one are offered even while a tutorial prevents the hero from moving.</summary>
    private const int LastUnlockedQuest = 3;

    private readonly Dictionary<int, bool> _playerInRangeLastFrame = [];
    private float questTrackUpdateTimer;

    private static SaveManager Save => ST.SaveManager;

    private static int PlayerLevel => ST.GameplayManager.playerLevelController.playerLevel;

    /// <summary>Called when the hero has spawned.</summary>
    public void Started()
    {
        foreach (var quest in Saved.activeQuests)
        {
            quest.worldId = Math.Max(quest.worldId, 1);
            AdoptEasierObjectives(quest);
            // In older saves, an objective may be done although the hero doesn't have the item that it is about.
            foreach (var objective in quest.objectives)
                if (HasItemAt(objective.targetItemName) == false)
                    objective.activeAmount = 0;
        }
        SubscribeToProgress();
        GiveMissedWeapon();
        foreach (var quest in Saved.activeQuests.ToArray())
        {
            AddQuestToPanel(quest);
            PrepareObjectives(quest);
        }
        UpdateAvailableQuestsOnChapter();
        ST.GameplayManager.OnGameStart += RepeatUnreadLastPage;
    }

    /// <summary>Applies easier objectives from an update of the game to an accepted quest, because the old ones may have been too hard.</summary>
    private void AdoptEasierObjectives(Quest quest)
    {
        bool isEasier = false;
        foreach (var (task, now) in quest.objectives.Zip(FindQuestData(quest.id)?.Data.objectives ?? []))
            if (task.type == now.type && (task.targetAmount > now.targetAmount || task.targetItemRank > now.targetItemRank))
            {
                task.targetAmount = now.targetAmount;
                task.targetItemRank = now.targetItemRank;
                isEasier = true;
            }
        if (isEasier && IsObjectivesAreComplete(quest, atStart: false))
            quest.state = QuestState.ReadyToTurn;
    }

    public void OnOpenWorldSceneLoaded()
    {
        availableQuestsForTaking.Clear();
        nextHint = null;
        UpdateNpcs();
        UpdateAvailableQuestsOnChapter();
        Save.SavePlayerProgressData();
    }

    protected override void Quitting()
    {
        if (Save.Alive())
            Save.SavePlayerProgressData();
    }

    /// <summary>Returns a copy of the next main quest for the hero's level, or null if there is none or it is already offered or active.</summary>
    private Quest? GetNextMainQuest() => NextOfStory(PlayerLevel) is not { } next || IsOfferedOrActive(next.Data.id) ? null : next.GetRuntimeQuestCopy();

    /// <summary>Returns the main quest with the lowest ID above the last completed one that is available at a hero level, or null if there is none.</summary>
    private QuestData? NextOfStory(int level)
    {
        int last = -1;
        foreach (int id in Saved.completedQuestIds)
            if (id > last && FindQuestData(id) is { Data.type: QuestType.Main })
                last = id;
        QuestData? next = null;
        foreach (var quest in questDatabase.Quests)
            if (quest.Data is { type: QuestType.Main } data && data.id > last && data.requiredPlayerLevel <= level && !(next?.Data.id <= data.id))
                next = quest;
        return next;
    }

    private List<Quest> GetAvailableSideQuests()
    {
        var found = new List<Quest>();
        foreach (var quest in questDatabase.Quests)
            if (quest.Data is { type: QuestType.Side } data && data.requiredPlayerLevel <= PlayerLevel
                && !IsQuestCompleted(data.id) && !IsOfferedOrActive(data.id) && data.requiredCompletedQuestIds.TrueForAll(IsQuestCompleted))
                found.Add(quest.GetRuntimeQuestCopy());
        return found;
    }

    private bool IsOfferedOrActive(int id)
    {
        foreach (var quest in availableQuestsForTaking)
            if (quest.id == id)
                return true;
        return IsQuestActive(id);
    }

    private void UpdateAvailableQuestsOnChapter()
    {
        // The hero can also level up in game modes. The NPCs of new quests must wait until he returns. Otherwise they would appear there.
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        int world = ST.GameplayManager.GetWorldLevel();
        var main = GetNextMainQuest();
        if (main is not null)
            Offer(main);
        foreach (var side in GetAvailableSideQuests())
            Offer(side);
        foreach (var active in Saved.activeQuests)
            if (active.worldId == world && active.id != main?.id)
                AddQuestNpcForQuest(active);
        UpdateNextHint();

        void Offer(Quest quest)
        {
            if (quest.worldId == world && availableQuestsForTaking.Add(quest))
                AddQuestNpcForQuest(quest);
        }
    }

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame, canPlayerReceiveQuests: true, gameMode: GameMode.OpenWorld } hub
            || !hub.player.Alive())
            return;
        UpdateQuestTrackArrows();
        CallHero(hub);
        ShowLastPage(hub);
        questTrackUpdateTimer += Time.Step;
        if (questTrackUpdateTimer < QUESTMGR_UPDATE_INTERVAL)
            return;
        foreach (var quest in availableQuestsForTaking)
            if (CheckQuestProximityForTaking(quest))
                break;
        foreach (var active in Saved.activeQuests)
            if (CheckQuestProximityForReturning(active))
                break;
        UpdateReachedPlaces();
        questTrackUpdateTimer = 0;
    }

    /// <summary>
    /// Updates objectives whose places the hero has reached. Also called when he starts a ride, because he may be gone before the next regular check.
    /// </summary>
    internal void UpdateReachedPlaces()
    {
        for (int i = 0; i < Saved.activeQuests.Count; i++)
            CheckQuestProximityForLocateObjective(Saved.activeQuests[i]);
    }

    /// <summary>Offers the quest when the hero comes to its NPC. Returns whether he is close enough. Each approach triggers only one offer.</summary>
    private bool CheckQuestProximityForTaking(Quest quest)
    {
        if (!IsHeroFreeFor(quest) || !IsWaitingHere(quest) || quest.id > LastTutorialQuest && IsHeroBeingRewarded)
            return false;
        bool isHeard = ReferenceEquals(calledFor, quest) && Time.Now > heardAt;
        bool isInReach = IsBeside(quest.getQuestStartPosition, isHeard, _playerInRangeLastFrame.GetValueOrDefault(quest.id)) && !MustFinishFight(quest);
        if (isInReach && !_playerInRangeLastFrame.GetValueOrDefault(quest.id))
        {
            if (quest.id > LastTutorialQuest)
                ST.UIManager.OpenQuestDialoguePanel(quest.id);
            else
            {
                ST.AudioManager.PlaySound("QuestStarted");
                StartQuest(quest);
            }
        }
        _playerInRangeLastFrame[quest.id] = isInReach;
        return isInReach;
    }

    private bool IsWaitingHere(Quest quest) => quest.state == QuestState.NotStarted && !IsActiveQuest(quest)
        && quest.worldId == ST.GameplayManager.GetWorldLevel() && !IsGiverHidden(quest);

    /// <summary>Returns whether the hero can move freely and nothing else needs the player's attention.</summary>
    private bool IsHeroFreeFor(Quest quest)
    {
        var hero = ST.GameplayManager.player;
        if (!HasLanded(ST.GameplayManager) || hero.IsDead || hero.playerReviving || hero.teleporting || hero.IsCarried || hero.disabledByUi)
            return false;
        bool isHeldByTutorial = hero.disabledByTutorial && quest.id > LastUnlockedQuest;
        return !isHeldByTutorial && !(IsGoodbyeBeingSaid && quest.id > LastTutorialQuest);
    }

    /// <summary>
    /// Returns whether a quest has to wait until the hero has defeated his enemies, because its tutorials would interrupt the fight. If so, the NPC says it.
    /// </summary>
    private bool MustFinishFight(Quest quest)
    {
        if (quest.id > LastTutorialQuest || ST.Hero?.targeter.OrNull()?.activeTargets.Any(static target => target is Enemy { isTestDummy: false }) != true)
            return false;
        // The name is hidden while the NPC is speaking.
        if (GetExistingQuestNpc(quest.id) is { nameText.Object.Active: true } giver)
            giver.SpeakUp(ST.Text("first_harrow_fight"));
        return true;
    }

    /// <summary>Completes the quest if its objectives are done and the hero is where it ends. Returns whether it was completed.</summary>
    private bool CheckQuestProximityForReturning(Quest quest)
    {
        var hub = ST.GameplayManager;
        var hero = hub.player.Transform.Position;
        if (!HasLanded(hub) || quest.state != QuestState.ReadyToTurn || quest.worldId != hub.GetWorldLevel() || IsGiverHidden(quest)
            || !IsBeside(quest.getQuestEndPosition) || GetQuestNpc(quest) is not { } npc || !IsBeside(npc.Transform.Position) || MustFinishFight(quest))
            return false;
        ST.ContentManager.InstantiatePrefabNonAsync("QuestCompletedVfx", hero)?.Destroy(2.5);
        ST.AudioManager.PlaySound("QuestCompleted");
        CompleteQuest(quest);
        return true;
    }

    /// <summary>
    /// Returns whether the hero has landed at the start of the game. Before that, the quests of the last session aren't restored, and dropped rewards wouldn't
    /// be saved.
    /// </summary>
    private static bool HasLanded(GameplayManager hub) => hub is { gameState: GameState.InGame, player.heroicLanding: false };

    /// <param name="wasCalled">Whether the NPC has called the hero. It is then enough if he stops a few steps away.</param>
    /// <param name="wasInRange">Whether the hero was already close enough. He then doesn't have to stand still. Otherwise the NPC would ask again.</param>
    private static bool IsBeside(Vector3 position, bool wasCalled = false, bool wasInRange = false)
    {
        const float calledDistanceSquared = 25;
        var hero = ST.GameplayManager.player;
        float distance = Vector3.DistanceSquared(hero.Transform.Position, position);
        return distance <= QUEST_INTERACT_DISTANCE_SQR || wasCalled && distance <= calledDistanceSquared && (wasInRange || !hero.isSteered);
    }

    private void CheckQuestProximityForLocateObjective(Quest quest)
    {
        if (quest.state != QuestState.InProgress || quest.worldId != ST.GameplayManager.GetWorldLevel())
            return;
        var hero = ST.GameplayManager.player.Transform.Position;
        foreach (var objective in quest.objectives)
        {
            var position = objective.targetPosition;
            if (objective.type == QuestObjectiveType.Locate && objective.activeAmount < objective.targetAmount
                && (HasItemAt(objective.targetItemName) ?? Vector3.DistanceSquared(hero, position) < QUEST_LOCATE_OBJECTIVE_DISTANCE_SQR))
                TryProgressQuests(QuestObjectiveType.Locate, other => IsSamePlace(other.targetPosition, position), 1);
        }
    }

    /// <summary>Returns whether the NPC of a quest is hidden, as some are during the tutorials of the first session.</summary>
    private bool IsGiverHidden(Quest quest) => Save.GetSessionCount() == 0 && GetExistingQuestNpc(quest.id) is { Object.ActiveInHierarchy: false };

    internal static bool IsSamePlace(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-10f;
}
