namespace Game;

// When nobody here has the story's next quest, the hero hears why, and an arrow leads him to its world.
public partial class QuestManager
{
    private const float LastPageAfter = 9, TimeToRead = 8;
    private const string LastPage = "Story_Over";

    /// <summary>No arrow and no task shows that he waits for a level: who has just come back may have missed the one line that says so.</summary>
    private const float RemindsEvery = 90;

    /// <summary>Why nobody here has anything to do, and where somebody has.</summary>
    private (string Reason, int World, int Level)? missed;
    private float untilTold;

    /// <summary>Counts only while nothing lies over the world; 0 = there is no last page to show.</summary>
    private float untilLastPage;

    /// <summary>Every quest of the story is done.</summary>
    private bool isStoryOver;

    /// <summary>What he is called for: the story, and once it is over, whatever else is left.</summary>
    private bool IsCalledFor(Quest quest) => quest.type == QuestType.Main || isStoryOver;

    private void LookForMissedQuest()
    {
        int here = ST.GameplayManager.GetWorldLevel();
        var next = NextOfStory(int.MaxValue)?.Data;
        isStoryOver = next is null && !Saved.activeQuests.Exists(static quest => quest.type == QuestType.Main);
        var found = Saved.activeQuests.Exists(quest => quest.worldId == here && IsCalledFor(quest)) || availableQuestsForTaking.Any(IsCalledFor)
            ? null : WhatElsewhere(next);
        if (found != missed)
            (missed, untilTold) = (found, FirstCallAfter);
    }

    private (string Reason, int World, int Level)? WhatElsewhere(Quest? next)
    {
        if (next is not null)
            return (next.worldId == ST.GameplayManager.GetWorldLevel() ? "Next_Level" : "Next_World", next.worldId, next.requiredPlayerLevel);
        return Saved.activeQuests.Concat(GetAvailableSideQuests()).MaxBy(static side => side.requiredPlayerLevel) is { } side
            ? ("Next_Side", side.worldId, side.requiredPlayerLevel) : ("Next_None", ST.GameplayManager.GetWorldLevel(), 0);
    }

    private void TellWhereNext(GameplayManager hub)
    {
        if (missed is not var (reason, world, level) || untilLastPage > 0 || untilTold <= 0 || !CanHeroListen(hub) || (untilTold -= Time.Step) > 0)
            return;
        ST.UIManager.AddNotification(
            ST.GetLocalizedString(LocalizationTable.Quest, reason, level, hub.regionController.GetLocalizedWorldName(world)), NotificationType.System);
        PointToWorld(world);
        if (reason == "Next_Level")
            untilTold = RemindsEvery;
    }

    /// <summary>An arrow to the gate behind which another world lies, or the next one on the way there. Answers whether there is one.</summary>
    internal static bool PointToWorld(int world)
    {
        var hub = ST.GameplayManager;
        int here = hub.GetWorldLevel(), next = here + world.CompareTo(here);
        if (Scene.FindAll<WorldPortalController>().Find(gate => gate.isPortalBetweenWorlds && gate.portalDestinationWorldId == next) is not { } gate)
            return false;
        hub.pointerController.AddPointer(gate.Transform, gate.WayFrom(hub.player.Transform.Position));
        return true;
    }

    /// <summary>
    /// The story's last page says what is still worth staying for. Last words are heard first, and nobody calls the hero away before he has read it.
    /// </summary>
    private void TellTheEnd() => (untilLastPage, untilTold) = (LastPageAfter, TimeToRead);

    private void ShowLastPage(GameplayManager hub)
    {
        if (untilLastPage <= 0 || !CanHeroListen(hub) || !ST.UIManager.HasRoomForBanner || (untilLastPage -= Time.Step) > 0)
            return;
        ST.UIManager.ShowGenericPopUp(
            ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Title"), ST.GetLocalizedString(LocalizationTable.Quest, LastPage),
            [
                new(
                    ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Stay"), ButtonGenericTypes.Positive,
                    static () => ST.TutorialManager.MarkAsCompleteTutorial(LastPage)),
            ],
            900, hideCloseButtons: true);
    }

    /// <summary>Who closed the game before he had read it finds it at the next start.</summary>
    private void TellUnreadEnd()
    {
        if (isStoryOver && !ST.TutorialManager.IsTutorialCompleted(LastPage))
            TellTheEnd();
    }
}
