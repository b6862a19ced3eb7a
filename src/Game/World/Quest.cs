using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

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

    /// <summary>Where the quest is offered. Filled in authored quests only, like the end: ask <see cref="getQuestStartPosition"/>.</summary>
    public Vector3 questStartPositionImmutable;

    public Vector3 questEndPositionImmutable;
    public QuestPresentation presentation = new();

    [JsonIgnore] public Vector3 getQuestStartPosition => ST.QuestManager.GetQuestStartPosition(id);

    [JsonIgnore] public Vector3 getQuestEndPosition => ST.QuestManager.GetQuestEndPosition(id);

    // The save holds only what the player has changed; places and words stay those of the database.
    public bool ShouldSerializequestStartPositionImmutable() => false;

    public bool ShouldSerializequestEndPositionImmutable() => false;

    public bool ShouldSerializepresentation() => false;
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

    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType targetCurrencyType;

    /// <summary>The id of something in the world to use.</summary>
    public string? targetItemName;

    public int targetNpcId;

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank targetItemRank;

    [JsonConverter(typeof(StringEnumConverter))]
    public ProfessionType professionType;

    public QuestObjective Copy() => (QuestObjective)MemberwiseClone();
}

/// <summary>The player's quests, as the save keeps them.</summary>
public class PlayerQuestSaveData
{
    /// <summary>In the order in which they were handed in.</summary>
    public List<int> completedQuestIds = [];

    /// <summary>In the order in which they were taken.</summary>
    public List<Quest> activeQuests = [];
}
