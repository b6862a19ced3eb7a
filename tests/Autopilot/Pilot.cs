using System.Diagnostics;

namespace Autopilot;

/// <summary>
/// Plays as somebody who follows the story: walks, fights, reads nothing, and looks after his gear. He is as strong as what he has won makes him.
/// Long ways are counted, not walked.
/// </summary>
internal sealed partial class Pilot(Session session, Journey journey)
{
    private const int Thinking = 10;

    /// <summary>Seconds between two looks into the bag.</summary>
    private const double UpkeepPause = 45;

    private readonly List<string> notes = [];

    /// <summary>Seconds that were counted instead of played.</summary>
    private double counted;

    private double lastUpkeep, legBegan, gathered, lingersUntil;
    private int deaths;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    private static Vector3 Here => Hero.Transform.Position;

    private double Played => Time.Now + counted;

    /// <summary>From the first picture into the world; a new player's hero keeps his looks.</summary>
    public void Begin(int quest)
    {
        Until(static () => RootManager.gameplayManager.OrNull() is { gameState: GameState.InGame, player.CanOperate: true }, () =>
        {
            if (Scene.FindFirst<GenericPopUp>() is { } question)
            {
                Console.WriteLine("?? " + question.title.Text + " " + question.message.Text);
                Tap(question.buttons[0].button.Object);
                return;
            }
            foreach (string button in (string[])["GuestLoginButton", "DoneButton", "ConfirmButton", "StartButton"])
                if (TestInput.PlaceOf(button) is not null)
                {
                    TestInput.Click(button);
                    return;
                }
        });
        if (quest > 0 && journey.Legs.Count == 0)
            SkipTo(quest);
        Hero.OnDeath += () => deaths++;
        ST.QuestManager.OnQuestComplete += Complete;
        legBegan = Played;
        Preferences.SetInt("AutoSelectRiftUpgrades", 1);
    }

    public void Play(TimeSpan time)
    {
        var watch = Stopwatch.StartNew();
        double began = Time.Now;
        while (watch.Elapsed < time && !ST.QuestManager.IsQuestCompleted(LastQuest))
        {
            if (Time.Frame % Thinking == 0)
                Think();
            Steer();
            session.Step();
        }
        Hold(default);
        // The last seconds are saved, too.
        for (double end = Time.Now + 8; Time.Now < end;)
            session.Step();
        journey.Now = journey.Now.AddSeconds(Time.RealNow + 60);
        Console.WriteLine($"{(Time.Now - began) / watch.Elapsed.TotalSeconds:N1} times as fast as real time; now at: {Situation()}");
        Console.WriteLine(Debug());
    }

    private void Until(Func<bool> isSo, Action act)
    {
        for (int frame = 0; !isSo(); frame++)
        {
            if (frame % 15 == 0)
                act();
            session.Step();
            if (frame > 30 * 600)
                throw new TimeoutException("The game does not begin.\n" + Screen());
        }
    }

    private void Think()
    {
        aim = null;
        if (AnswerWindows() || Hub.gameState != GameState.InGame || !Hero.CanOperate)
            return;
        if (Hub.gameMode == GameMode.EternalRift)
            aim = InRift();
        else if (Hub.gameMode == GameMode.OpenWorld)
        {
            if (Time.Now - lastUpkeep > UpkeepPause)
            {
                lastUpkeep = Time.Now;
                Upkeep.Grow();
            }
            aim = Attacker() ?? (Time.Now < lingersUntil ? null : InWorld());
        }
    }

    private void Complete(Quest quest)
    {
        if (quest.type != QuestType.Main)
            return;
        journey.Add(new()
        {
            Quest = quest.id,
            Level = Hub.playerLevelController.playerLevel,
            Minutes = Math.Round((Played - legBegan) / 60, 1),
            Gathering = Math.Round(gathered / 60, 1),
            Deaths = deaths,
            Blow = Math.Round(Hero.GetDamage()),
            Notes = string.Join(", ", notes.Distinct()),
        });
        notes.Clear();
        (legBegan, gathered, deaths, riftsOfLeg) = (Played, 0, 0, 0);
        journey.Save();
        lingersUntil = Time.Now + 4;
        lastUpkeep = Time.Now + 3 - UpkeepPause;
        Hub.CallAfter(static () => Hub.LootAllItemsOnGround(), 1.5f);
    }

