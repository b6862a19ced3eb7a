namespace Game;

// When nobody here has the story's next quest, the hero hears why, and an arrow leads him to its world.
public partial class QuestManager
{
    /// <summary>The quest that nobody here has.</summary>
    private QuestData? missedQuest;
    private float untilTold;

    private void LookForMissedQuest()
    {
        bool isHere = Saved.activeQuests.Exists(static quest => quest.type == QuestType.Main)
            || availableQuestsForTaking.Any(static quest => quest.type == QuestType.Main);
        var missed = isHere ? null : NextOfStory(int.MaxValue);
        if (missed != missedQuest)
            (missedQuest, untilTold) = (missed, FirstCallAfter);
    }

    private void TellWhereNext(GameplayManager hub)
    {
        if (missedQuest is not { Data: var next } || untilTold <= 0 || !CanHeroListen(hub) || (untilTold -= Time.Step) > 0)
            return;
        int way = next.worldId.CompareTo(hub.GetWorldLevel());
        if (way == 0)
            Tell("Next_Level", next.requiredPlayerLevel);
        else
        {
            Tell("Next_World");
            int behindIt = hub.GetWorldLevel() + way;
            if (Scene.FindAll<WorldPortalController>().Find(gate => gate.isPortalBetweenWorlds && gate.portalDestinationWorldId == behindIt) is { } gate)
                hub.pointerController.AddPointer(gate.Transform);
        }

        static void Tell(string key, params object[] about) =>
            ST.UIManager.AddNotification(ST.GetLocalizedString(LocalizationTable.Quest, key, about), NotificationType.System);
    }
}
