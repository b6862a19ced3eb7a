using System.Numerics;

namespace Desktop.Tests;

/// <summary>Plays the whole game without a window, by the same keys and touches as anybody.</summary>
internal sealed class Player : IDisposable
{
    private readonly GameSession session;

    /// <param name="starting">The game's server, if somebody else needs it too.</param>
    public Player(string folder, Task<Server.GameServer>? starting = null)
    {
        Authoring.Register(typeof(RootManager).Assembly);
        GameLoop.Reset();
        Log.Clear();
        DataFiles.Open(folder);
        session = GameSession.Start(folder, null, null, starting, savings: 1_000_000) ?? throw new InvalidOperationException(Errors);
    }

    /// <summary>What went wrong so far.</summary>
    public static string Errors => string.Join('\n', Log.Entries.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text));

    /// <summary>Those that can be touched now.</summary>
    private static IEnumerable<SceneObject> Buttons => Scene.Roots.SelectMany(static root => root.GetAllInChildren<Button>(includeInactive: false))
        .Select(static button => button.Object).Where(static button => TestInput.PlaceOf(button) is not null);

    /// <summary>For those who want to know why somebody plays no further.</summary>
    private static string Whereabouts
    {
        get
        {
            if (ST.GameplayManager.OrNull()?.player.OrNull() is not { } hero)
                return "";
            var questManager = ST.QuestManager;
            var quests = questManager.GetPlayerQuestSaveData().activeQuests
                .Select(quest => $"{quest.id} ({string.Join(", ", quest.objectives.Select(o => $"{o.type} {o.targetEnemyType} {o.activeAmount}/{o.targetAmount}"))}; its end {questManager.GetQuestEndPosition(quest.id)})");
            var offered = questManager.availableQuestsForTaking.Select(quest => $"{quest.id} at {questManager.GetQuestStartPosition(quest.id)}");
            var lessons = ST.TutorialManager;
            string lesson = lessons.tutorialActive
                ? $"In the lesson {lessons.activeTutorialKey}, {lessons.activeTutorialSequence.Count} steps to go, lit at "
                    + $"{lessons.focusArea.ToScreen(lessons.focusArea.Area.Center)}: {lessons.title.Text}"
                : "In no lesson";
            var enemies = ST.EnemyManager.activeEnemies.Where(static enemy => enemy.Alive() && !enemy.IsDead)
                .OrderBy(enemy => Vector3.Distance(enemy.Transform.Position, hero.Transform.Position)).Take(5)
                .Select(static enemy => $"{enemy.type} {enemy.Transform.Position}");
            return $"""

                The hero stands at {hero.Transform.Position}, {(hero.CanOperate ? "free to move" : "held")}, {(hero.IsDead ? "dead" : "alive")}, time runs at {Time.Scale}.
                Quests: {string.Join("; ", quests)}. Offered: {string.Join("; ", offered)}.
                {lesson}.
                Buttons: {string.Join(", ", Buttons.Select(static button => button.Name))}.
                Enemies: {string.Join(", ", enemies)}.
                """;
        }
    }

    /// <summary>Plays on until something is so. The server answers in real time: no frame is shorter than a millisecond.</summary>
    public static void Until(string what, Func<bool> isSo, double most = 60)
    {
        for (double end = Time.RealNow + most; !isSo(); Thread.Sleep(1))
        {
            if (Time.RealNow > end)
                throw new TimeoutException($"After {most} seconds not so: {what}. {Whereabouts}\n{Errors}");
            TestInput.Step();
        }
    }

    public static void Wait(double seconds)
    {
        double end = Time.RealNow + seconds;
        Until("time has passed", () => Time.RealNow >= end, seconds + 1);
    }

    public static void Click(string name)
    {
        Until($"{name} can be touched", () => CanClick(name));
        TestInput.Click(name);
    }

    /// <summary>From the first picture to the start menu.</summary>
    public static void SignIn()
    {
        Until("the world stands", () =>
        {
            if (CanClick("GuestLoginButton"))
                TestInput.Click("GuestLoginButton");
            return ST.GameplayManager.OrNull()?.player.OrNull() is not null;
        });
    }

    /// <summary>A new hero who has lived through all quests before the given one.</summary>
    public static void BeginAt(int quest, int level)
    {
        SignIn();
        // The game may have ended once since he chose his looks.
        if (UIManager.IsCustomized)
            GoOn();
        else
        {
            Click("DoneButton");
            Click("ConfirmButton");
            Land();
        }
        var quests = ST.SaveManager.playerProgressData.questSaveData;
        quests.activeQuests.Clear();
        quests.completedQuestIds = [.. Enumerable.Range(0, quest)];
        ST.GameplayManager.playerLevelController.playerLevel = level;
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
    }

    /// <summary>The hero of an earlier game.</summary>
    public static void GoOn()
    {
        SignIn();
        Until("the hero has landed", () =>
        {
            // A guest hears now and then what he risks, whoever stood before somebody with a quest is asked at once, and what was owed to him is shown.
            // The first of a name may be covered by the one to touch.
            foreach (string name in (string[])["StandardButton", "StartButton", "declineButton", "Bg"])
                if (Time.Frame % 20 == 0 && Buttons.FirstOrDefault(button => button.Name == name) is { } button)
                    TestInput.Click(button);
            return HasLanded;
        });
    }

    private static bool HasLanded => ST.GameplayManager is { gameState: GameState.InGame, player.CanOperate: true };

    private static void Land() => Until("the hero has landed", () => HasLanded);

    public void Dispose()
    {
        GameLoop.Shutdown();
        session.Dispose();
        GameLoop.Reset();
    }

    public static bool CanClick(string name) => TestInput.PlaceOf(name) is not null;
}
