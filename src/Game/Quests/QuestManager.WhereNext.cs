namespace Game;

// If nobody in this world has the next quest of the story, tells the player why and shows an arrow to the right world.
public partial class QuestManager
{
    private const float LastPageDelay = 9, TimeToRead = 8;
    private const string LastPage = "Story_Over";

    /// <summary>Seconds between reminders that the next quest requires a higher hero level. There is no arrow or objective that would show this.</summary>
    private const float ReminderInterval = 90;

    /// <summary>
    /// Text key of the hint that explains why nobody here has a quest, and the world number and hero level of the next quest. Null if somebody here has a
    /// quest.
    /// </summary>
    private (string Reason, int World, int Level)? nextHint;
    private float untilHint;

    /// <summary>Seconds until the last page of the story is shown. 0 or less if it isn't due. Only counts down while nothing covers the world.</summary>
    private float untilLastPage;

    /// <summary>Seconds for which the last page still waits until no enemy attacks the hero.</summary>
    private float waitsForPeace;

    /// <summary>Whether all quests of the story are completed.</summary>
    private bool isStoryOver;

    /// <summary>Returns whether the NPC of a quest calls the hero. Those of side quests only do so once the story is over.</summary>
    private bool IsCalledFor(Quest quest) => quest.type == QuestType.Main || isStoryOver;

    private void UpdateNextHint()
    {
        int currentWorld = ST.GameplayManager.GetWorldLevel();
        var next = NextOfStory(int.MaxValue)?.Data;
        isStoryOver = next is null && !Saved.activeQuests.Exists(static quest => quest.type == QuestType.Main);
        var found = Saved.activeQuests.Exists(quest => quest.worldId == currentWorld && IsCalledFor(quest)) || availableQuestsForTaking.Any(IsCalledFor)
            ? null : FindNextHint(next);
        if (found != nextHint)
        {
            nextHint = found;
            untilHint = FirstCallAfter;
        }
    }

    private (string Reason, int World, int Level)? FindNextHint(Quest? next)
    {
        if (next is not null)
            return (next.worldId == ST.GameplayManager.GetWorldLevel() ? "Next_Level" : "Next_World", next.worldId, next.requiredPlayerLevel);
        return Saved.activeQuests.Concat(GetAvailableSideQuests()).MaxBy(static side => side.requiredPlayerLevel) is { } side
            ? ("Next_Side", side.worldId, side.requiredPlayerLevel) : ("Next_None", ST.GameplayManager.GetWorldLevel(), 0);
    }

    private void ShowWhereNext(GameplayManager hub)
    {
        if (nextHint is not var (reason, world, level) || untilLastPage > 0 || untilHint <= 0 || !CanHeroListen(hub) || (untilHint -= Time.Step) > 0)
            return;
        ST.UIManager.AddNotification(
            ST.GetLocalizedString(LocalizationTable.Quest, reason, level, hub.regionController.GetLocalizedWorldName(world)), NotificationType.System);
        PointToWorld(world);
        if (reason == "Next_Level")
            untilHint = ReminderInterval;
    }

    /// <summary>Adds an arrow to the portal to another world, or to the next world on the way there. Returns false if there is no such portal.</summary>
    internal static bool PointToWorld(int world)
    {
        var hub = ST.GameplayManager;
        int currentWorld = hub.GetWorldLevel(), next = currentWorld + world.CompareTo(currentWorld);
        if (Scene.FindAll<WorldPortalController>().Find(gate => gate.isPortalBetweenWorlds && gate.portalDestinationWorldId == next) is not { } gate)
            return false;
        hub.pointerController.AddPointer(gate.Transform, gate.RideFrom(hub.player.Transform.Position));
        return true;
    }

    /// <summary>
    /// Shows the last page of the story after the last words of the final NPC. It lists what the player can still do. No NPC calls the hero until the player
    /// has had time to read it.
    /// </summary>
    private void ScheduleLastPage()
    {
        untilLastPage = LastPageDelay;
        waitsForPeace = UIManager.LongestFight;
        untilHint = TimeToRead;
    }

    private void ShowLastPage(GameplayManager hub)
    {
        if (untilLastPage <= 0 || !CanHeroListen(hub) || !ST.UIManager.HasRoomForBanner
            || UIManager.IsUnderAttack && (waitsForPeace -= Time.Step) > 0 || (untilLastPage -= Time.Step) > 0)
            return;
        var page = ST.UIManager.ShowGenericPopUp(
            ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Title"), ST.GetLocalizedString(LocalizationTable.Quest, LastPage),
            [
                new(
                    ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Stay"), ButtonGenericTypes.Positive,
                    static () => ST.TutorialManager.MarkAsCompleteTutorial(LastPage)),
            ],
            900, hideCloseButtons: true);
        // The player hasn't opened this window, so enemies must not attack the hero behind it.
        ST.UIManager.coveredByWindow.While(page);
    }

    /// <summary>Shows the last page again if the player closed the game before reading it.</summary>
    private void RepeatUnreadLastPage()
    {
        if (isStoryOver && !ST.TutorialManager.IsTutorialCompleted(LastPage))
            ScheduleLastPage();
    }
}
