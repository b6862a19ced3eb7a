using System.Text;

namespace Autopilot;

/// <summary>Measures how a new player's time is spent: playing, in tutorials, in windows, and without anything on the screen that shows where to go.</summary>
internal sealed class Attention
{
    /// <summary>If there is less play than this (in seconds) between two interruptions, they count as one.</summary>
    private const double MinPlaySeconds = 0.5;

    /// <summary>The hero is in danger if he loses the share <c>DangerousDamage</c> of his health within about <c>DamageSeconds</c>.</summary>
    private const float DangerousDamage = 0.05f, DamageSeconds = 20;

    private readonly List<string> rows = [];
    private readonly double began = Time.Now;
    private double playSeconds, tutorialSeconds, windowSeconds, aimlessSeconds, longestAimlessSeconds, currentAimlessSeconds, playSince,
        shortestPlay = double.MaxValue;
    private double? firstDamage, firstDanger;
    private float recentDamage;
    private int interruptions;
    private bool wasHeld, wasTutorial, hasReadTutorial;

    private static PlayerController Hero => ST.GameplayManager.player;

    public Attention()
    {
        Hero.OnGetHitProvidesDamage += damage =>
        {
            firstDamage ??= Time.Now - began;
            recentDamage += damage / Hero.stats.GetActualStatCapped(Stat.MaxHp);
            if (recentDamage > DangerousDamage)
                firstDanger ??= Time.Now - began;
        };
    }

    /// <summary>Call this every frame.</summary>
    public void Watch()
    {
        recentDamage *= MathF.Exp(-Time.Step / DamageSeconds);
        bool isTutorial = ST.TutorialManager.OrNull() is { tutorialActive: true, canvasGroup.BlocksTouches: true };
        bool isHeld = isTutorial || !Hero.CanOperate || ST.UIManager.PlayerDisabledByUiExternal;
        if (isHeld)
            AddTime(ref isTutorial ? ref tutorialSeconds : ref windowSeconds);
        else
            AddTime(ref playSeconds);
        if (isHeld && !wasHeld && Time.Now - playSince > MinPlaySeconds)
        {
            interruptions++;
            if (isTutorial && hasReadTutorial)
                shortestPlay = Math.Min(shortestPlay, Time.Now - playSince);
        }
        if (!isHeld && wasHeld)
        {
            playSince = Time.Now;
            hasReadTutorial |= wasTutorial;
        }
        wasHeld = isHeld;
        wasTutorial = isTutorial;
        currentAimlessSeconds = isHeld || HasGoal() ? 0 : currentAimlessSeconds + Time.Step;
        longestAimlessSeconds = Math.Max(longestAimlessSeconds, currentAimlessSeconds);
        if (currentAimlessSeconds > 0)
            AddTime(ref aimlessSeconds);

        static void AddTime(ref double sum) => sum += Time.Step;
    }

    /// <summary>Returns whether the player knows what to do: fight, continue a quest, follow an arrow, or talk to an NPC who can be seen or heard.</summary>
    private static bool HasGoal()
    {
        var quests = ST.QuestManager;
        if (Hero.targeter.activeTargets.Count > 0 || quests.AnyQuestActive() || Scene.FindFirst<PointerArrowController>() is not null)
            return true;
        return quests.activeQuestNpcs.Exists(static npc => npc.Alive() && npc.Object.ActiveInHierarchy
            && (npc.bubbleText is { Object.Active: true, Alpha: > 0.3f } && Vector3.Distance(npc.Transform.Position, Hero.Transform.Position) < 25
                || GameCamera.World!.ToViewport(npc.Transform.Position + Vector3.UnitY) is { Z: > 0, X: > 0 and < 1, Y: > 0 and < 0.95f }));
    }

    /// <summary>Adds the results for a quest that has just been completed, and starts counting for the next one.</summary>
    public void Add(int quest)
    {
        rows.Add(string.Create(
            System.Globalization.CultureInfo.InvariantCulture,
            $"| {quest} | {playSeconds:0} | {tutorialSeconds:0} | {windowSeconds:0} | {interruptions} | {aimlessSeconds:0.0} |"));
        playSeconds = 0;
        tutorialSeconds = 0;
        windowSeconds = 0;
        aimlessSeconds = 0;
        interruptions = 0;
    }

    public string Describe()
    {
        var text = new StringBuilder(
            "\n| Quest | Play, s | Tutorials, s | Windows, s | Interruptions | Without a goal, s |\n| --- | --- | --- | --- | --- | --- |\n");
        rows.ForEach(row => text.AppendLine(row));
        return text.Append(System.Globalization.CultureInfo.InvariantCulture, $"\nFirst damage after {firstDamage:0} s, first danger (loss of 5% of his health "
            + $"in one fight) after {firstDanger:0} s; shortest play between tutorials {shortestPlay:0.0} s, longest time without a goal "
            + $"{longestAimlessSeconds:0.0} s.\n").ToString();
    }
}
