using System.Numerics;

namespace Game;

// The NPC with the next quest of the story waves and calls until the hero accepts it.
public partial class QuestManager
{
    private const float FirstCallAfter = 0.9f, CallInterval = 12, WaveInterval = 1.8f, RetryInterval = 0.2f;

    /// <summary>
    /// `Earshot`: distance beyond which an arrow leads to the NPC, because the hero can't hear or see him. `InSight`: distance within which the arrow is
    /// removed.
    /// </summary>
    private const float Earshot = 18, InSight = 11;

    private QVNpc? pointedAt;
    private Quest? calledFor;
    private float untilCall, untilWave;

    /// <summary>Game time after which the hero has heard the call. He can then accept the quest from farther away.</summary>
    private double heardAt;

    /// <summary>
    /// Returns whether the hero is free to listen. Calls wait during tutorials, windows and boss fights, and while the celebration of a new level would cover
    /// them.
    /// </summary>
    private static bool CanHeroListen(GameplayManager hub) =>
        hub.player is { isDead: false, disabledByTutorial: false, disabledByUi: false } && !hub.IsInBossFight()
        && ST.TutorialManager.OrNull() is not { tutorialActive: true } && ST.UIManager.OrNull() is not { isCelebrating: true };

    private void CallHero(GameplayManager hub)
    {
        Quest? next = null;
        foreach (var quest in availableQuestsForTaking)
            if (quest.state == QuestState.NotStarted && IsCalledFor(quest))
                next = quest;
        if (!ReferenceEquals(next, calledFor))
        {
            calledFor = next;
            heardAt = double.MaxValue;
            // Another NPC may still be saying his last words about a quest.
            untilCall = untilWave = FirstCallAfter + (float)Math.Max(0, goodbyeEnds - Time.Now);
            StopPointing(hub);
        }
        if (next is null)
            ShowWhereNext(hub);
        if (next is null || !CanHeroListen(hub))
            return;
        // Don't speak while the buttons of the menu would cover the speech bubble. Waving and the arrow are enough then.
        bool isHeard = ST.UIManager.OrNull() is not { HasSideMenus: true };
        if (isHeard)
            untilCall -= Time.Step;
        untilWave -= Time.Step;
        // Remove the arrow before the hero arrives. Otherwise the NPC's name would be shown twice.
        if (pointedAt.OrNull() is { } caller && Vector3.Distance(caller.Transform.Position, hub.player.Transform.Position) < InSight)
            StopPointing(hub);
        if (untilWave > 0)
            return;
        untilWave = RetryInterval;
        if (GetExistingQuestNpc(next.id) is not { Object.ActiveInHierarchy: true, isOnHisWay: false } giver)
            return;
        untilWave = WaveInterval;
        if (isHeard && untilCall <= 0)
        {
            untilCall = CallInterval;
            // Some NPCs only wave.
            if (TextOf(next, "Call") is { } words)
                giver.SpeakUp(words);
            heardAt = Math.Min(heardAt, Time.Now + 1.5);
        }
        if (!pointedAt.Alive() && Vector3.Distance(giver.Transform.Position, hub.player.Transform.Position) > Earshot)
        {
            pointedAt = giver;
            hub.pointerController.AddPointer(giver.Transform, textAbove: ST.ContentManager.GetNpcName(giver.npcId));
        }
        giver.Beckon();
    }

    private void StopPointing(GameplayManager hub)
    {
        if (pointedAt.OrNull() is { } giver)
            hub.pointerController.RemovePointer(giver.Transform);
        pointedAt = null;
    }

    /// <summary>Returns an additional text of a quest, such as the call or the last words of its NPC, or null if there is none.</summary>
    private static string? TextOf(Quest quest, string suffix)
    {
        string key = $"Quest_{quest.id}_{suffix}";
        return StringTables.Has("Quest", key) ? ST.GetLocalizedString(LocalizationTable.Quest, key) : null;
    }
}
