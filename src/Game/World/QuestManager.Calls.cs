using System.Numerics;

namespace Game;

// Whoever has the story's next quest waves and calls until it is taken.
public partial class QuestManager
{
    private const float FirstCallAfter = 0.9f, CallsEvery = 12, WavesEvery = 1.8f, LooksEvery = 0.2f;

    /// <summary>Nobody hears or sees a giver who is further away: an arrow leads to him.</summary>
    private const float Earshot = 18, InSight = 11;

    private QVNpc? pointedAt;
    private Quest? calledFor;
    private float untilCall, untilWave;

    /// <summary>From then on he need not come any closer to whoever has called him.</summary>
    private double heardAt;

    /// <summary>Somebody still says his last word about a quest.</summary>
    private float untilNextCalls;

    /// <summary>Lessons, windows and bosses have the hero to themselves; the calls wait that long.</summary>
    private static bool CanHeroListen(GameplayManager hub) =>
        hub.player is { isDead: false, disabledByTutorial: false, disabledByUi: false } && !hub.IsInBossFight()
        && ST.TutorialManager.OrNull() is not { tutorialActive: true };

    private void CallHero(GameplayManager hub)
    {
        Quest? next = null;
        foreach (var offered in availableQuestsForTaking)
            if (offered.state == QuestState.NotStarted && IsCalledFor(offered))
                next = offered;
        if (!ReferenceEquals(next, calledFor))
        {
            calledFor = next;
            heardAt = double.MaxValue;
            untilCall = untilWave = FirstCallAfter + untilNextCalls;
            untilNextCalls = 0;
            StopPointing(hub);
        }
        if (next is null)
            TellWhereNext(hub);
        if (next is null || !CanHeroListen(hub))
            return;
        // Words would lie behind the menus' buttons; the arrow shows who has just come back what to do.
        bool isHeard = ST.UIManager.OrNull() is not { HasSideMenus: true };
        if (isHeard)
            untilCall -= Time.Step;
        untilWave -= Time.Step;
        // Whoever comes running is there before he waves again, and would read his name twice.
        if (pointedAt.OrNull() is { } called && Vector3.Distance(called.Transform.Position, hub.player.Transform.Position) < InSight)
            StopPointing(hub);
        if (untilWave > 0)
            return;
        untilWave = LooksEvery;
        if (GetExistingQuestNpc(next.id) is not { Object.ActiveInHierarchy: true, isOnHisWay: false } giver)
            return;
        untilWave = WavesEvery;
        if (isHeard && untilCall <= 0)
        {
            untilCall = CallsEvery;
            // Some only wave.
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

    /// <summary>What somebody says about a quest besides its description; not all have such words.</summary>
    private static string? TextOf(Quest quest, string what)
    {
        string key = $"Quest_{quest.id}_{what}";
        return StringTables.Has("Quest", key) ? ST.GetLocalizedString(LocalizationTable.Quest, key) : null;
    }
}
