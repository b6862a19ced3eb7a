using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Game;

/// <summary>A quest: either the original from the content, or a copy with the player's progress.</summary>
public class Quest
{
    public int id;
    public WorldNpcType questGiverId;
    public QuestType type;
    public QuestState state;
    public List<QuestObjective> objectives = [];

    /// <summary>Quests that must be completed first. Only side quests use this.</summary>
    public List<int> requiredCompletedQuestIds = [];

    public int requiredPlayerLevel;
    public int worldId;

    /// <summary>
    /// Where the quest is offered. Like the end position, it is only set in the original. Use <see cref="getQuestStartPosition"/> for copies.
    /// </summary>
    public Vector3 questStartPositionImmutable;

    public Vector3 questEndPositionImmutable;
    public QuestPresentation presentation = new();

    [JsonIgnore] public Vector3 getQuestStartPosition => ST.QuestManager.GetQuestStartPosition(id);

    [JsonIgnore] public Vector3 getQuestEndPosition => ST.QuestManager.GetQuestEndPosition(id);

    // Saves contain only what the player can change. Positions and texts come from the content.
    public bool ShouldSerializequestStartPositionImmutable() => false;

    public bool ShouldSerializequestEndPositionImmutable() => false;

    public bool ShouldSerializepresentation() => false;
}

/// <summary>Texts for content authors. Players see the localized texts.</summary>
public class QuestPresentation
{
    public string? questName;
    public string? questDescription;
}

public class QuestObjective
{
    public QuestObjectiveType type;
    public Vector3 targetPosition;
    public int activeAmount;
    public int targetAmount;

    /// <summary>Always null, but saves contain the key.</summary>
    public object? specialTypeAction;

    public EnemyType targetEnemyType;

    [JsonConverter(typeof(StringEnumConverter))]
    public CurrencyType targetCurrencyType;

    /// <summary>Depends on the type. `Interact`: ID of the object to use. `CollectItem`: name of the item. Others: key of the objective's text.</summary>
    public string? targetItemName;

    /// <summary>Not used by the game.</summary>
    public int targetNpcId;

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank targetItemRank;

    [JsonConverter(typeof(StringEnumConverter))]
    public ProfessionType professionType;

    public QuestObjective Copy() => (QuestObjective)MemberwiseClone();
}

/// <summary>The player's quests, as stored in the save.</summary>
public class PlayerQuestSaveData
{
    /// <summary>IDs of the completed quests, in order of completion.</summary>
    public List<int> completedQuestIds = [];

    /// <summary>Accepted quests that aren't completed yet, in the order in which the player accepted them.</summary>
    public List<Quest> activeQuests = [];
}