    private string Situation() =>
        $"quest {ST.QuestManager.GetPlayerQuestSaveData().activeQuests.FirstOrDefault() switch { { } quest => $"{quest.id} {quest.state}", _ => "-" }}, level {Hub.playerLevelController.playerLevel}, {Hub.gameMode}, at {Here}, on the way to {aim}{(Hero.CanOperate ? "" : ", held")}{(RootManager.tutorialManager.tutorialActive ? ", in a lesson" : "")}";

    private static string Screen() => $"scale {Time.Scale} paused {RootManager.gameplayManager.OrNull()?.gamePaused} windows " + string.Join(", ", Scene.FindAll<Game.Window>().Select(w => $"{w.GetType().Name}:{w.Object.Name} done {w.isDone}"))
        + " buttons " + string.Join(" ", Scene.FindAll<Button>().Where(b => TestInput.PlaceOf(b.Object.Name) is not null).Select(b => b.Object.Name));

    private string Debug() => Screen() + "\n" + string.Join("\n", Quests.GetPlayerQuestSaveData().activeQuests.Select(q => $"{q.id} {q.state} w{q.worldId} end {q.getQuestEndPosition} npc {Quests.GetExistingQuestNpc(q.id)?.Transform.Position} active {Quests.GetExistingQuestNpc(q.id)?.Object.ActiveInHierarchy} holder {Quests.GetQuestNpc(q)?.Transform.Position}"
        + string.Join(",", q.objectives.Select(o => $"{o.type} {o.activeAmount}/{o.targetAmount}")))) + $"\n can {Hub.canPlayerReceiveQuests} mode {Hub.gameMode} world {Hub.GetWorldLevel()} hp {Hero.stats.GetActualStatCapped(Stat.CurrentHp)}/{Hero.stats.GetActualStatCapped(Stat.MaxHp)} weapon {Hero.activeWeapons.FirstOrDefault()?.data.type} near "
        + string.Join(" ", ST.EnemyManager.activeEnemies.Where(e => e.Alive() && Vector3.Distance(e.Transform.Position, Here) < 30).Select(e => $"{e.type} L{e.level} {e.state} {e.stats.GetActualStatCapped(Stat.CurrentHp):N0} {Vector3.Distance(e.Transform.Position, Here):N0}"));

    // What opens over the game.

    private double openSince;

    /// <summary>Taps lessons, questions and pages away. True while something holds the game.</summary>
    private bool AnswerWindows()
    {
        if (Time.Frame % (3 * Thinking) != 0)
            return false;
        var lessons = RootManager.tutorialManager;
        if (lessons.tutorialActive)
        {
            if (openSince == 0)
                openSince = Time.RealNow;
            if (Time.RealNow - openSince > 15)
                lessons.ForceFinishActiveTutorialSequence();
            else
                Tap(lessons.focusArea.ToScreen(lessons.focusArea.Area.Center));
            return true;
        }
        openSince = 0;
        if (Scene.FindFirst<Game.Window>() is not { } window)
        {
            // A lesson has led into a page.
            if (!Hero.CanOperate)
                Tap("WorldTab");
            return false;
        }
        if (window is GenericPopUp question)
            Tap(question.buttons[0].button.Object);
        else if (window.Object.GetInParents<QuestDialogue>() is not null || window.Object.GetInChildren<QuestDialogue>() is not null)
            Tap("acceptButton");
        else if (!window.isDone)
            window.Close();
        return true;
    }

    private static void Tap(Vector2 point) => TestInput.Click(point);

    private static void Tap(string name)
    {
        if (TestInput.PlaceOf(name) is { } place)
            Tap(place);
    }

    private static void Tap(SceneObject button)
    {
        if (button.Alive() && button.Transform is RectTransform rect)
            Tap(rect.ToScreen(rect.Area.Center));
    }
}
