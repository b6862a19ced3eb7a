using Newtonsoft.Json;

namespace Game;

/// <summary>All quests of the game.</summary>
public sealed class QuestDatabase
{
    private readonly OrderedDictionary<int, QuestRewardDefinition> questExtraRewards = [];

    /// <summary>Sorted by ID.</summary>
    public IReadOnlyList<QuestData> Quests { get; } = [.. Data.All<QuestData>()];

    public QuestDatabase()
    {
        foreach (var quest in Quests)
            if (quest.extraRewards is { } rewards)
                questExtraRewards[quest.Data.id] = rewards;
    }

    /// <summary>Not used by the game.</summary>
    public List<int> GetQuestIds() => [.. Quests.Select(quest => quest.Data.id)];

    /// <summary>Returns the additional rewards by quest ID. Most quests have none.</summary>
    public OrderedDictionary<int, QuestRewardDefinition> GetQuestExtraRewards() => questExtraRewards;
}

/// <summary>Data for a quest.</summary>
[DataFolder("quests")]
public sealed class QuestData : DataAsset
{
    public Quest data = new();

    /// <summary>Rewards in addition to the usual ones, or null if there are none.</summary>
    public QuestRewardDefinition? extraRewards;

    [JsonIgnore] public Quest Data => data;

    protected override int Rank => data.id;

    /// <summary>Returns a copy for the player. Their progress never changes the original.</summary>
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
    /// <summary>Items that the player gets or can choose from.</summary>
    public int[] itemIds = [];

    public ItemRank itemRank;
    public int itemLevel;
    public ItemRefinementQuality itemRefinementQuality;

    /// <summary>Rank power of the items: a factor for the bonuses of their rank, from 0.5 to 2.</summary>
    public float itemRankPower;

    /// <summary>Whether the player chooses among the items.</summary>
    public bool isCachedItems;

    public int cacheSelectableItemCount;
    public bool containsExpiringItems;
    public int daysToExpire;
    public OrderedDictionary<CurrencyType, int> currencyRewards = [];
}
