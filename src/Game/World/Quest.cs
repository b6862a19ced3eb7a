using System.Numerics;

namespace Game;

/// <summary>A quest: the authored one in the database, or the copy that the player has taken.</summary>
public partial class Quest
{
    public int id;
    public WorldNpcType questGiverId;
    public QuestType type;
    public QuestState state;
    public List<QuestObjective> objectives = [];

    /// <summary>For side quests.</summary>
    public List<int> requiredCompletedQuestIds = [];

    public int requiredPlayerLevel;
    public int worldId;

    /// <summary>Filled in authored quests only, like the end.</summary>
    public Vector3 questStartPositionImmutable;

    public Vector3 questEndPositionImmutable;
    public QuestPresentation presentation = new();
}

/// <summary>Texts for those who write quests; players see the localized ones.</summary>
public class QuestPresentation
{
    public string? questName;
    public string? questDescription;
}

public partial class QuestObjective
{
    public QuestObjectiveType type;
    public Vector3 targetPosition;
    public int activeAmount;
    public int targetAmount;

    /// <summary>Always null; saves have the key.</summary>
    public object? specialTypeAction;

    public EnemyType targetEnemyType;
    public CurrencyType targetCurrencyType;
    public string? targetItemName;
    public int targetNpcId;
    public ItemRank targetItemRank;
    public ProfessionType professionType;
}

/// <summary>The player's quests, as the save keeps them.</summary>
public class PlayerQuestSaveData
{
    /// <summary>In the order in which they were handed in.</summary>
    public List<int> completedQuestIds = [];

    /// <summary>In the order in which they were taken.</summary>
    public List<Quest> activeQuests = [];
}
