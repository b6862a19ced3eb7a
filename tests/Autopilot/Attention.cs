using System.Text;

namespace Autopilot;

/// <summary>Where a newcomer's time goes: play, lessons, windows, and seconds in which nothing in the picture leads him on.</summary>
internal sealed class Attention
{
    /// <summary>Shorter gaps belong to one stop.</summary>
    private const double Breath = 0.5;

    /// <summary>So much of his health within about so many seconds.</summary>
    private const float Danger = 0.05f, Forgets = 20;

    private readonly List<string> rows = [];
    private readonly double began = Time.Now;
    private double free, lessons, windows, aimless, longestAimless, aimlessNow, freeSince, shortestPlay = double.MaxValue;
    private double? firstBite, firstDanger;
    private float pain;
    private int stops;
    private bool wasHeld, wasLesson, hasLearned;

    private static PlayerController Hero => ST.GameplayManager.player;

    public Attention()
    {
        Hero.OnGetHitProvidesDamage += damage =>
        {
            firstBite ??= Time.Now - began;
            pain += damage / Hero.stats.GetActualStatCapped(Stat.MaxHp);
            if (pain > Danger)
                firstDanger ??= Time.Now - began;
        };
    }

    /// <summary>Each frame.</summary>
    public void Watch()
    {
        pain *= MathF.Exp(-Time.Step / Forgets);
        bool isLesson = ST.TutorialManager is { tutorialActive: true, canvasGroup.BlocksTouches: true };
        bool isHeld = isLesson || !Hero.CanOperate || ST.UIManager.PlayerDisabledByUiExternal;
        if (isHeld)
            Take(ref isLesson ? ref lessons : ref windows);
        else
            Take(ref free);
        if (isHeld && !wasHeld && Time.Now - freeSince > Breath)
        {
            stops++;
            if (isLesson && hasLearned)
                shortestPlay = Math.Min(shortestPlay, Time.Now - freeSince);
        }
        if (!isHeld && wasHeld)
            (freeSince, hasLearned) = (Time.Now, hasLearned || wasLesson);
        (wasHeld, wasLesson) = (isHeld, isLesson);
        aimlessNow = isHeld || IsLedOn() ? 0 : aimlessNow + Time.Step;
        longestAimless = Math.Max(longestAimless, aimlessNow);
        if (aimlessNow > 0)
            Take(ref aimless);

        static void Take(ref double sum) => sum += Time.Step;
    }

    /// <summary>A task in the tracker, an arrow, an enemy at hand, or somebody with a quest whom he sees or hears.</summary>
    private static bool IsLedOn()
    {
        var quests = ST.QuestManager;
        if (Hero.targeter.activeTargets.Count > 0 || quests.AnyQuestActive() || Scene.FindFirst<PointerArrowController>() is not null)
            return true;
        return quests.activeQuestNpcs.Exists(static npc => npc.Alive() && npc.Object.ActiveInHierarchy
            && (npc.bubbleText is { Object.Active: true, Alpha: > 0.3f } && Vector3.Distance(npc.Transform.Position, Hero.Transform.Position) < 25
                || GameCamera.World!.ToViewport(npc.Transform.Position + Vector3.UnitY) is { Z: > 0, X: > 0 and < 1, Y: > 0 and < 0.95f }));
    }

    public void Add(int quest)
    {
        rows.Add(string.Create(
            System.Globalization.CultureInfo.InvariantCulture, $"| {quest} | {free:0} | {lessons:0} | {windows:0} | {stops} | {aimless:0.0} |"));
        (free, lessons, windows, aimless, stops) = (0, 0, 0, 0, 0);
    }

    public string Describe()
    {
        var text = new StringBuilder("\n| Quest | Play, s | Lessons, s | Windows, s | Stops | Nothing leads on, s |\n| --- | --- | --- | --- | --- | --- |\n");
        rows.ForEach(row => text.AppendLine(row));
        return text.Append(System.Globalization.CultureInfo.InvariantCulture, $"\nFirst bite after {firstBite:0} s, first danger (a twentieth of his health "
            + $"in one fight) after {firstDanger:0} s; shortest play between lessons {shortestPlay:0.0} s, longest time without a goal "
            + $"{longestAimless:0.0} s.\n").ToString();
    }
}
