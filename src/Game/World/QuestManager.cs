using System.Numerics;

namespace Game;

/// <summary>
/// The player's quests: which are offered in the present world, which he has taken and how far they are. Others gate their features on it.
/// </summary>
public partial class QuestManager : StagedComponent
{
    public const float QUEST_LOCATE_OBJECTIVE_DISTANCE_SQR = 10;
    public const float QUEST_INTERACT_DISTANCE_SQR = 10;
    public const float QUESTMGR_UPDATE_INTERVAL = 0.75f;

    public static readonly Color MAIN_QUEST_COLOR_UI = new(1, 0.63f, 0.35f);
    public static readonly Color SIDE_QUEST_COLOR_UI = new(0.525f, 0.91f, 1);
    public static readonly Color QUEST_OBJECTIVE_INPROGRESS_COLOR_UI = new(1, 1, 1);
    public static readonly Color QUEST_OBJECTIVE_COMPLETED_COLOR_UI = new(0.2f, 1, 0.3f);

    /// <summary>Copies offered in this world and not yet taken. Records are told apart by identity.</summary>
    public readonly HashSet<Quest> availableQuestsForTaking = new(ReferenceEqualityComparer.Instance);

    public readonly List<QVNpc> activeQuestNpcs = [];

    /// <summary>Set by tutorials to hide the arrows.</summary>
    [NotAuthored] public bool arrowTrackTempDisabled;

    private QuestDatabase questDatabase = null!;

    public event Action<Quest>? OnQuestStart;

    /// <summary>Tracking of a quest was switched on.</summary>
    public event Action<Quest>? OnQuestTrackToggle;

    /// <summary>With the amount that was applied.</summary>
    public event Action<Quest, int>? OnQuestProgress;

    public event Action<Quest>? OnQuestObjectivesComplete;
    public event Action<Quest>? OnQuestComplete;

    private static PlayerQuestSaveData Saved => ST.SaveManager.playerProgressData.questSaveData;

    protected override void Created()
    {
        RootManager.questManager = this;
        questDatabase = new();
    }

    // What the player has done and is doing.

    public PlayerQuestSaveData GetPlayerQuestSaveData() => Saved;

    public bool IsQuestCompleted(int id) => Saved.completedQuestIds.Contains(id);

    public bool IsQuestActive(int questId) => GetActiveQuestById(questId) is not null;

    public bool IsQuestActiveOrCompleted(int questId) => IsQuestCompleted(questId) || IsQuestActive(questId);

    public bool IsQuestObjectivesComplete(int questId) =>
        IsQuestCompleted(questId) || GetActiveQuestById(questId) is { state: QuestState.ReadyToTurn };

    /// <summary>Whether this very record has been taken.</summary>
    public bool IsActiveQuest(Quest quest) => Saved.activeQuests.Exists(active => ReferenceEquals(active, quest));

    public bool AnyQuestActive() => Saved.activeQuests.Count > 0;

    /// <summary>The player's own record of a quest that he has taken.</summary>
    public Quest? GetActiveQuestById(int id) => Saved.activeQuests.Find(quest => quest.id == id);

    /// <summary>Whether he has taken a quest that still waits for such a task.</summary>
    internal bool IsAskedFor(Predicate<QuestObjective> isMeant) =>
        Saved.activeQuests.Exists(quest => quest.objectives.Exists(task => task.activeAmount < task.targetAmount && isMeant(task)));

    public int GetLastCompletedQuestId() => Saved.completedQuestIds is [.., var last] ? last : 0;

    // What the game has.

    /// <summary>Whether the game still has a quest; saves can name former ones.</summary>
    public bool QuestExists(int id) => Authored(id) is not null;

    /// <summary>A fresh copy.</summary>
    public Quest? GetQuestById(int id) => Authored(id)?.GetRuntimeQuestCopy();

    public Vector3 GetQuestStartPosition(int id) => Known(id)?.Data.questStartPositionImmutable ?? Vector3.Zero;

    public Vector3 GetQuestEndPosition(int id) => Known(id)?.Data.questEndPositionImmutable ?? Vector3.Zero;

    public QuestRewardDefinition? GetSpecificRewardsForQuestId(int questId) => questDatabase.GetQuestExtraRewards().GetValueOrDefault(questId);

    private QuestData? Authored(int id)
    {
        foreach (var quest in questDatabase.Quests)
            if (quest.Data.id == id)
                return quest;
        return null;
    }

    private QuestData? Known(int id)
    {
        var found = Authored(id);
        if (found is null)
            Log.Warning($"[QuestManager] Quest with ID {id} not found.");
        return found;
    }
}
