using System.Numerics;

namespace Game;

/// <summary>
/// Manages the player's quests: those offered in the current world, and those already accepted or completed. Other features use them as conditions.
/// </summary>
public partial class QuestManager : Component
{
    public const float QUEST_LOCATE_OBJECTIVE_DISTANCE_SQR = 10;
    public const float QUEST_INTERACT_DISTANCE_SQR = 10;
    public const float QUESTMGR_UPDATE_INTERVAL = 0.75f;

    public static readonly Color MAIN_QUEST_COLOR_UI = new(1, 0.63f, 0.35f);
    public static readonly Color SIDE_QUEST_COLOR_UI = new(0.525f, 0.91f, 1);
    public static readonly Color QUEST_OBJECTIVE_INPROGRESS_COLOR_UI = new(1, 1, 1);
    public static readonly Color QUEST_OBJECTIVE_COMPLETED_COLOR_UI = new(0.2f, 1, 0.3f);

    /// <summary>Quests offered in this world that the player hasn't accepted yet. These are copies, which are compared by reference.</summary>
    public readonly HashSet<Quest> availableQuestsForTaking = new(ReferenceEqualityComparer.Instance);

    public readonly List<QVNpc> activeQuestNpcs = [];

    /// <summary>Whether a tutorial has hidden the arrows.</summary>
    [NotAuthored] public bool arrowTrackTempDisabled;

    private QuestDatabase questDatabase = null!;

    public Event<Quest> OnQuestStart = new();

    /// <summary>Raised when the arrow of a quest has been turned on.</summary>
    public Event<Quest> OnQuestTrackToggle = new();

    /// <summary>Raised when an objective has been updated. Arguments: the quest, and the added amount or, for some objectives, the new value.</summary>
    public Event<Quest, int> OnQuestProgress = new();

    public Event<Quest> OnQuestObjectivesComplete = new();
    public Event<Quest> OnQuestComplete = new();

    private static PlayerQuestSaveData Saved => ST.SaveManager.playerProgressData.questSaveData;

    protected override void Created()
    {
        RootManager.questManager = this;
        questDatabase = new();
    }

    public PlayerQuestSaveData GetPlayerQuestSaveData() => Saved;

    public bool IsQuestCompleted(int id) => Saved.completedQuestIds.Contains(id);

    public bool IsQuestActive(int questId) => GetActiveQuestById(questId) is not null;

    public bool IsQuestActiveOrCompleted(int questId) => IsQuestCompleted(questId) || IsQuestActive(questId);

    public bool IsQuestObjectivesComplete(int questId) =>
        IsQuestCompleted(questId) || GetActiveQuestById(questId) is { state: QuestState.ReadyToTurn };

    /// <summary>Returns whether the player has accepted this copy of a quest. Copies are compared by reference.</summary>
    public bool IsActiveQuest(Quest quest) => Saved.activeQuests.Exists(active => ReferenceEquals(active, quest));

    public bool AnyQuestActive() => Saved.activeQuests.Count > 0;

    /// <summary>Returns the player's copy of an active quest, or null if the quest isn't active.</summary>
    public Quest? GetActiveQuestById(int id) => Saved.activeQuests.Find(quest => quest.id == id);

    /// <summary>Returns whether an active quest has an unfinished objective that matches.</summary>
    internal bool IsAskedFor(Predicate<QuestObjective> isMatch) =>
        Saved.activeQuests.Exists(quest => quest.objectives.Exists(task => task.activeAmount < task.targetAmount && isMatch(task)));

    /// <summary>Not used by the game.</summary>
    public int GetLastCompletedQuestId() => Saved.completedQuestIds is [.., var last] ? last : 0;

    /// <summary>Returns whether a quest exists. Saves can contain quests that have been removed from the game.</summary>
    public bool QuestExists(int id) => FindQuestData(id) is not null;

    /// <summary>Returns a new copy of a quest, or null if it doesn't exist.</summary>
    public Quest? GetQuestById(int id) => FindQuestData(id)?.GetRuntimeQuestCopy();

    public Vector3 GetQuestStartPosition(int id) => FindQuestDataOrWarn(id)?.Data.questStartPositionImmutable ?? Vector3.Zero;

    public Vector3 GetQuestEndPosition(int id) => FindQuestDataOrWarn(id)?.Data.questEndPositionImmutable ?? Vector3.Zero;

    public QuestRewardDefinition? GetSpecificRewardsForQuestId(int questId) => questDatabase.GetQuestExtraRewards().GetValueOrDefault(questId);

    private QuestData? FindQuestData(int id)
    {
        foreach (var quest in questDatabase.Quests)
            if (quest.Data.id == id)
                return quest;
        return null;
    }

    private QuestData? FindQuestDataOrWarn(int id)
    {
        var found = FindQuestData(id);
        if (found is null)
            Log.Warning($"[QuestManager] Quest with ID {id} not found.");
        return found;
    }
}
