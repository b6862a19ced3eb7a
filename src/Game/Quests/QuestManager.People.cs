using System.Numerics;

namespace Game;

// The NPCs who give quests. They survive scene changes.
public partial class QuestManager
{
    /// <summary>Spawns the NPC of a quest where he is needed. Returns null if he is already there, has no template or belongs to another world.</summary>
    public QVNpc? AddQuestNpcForQuest(Quest quest)
    {
        if (GetExistingQuestNpc(quest.id) is { } waiting)
        {
            // After a game mode, the quest is offered as a new copy. The NPC must use this one, because copies are compared by reference.
            if (!ReferenceEquals(waiting.holdingQuest, quest))
                waiting.SetUpQuest(quest);
            return null;
        }
        if (quest.worldId != ST.GameplayManager.GetWorldLevel()
            || ST.ContentManager.GetNpcData(quest.questGiverId) is not { prefab.IsValid: true } data)
            return null;
        Vector3 start = quest.getQuestStartPosition, end = quest.getQuestEndPosition;
        var position = quest.state == QuestState.ReadyToTurn || quest.state == QuestState.InProgress && !IsSamePlace(start, end) ? end : start;
        if (ST.ContentManager.InstantiatePrefabNonAsync(data.prefab.Key, position, Quaternion.Identity) is not { } created
            || created.Get<QVNpc>() is not { } npc)
            return null;
        created.Transform.SetParent(null);
        created.SurvivesSceneLoads = true;
        npc.StandAt(position);
        npc.AvoidHero();
        npc.SetUpQuest(quest);
        npc.FadeIn();
        activeQuestNpcs.Add(npc);
        return npc;
    }

    /// <summary>Returns the NPC who holds this copy of a quest, and spawns him if necessary. Returns null if that isn't possible here.</summary>
    public QVNpc? GetQuestNpc(Quest quest) => Holder(quest) ?? AddQuestNpcForQuest(quest) ?? Holder(quest);

    private QVNpc? Holder(Quest quest) => activeQuestNpcs.Find(npc => npc.Alive() && ReferenceEquals(npc.holdingQuest, quest));

    /// <summary>Returns the NPC who holds a quest, or null if he isn't in this world.</summary>
    public QVNpc? GetExistingQuestNpc(int questId) => activeQuestNpcs.Find(npc => npc.Alive() && npc.holdingQuest?.id == questId);

    /// <summary>Not used by the game.</summary>
    public Transform? GetQuestNpcTransform(Quest quest) => GetQuestNpc(quest)?.Transform;

    public void RemoveQuestNpcForQuest(Quest quest)
    {
        if (Holder(quest) is not { } npc)
            return;
        npc.QuestNpcDone();
        activeQuestNpcs.Remove(npc);
    }

    private double goodbyeEnds;

    /// <summary>Whether an NPC is saying his last words about a quest. Nothing should cover them.</summary>
    internal bool IsGoodbyeBeingSaid => Time.Now < goodbyeEnds;

    /// <summary>Seconds from the end of a quest until the hero has collected its rewards.</summary>
    private const float RewardSeconds = 3;

    private double rewardsEnd;

    /// <summary>Whether the hero is receiving the rewards of a quest, or a new level is being celebrated. The next quest's window would cover both.</summary>
    private bool IsHeroBeingRewarded => Time.Now < rewardsEnd || ST.UIManager.OrNull() is { isCelebrating: true };

    /// <summary>Makes the NPC of a completed quest leave. If he has another quest nearby, he runs there. If he is also a vendor here, he stays.</summary>
    private void SendAway(QVNpc giver, Quest quest)
    {
        const float nextQuestDistance = 20, vendorDistance = 3;
        var position = giver.Transform.Position;
        if (activeQuestNpcs.Find(npc => npc.Alive() && npc.npcId == giver.npcId
            && Vector3.Distance(npc.Transform.Position, position) < nextQuestDistance) is { } nextNpc)
            nextNpc.RunHereFrom(position);
        else if (!Scene.FindAll<QVNpc>().Exists(npc => npc.isWorldVendor && npc.npcId == giver.npcId
            && Vector3.Distance(npc.cachedPosition, position) < vendorDistance))
            goodbyeEnds = Time.Now + giver.SayGoodbye(TextOf(quest, "Done"));
    }

    /// <summary>Removes the NPCs of other worlds and updates the marks of the others.</summary>
    public void UpdateNpcs()
    {
        int world = ST.GameplayManager.GetWorldLevel();
        activeQuestNpcs.RemoveAll(static npc => !npc.Alive());
        foreach (var npc in activeQuestNpcs.ToArray())
            if (npc.holdingQuest is { } quest && quest.worldId != world)
                RemoveQuestNpcForQuest(quest);
            else
                npc.UpdateQuestMark();
    }

    /// <summary>Hides the quest NPCs and arrows during a game mode.</summary>
    public void HideQuestNpcs()
    {
        foreach (var arrow in pointerArrows)
            arrow.controller.Object.Active = false;
        StopPointing(ST.GameplayManager);
        ShowQuestNpcs(false);
        // Close the quest window, because its NPC stays in the open world.
        Scene.FindFirst<QuestDialogue>()?.genericPopUp.Close();
    }

    /// <summary>Shows the quest NPCs again in the open world, and adds them to the map, which has been cleared.</summary>
    public void UnHideQuestNpcs()
    {
        ShowQuestNpcs(true);
        RefreshOffers();
        // The arrow to the next world of the story was removed with the scene, so show it again. Other hints are given only once.
        if (nextHint is ("Next_World", _, _))
            untilHint = FirstCallAfter;
    }

    private void ShowQuestNpcs(bool isShown)
    {
        foreach (var npc in activeQuestNpcs)
            if (npc.Alive())
                npc.Object.Active = isShown;
    }
}
