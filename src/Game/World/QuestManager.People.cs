using System.Numerics;

namespace Game;

// Those who give the quests. They stay through scene changes.
public partial class QuestManager
{
    /// <summary>Brings the quest's giver to where he is needed. None when he is there already, unknown, or in another world.</summary>
    public QVNpc? AddQuestNpcForQuest(Quest quest)
    {
        if (GetExistingQuestNpc(quest.id) is { } waiting)
        {
            // After a visit to a game mode it is offered anew: he hands out and takes back this record, not the one before.
            if (!ReferenceEquals(waiting.holdingQuest, quest))
                waiting.SetUpQuest(quest);
            return null;
        }
        if (quest.worldId != ST.GameplayManager.GetWorldLevel()
            || ST.ContentManager.GetNpcData(quest.questGiverId) is not { prefab.IsValid: true } data)
            return null;
        Vector3 start = quest.getQuestStartPosition, end = quest.getQuestEndPosition;
        var place = quest.state == QuestState.ReadyToTurn || quest.state == QuestState.InProgress && !IsSamePlace(start, end) ? end : start;
        if (ST.ContentManager.InstantiatePrefabNonAsync(data.prefab.Key, place, Quaternion.Identity) is not { } made || made.Get<QVNpc>() is not { } npc)
            return null;
        made.Transform.SetParent(null);
        made.SurvivesSceneLoads = true;
        npc.StandAt(place);
        npc.MakeRoom();
        npc.SetUpQuest(quest);
        activeQuestNpcs.Add(npc);
        return npc;
    }

    /// <summary>Who holds this very record; comes into the world if need be.</summary>
    public QVNpc? GetQuestNpc(Quest quest) => Holder(quest) ?? AddQuestNpcForQuest(quest) ?? Holder(quest);

    private QVNpc? Holder(Quest quest) => activeQuestNpcs.Find(npc => npc.Alive() && ReferenceEquals(npc.holdingQuest, quest));

    /// <summary>The person who holds the quest, if he stands in the world.</summary>
    public QVNpc? GetExistingQuestNpc(int questId) => activeQuestNpcs.Find(npc => npc.Alive() && npc.holdingQuest?.id == questId);

    public Transform? GetQuestNpcTransform(Quest quest) => GetQuestNpc(quest)?.Transform;

    public void RemoveQuestNpcForQuest(Quest quest)
    {
        if (Holder(quest) is not { } npc)
            return;
        npc.QuestNpcDone();
        activeQuestNpcs.Remove(npc);
    }

    private double goodbyeEnds;

    /// <summary>Somebody says the last word about his quest: nothing should cover it.</summary>
    internal bool IsGoodbyeBeingSaid => Time.Now < goodbyeEnds;

    /// <summary>Nobody is in two places: who has the next quest nearby runs over there, and who sells here from now on stays.</summary>
    private void SeeOff(QVNpc giver, Quest quest)
    {
        const float nearby = 20, staying = 3;
        var place = giver.Transform.Position;
        if (activeQuestNpcs.Find(npc => npc.Alive() && npc.npcId == giver.npcId && Vector3.Distance(npc.Transform.Position, place) < nearby) is { } himself)
            himself.RunOverFrom(place);
        else if (!Scene.FindAll<QVNpc>().Exists(npc => npc.isWorldVendor && npc.npcId == giver.npcId && Vector3.Distance(npc.cachedPosition, place) < staying))
        {
            untilNextCalls = giver.SayGoodbye(TextOf(quest, "Done"));
            goodbyeEnds = Time.Now + untilNextCalls;
        }
    }

    /// <summary>Who belongs to another world goes, the others get fresh marks.</summary>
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

    /// <summary>Neither people nor arrows in the game modes.</summary>
    public void HideQuestNpcs()
    {
        foreach (var arrow in pointerArrows)
            arrow.controller.Object.Active = false;
        StopPointing(ST.GameplayManager);
        ShowQuestNpcs(false);
        // A dialogue closes, since its speaker stays in the world.
        Scene.FindFirst<QuestDialogue>()?.genericPopUp.Close();
    }

    /// <summary>In the open world again, whose map has forgotten them meanwhile.</summary>
    public void UnHideQuestNpcs()
    {
        ShowQuestNpcs(true);
        RefreshOffers();
        // The arrow to the story's next world has gone with the scene. What is left beside the story is told once.
        if (missed is ("Next_World", _, _))
            untilTold = FirstCallAfter;
    }

    private void ShowQuestNpcs(bool isShown)
    {
        foreach (var npc in activeQuestNpcs)
            if (npc.Alive())
                npc.Object.Active = isShown;
    }
}
