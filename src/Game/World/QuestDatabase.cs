using Newtonsoft.Json;

namespace Game;

/// <summary>Every quest of the game.</summary>
public sealed class QuestDatabase
{
    private readonly OrderedDictionary<int, QuestRewardDefinition> questExtraRewards = [];

    /// <summary>By id.</summary>
    public IReadOnlyList<QuestData> Quests { get; } = [.. Data.All<QuestData>()];

    public QuestDatabase()
    {
        foreach (var quest in Quests)
            if (quest.extraRewards is { } rewards)
                questExtraRewards[quest.Data.id] = rewards;
    }

    public List<int> GetQuestIds() => [.. Quests.Select(quest => quest.Data.id)];

    /// <summary>By quest; most quests have none.</summary>
    public OrderedDictionary<int, QuestRewardDefinition> GetQuestExtraRewards() => questExtraRewards;
}

/// <summary>An authored quest.</summary>
[DataFolder("quests")]
public sealed class QuestData : DataAsset
{
    public Quest data = new();

    /// <summary>What the quest gives beside the usual reward.</summary>
    public QuestRewardDefinition? extraRewards;

    [JsonIgnore] public Quest Data => data;

    protected override int Rank => data.id;

    /// <summary>The quest as a player takes it: his progress never touches the authored one.</summary>
    public Quest GetRuntimeQuestCopy() => new()
    {
        id = data.id,
        questGiverId = data.questGiverId,
        type = data.type,
        state = data.state,
        worldId = data.worldId,
        requiredPlayerLevel = data.requiredPlayerLevel,
        presentation = new() { questName = data.presentation.questName, questDescription = data.presentation.questDescription },
        objectives = [.. data.objectives.Select(objective => objective.Copy())],
        requiredCompletedQuestIds = [.. data.requiredCompletedQuestIds],
    };
}

public sealed class QuestRewardDefinition
{
    /// <summary>All of them, or those to choose from.</summary>
    public int[] itemIds = [];

    public ItemRank itemRank;
    public int itemLevel;
    public ItemRefinementQuality itemRefinementQuality;

    /// <summary>The roll of the rank, 0.5 to 2.</summary>
    public float itemRankPower;

    /// <summary>The player chooses among the items.</summary>
    public bool isCachedItems;

    public int cacheSelectableItemCount;
    public bool containsExpiringItems;
    public int daysToExpire;
    public OrderedDictionary<CurrencyType, int> currencyRewards = [];
}
