namespace Game;

// Those who give the quests.
public partial class QuestManager
{
    /// <summary>Brings the quest's giver into the world.</summary>
    [NotBuilt]
    public QVNpc? AddQuestNpcForQuest(Quest quest)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Who holds this very record; comes into the world if need be.</summary>
    [NotBuilt]
    public QVNpc? GetQuestNpc(Quest quest)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>The person who holds the quest, if he stands in the world.</summary>
    public QVNpc? GetExistingQuestNpc(int questId) => activeQuestNpcs.Find(npc => npc.Alive() && npc.holdingQuest?.id == questId);

    public Transform? GetQuestNpcTransform(Quest quest) => GetQuestNpc(quest)?.Transform;

    [NotBuilt]
    public void RemoveQuestNpcForQuest(Quest quest) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateNpcs() => NotBuilt.Report();

    /// <summary>People of the world stay out of the game modes.</summary>
    [NotBuilt]
    public void HideQuestNpcs() => NotBuilt.Report();

    [NotBuilt]
    public void UnHideQuestNpcs() => NotBuilt.Report();
}
