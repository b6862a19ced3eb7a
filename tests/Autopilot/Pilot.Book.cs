namespace Autopilot;

// The Book of Places.
internal sealed partial class Pilot
{
    /// <summary>Marks the current position in the Book of Places, or travels with it. If this position can't be marked, returns where to go instead.</summary>
    private static Vector3? UseBook(Quest quest, bool isMark)
    {
        const double castingTime = 6;
        if (isMark && !TeleportBookUI.ValidateMarkPosition(Hero.Transform))
            return Quests.GetQuestEndPosition(quest.id);
        if (Hand.OpenFromMenu(
                static () => ST.UIManager.MainMenuView!.GetButtonInstance(MenuButtonType.TeleportBook), static () => ST.UIManager.activeTeleportBook.Alive())
            && Hand.Click(() => isMark
                ? ST.UIManager.activeTeleportBook?.markButton
                : ST.UIManager.activeTeleportBook?.teleportSlotUis.Find(static slot => slot.data is not null)?.teleportButton))
            // The hidden book disappears when the hero has finished. He must stand still until then.
            Hand.WaitFor(static () => !ST.UIManager.activeTeleportBook.Alive(), castingTime);
        Hand.Leave();
        return null;
    }
}
