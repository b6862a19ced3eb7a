using System.Numerics;

namespace Game;

// What is offered in the present world, and how the hero takes it, hands it in and finds its places by walking there.
public partial class QuestManager
{
    private const int LastTutorialQuest = 2;

    /// <summary>This one and those before it are offered even while a tutorial holds the hero.</summary>
    private const int LastUnlockedQuest = 3;

    private readonly Dictionary<int, bool> _playerInRangeLastFrame = [];
    private float questTrackUpdateTimer;

    private static SaveManager Save => ST.SaveManager;

    private static int PlayerLevel => ST.GameplayManager.playerLevelController.playerLevel;

    /// <summary>The hero stands in the world.</summary>
    public new void Started()
    {
        foreach (var quest in Saved.activeQuests)
        {
            quest.worldId = Math.Max(quest.worldId, 1);
            TakeOverEasierTasks(quest);
        }
        ListenForProgress();
        PayMovedWeapon();
        foreach (var quest in Saved.activeQuests.ToArray())
        {
            AddQuestToPanel(quest);
            // Older saves may be stuck there.
            CallBosses(quest);
            ShowHowToWork(quest);
        }
        UpdateAvailableQuestsOnChapter();
        ST.GameplayManager.OnGameStart += TellUnreadEnd;
    }

    /// <summary>Who has taken a quest before it became easier may be the very one for whom it was too hard.</summary>
    private void TakeOverEasierTasks(Quest quest)
    {
        bool isEasier = false;
        foreach (var (task, now) in quest.objectives.Zip(Authored(quest.id)?.Data.objectives ?? []))
            if (task.type == now.type && task.targetAmount > now.targetAmount)
                (task.targetAmount, isEasier) = (now.targetAmount, true);
        if (isEasier && IsObjectivesAreComplete(quest, atStart: false))
            quest.state = QuestState.ReadyToTurn;
    }

    public void OnOpenWorldSceneLoaded()
    {
        availableQuestsForTaking.Clear();
        missed = null;
        UpdateNpcs();
        UpdateAvailableQuestsOnChapter();
        Save.SavePlayerProgressData();
    }

    protected override void Quitting()
    {
        if (Save.Alive())
            Save.SavePlayerProgressData();
    }

    /// <summary>The story goes on with the lowest id above the last finished one that the hero's level allows.</summary>
    private Quest? GetNextMainQuest() => NextOfStory(PlayerLevel) is not { } next || IsOfferedOrActive(next.Data.id) ? null : next.GetRuntimeQuestCopy();

    private QuestData? NextOfStory(int level)
    {
        int last = -1;
        foreach (int id in Saved.completedQuestIds)
            if (id > last && Authored(id) is { Data.type: QuestType.Main })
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
        foreach (var offered in availableQuestsForTaking)
            if (offered.id == id)
                return true;
        return IsQuestActive(id);
    }

    private void UpdateAvailableQuestsOnChapter()
    {
        // Levels also rise in the modes: who has something to ask then comes when the hero is home, or he would stand on their ground.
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
        LookForMissedQuest();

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
        foreach (var offered in availableQuestsForTaking)
            if (CheckQuestProximityForTaking(offered))
                break;
        foreach (var active in Saved.activeQuests)
            if (CheckQuestProximityForReturning(active))
                break;
        NoticePlaces();
        questTrackUpdateTimer = 0;
    }

    /// <summary>What the hero has reached counts. Whoever gets on a ride may be gone before the quests look the next time.</summary>
    internal void NoticePlaces()
    {
        for (int i = 0; i < Saved.activeQuests.Count; i++)
            CheckQuestProximityForLocateObjective(Saved.activeQuests[i]);
    }

    /// <summary>Answers whether the hero stands before the giver. Each approach makes one offer.</summary>
    private bool CheckQuestProximityForTaking(Quest quest)
    {
        if (!IsHeroFreeFor(quest) || !IsWaitingHere(quest))
            return false;
        bool isHeard = ReferenceEquals(calledFor, quest) && Time.Now > heardAt;
        bool isInReach = IsBeside(quest.getQuestStartPosition, isHeard, _playerInRangeLastFrame.GetValueOrDefault(quest.id));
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

    /// <summary>The hero stands on his own feet, and nothing else asks for his attention.</summary>
    private bool IsHeroFreeFor(Quest quest)
    {
        var hero = ST.GameplayManager.player;
        if (!HasLanded(ST.GameplayManager) || hero.IsDead || hero.playerReviving || hero.teleporting || hero.IsCarried || hero.disabledByUi)
            return false;
        bool isHeldByLesson = hero.disabledByTutorial && quest.id > LastUnlockedQuest;
        return !isHeldByLesson && !(IsGoodbyeBeingSaid && quest.id > LastTutorialQuest);
    }

    /// <summary>Hands in a finished task. One that is still open holds up nobody: the next in line may be done.</summary>
    private bool CheckQuestProximityForReturning(Quest quest)
    {
        var hub = ST.GameplayManager;
        var hero = hub.player.Transform.Position;
        if (!HasLanded(hub) || quest.state != QuestState.ReadyToTurn || quest.worldId != hub.GetWorldLevel() || IsGiverHidden(quest)
            || !IsBeside(quest.getQuestEndPosition) || GetQuestNpc(quest) is not { } npc || !IsBeside(npc.Transform.Position))
            return false;
        ST.ContentManager.InstantiatePrefabNonAsync("QuestCompletedVfx", hero)?.Destroy(2.5);
        ST.AudioManager.PlaySound("QuestCompleted");
        CompleteQuest(quest);
        return true;
    }

    /// <summary>At the landing it is looked up which quests an earlier game has begun, and only from then on the save keeps what a reward lays down.</summary>
    private static bool HasLanded(GameplayManager hub) => hub is { gameState: GameState.InGame, player.heroicLanding: false };

    /// <param name="mayStand">Whoever stops a step before somebody who calls him is near enough.</param>
    /// <param name="hasAsked">He asks again only when the hero has been away.</param>
    private static bool IsBeside(Vector3 place, bool mayStand = false, bool hasAsked = false)
    {
        const float stepBefore = 25;
        var hero = ST.GameplayManager.player;
        float distance = Vector3.DistanceSquared(hero.Transform.Position, place);
        return distance <= QUEST_INTERACT_DISTANCE_SQR || mayStand && distance <= stepBefore && (hasAsked || !hero.isSteered);
    }

    private void CheckQuestProximityForLocateObjective(Quest quest)
    {
        if (quest.state != QuestState.InProgress || quest.worldId != ST.GameplayManager.GetWorldLevel())
            return;
        var hero = ST.GameplayManager.player.Transform.Position;
        foreach (var objective in quest.objectives)
        {
            var place = objective.targetPosition;
            if (objective.type == QuestObjectiveType.Locate && objective.activeAmount < objective.targetAmount
                && Vector3.DistanceSquared(hero, place) < QUEST_LOCATE_OBJECTIVE_DISTANCE_SQR)
                TryProgressQuests(QuestObjectiveType.Locate, other => IsSamePlace(other.targetPosition, place), 1);
        }
    }

    /// <summary>The first session's tutorials hide people for a while.</summary>
    private bool IsGiverHidden(Quest quest) => Save.GetSessionCount() == 0 && GetExistingQuestNpc(quest.id) is { Object.ActiveInHierarchy: false };

    internal static bool IsSamePlace(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-10f;
}
