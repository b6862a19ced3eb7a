using System.Diagnostics;
using System.Numerics;

namespace Desktop.Tests;

/// <summary>Plays the game without a window, by simulating clicks and keys.</summary>
internal sealed class Player : IDisposable
{
    private readonly GameSession session;

    /// <param name="server">The game server, or null to start a new one.</param>
    public Player(string folder, Task<Server.GameServer>? server = null)
    {
        Authoring.Register(typeof(RootManager).Assembly);
        GameLoop.Reset();
        Log.Clear();
        DataFiles.Open(folder);
        session = GameSession.Start(folder, invitation: null, player: null, server, savings: 1_000_000) ?? throw new InvalidOperationException(Errors);
    }

    /// <summary>All errors in the log.</summary>
    public static string Errors => string.Join('\n', Log.Entries.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text));

    /// <summary>All buttons that can be clicked now.</summary>
    private static IEnumerable<SceneObject> Buttons => Scene.Roots.SelectMany(static root => root.GetAllInChildren<Button>(includeInactive: false))
        .Select(static button => button.Object).Where(static button => TestInput.PositionOf(button) is not null);

    /// <summary>Describes the state of the game, to explain why the player couldn't continue.</summary>
    private static string StateText
    {
        get
        {
            if (ST.GameplayManager.OrNull()?.player.OrNull() is not { } hero)
                return "";
            var questManager = ST.QuestManager;
            var quests = questManager.GetPlayerQuestSaveData().activeQuests
                .Select(quest => $"{quest.id} ({string.Join(", ", quest.objectives.Select(o => $"{o.type} {o.targetEnemyType} {o.activeAmount}/{o.targetAmount}"))}; ends at {questManager.GetQuestEndPosition(quest.id)})");
            var offered = questManager.availableQuestsForTaking.Select(quest => $"{quest.id} at {questManager.GetQuestStartPosition(quest.id)}");
            var tutorials = ST.TutorialManager;
            string tutorial = tutorials.tutorialActive
                ? $"Tutorial {tutorials.activeTutorialKey}, {tutorials.activeTutorialSequence.Count} steps left, highlight at "
                    + $"{tutorials.focusArea.ToScreen(tutorials.focusArea.Area.Center)}: {tutorials.title.Text}"
                : "No tutorial";
            var enemies = ST.EnemyManager.activeEnemies.Where(static enemy => enemy.Alive() && !enemy.IsDead)
                .OrderBy(enemy => Vector3.Distance(enemy.Transform.Position, hero.Transform.Position)).Take(5)
                .Select(static enemy => $"{enemy.type} {enemy.Transform.Position}");
            return $"""

                The hero at {hero.Transform.Position} {(hero.CanOperate ? "can move" : "can't move")} and is {(hero.IsDead ? "dead" : "alive")}. Time scale: {Time.Scale}.
                Quests: {string.Join("; ", quests)}. Offered: {string.Join("; ", offered)}.
                {tutorial}.
                Buttons: {string.Join(", ", Buttons.Select(static button => button.Name))}.
                Enemies: {string.Join(", ", enemies)}.
                """;
        }
    }

    /// <summary>Runs the game until a condition is met. Each frame takes at least a millisecond, so that the server has time to answer.</summary>
    /// <param name="what">Description of the condition for the error message.</param>
    /// <param name="timeout">Seconds (of the game's real time) after which an exception is thrown.</param>
    public static void WaitUntil(string what, Func<bool> condition, double timeout = 60)
    {
        for (double end = Time.RealNow + timeout; !condition(); Thread.Sleep(1))
        {
            if (Time.RealNow > end)
                throw new TimeoutException($"Waited {timeout} seconds in vain until {what}. {StateText}\n{Errors}");
            TestInput.Step();
        }
    }

    public static void Wait(double seconds)
    {
        double end = Time.RealNow + seconds;
        WaitUntil("time has passed", () => Time.RealNow >= end, seconds + 1);
    }

    public static void Click(string name)
    {
        WaitUntil($"{name} can be clicked", () => CanClick(name));
        TestInput.Click(name);
    }

    /// <summary>Signs in as a guest and waits until the world has loaded.</summary>
    public static void SignIn()
    {
        double start = Time.RealNow;
        var clock = Stopwatch.StartNew();
        WaitUntil("the world has loaded", () =>
        {
            // Don't let the game run faster than real time. Otherwise it would give up before the server of a busy computer has answered.
            if (Time.RealNow - start - clock.Elapsed.TotalSeconds is > 0 and var ahead)
                Thread.Sleep(TimeSpan.FromSeconds(ahead));
            if (CanClick("GuestLoginButton"))
                TestInput.Click("GuestLoginButton");
            return ST.GameplayManager.OrNull()?.player.OrNull() is not null;
        });
    }

    /// <summary>Starts with a hero who has completed all quests before the given one.</summary>
    public static void StartAtQuest(int quest, int level)
    {
        SignIn();
        // The hero may already have been created in an earlier session.
        if (UIManager.IsCustomized)
            ContinueGame();
        else
        {
            Click("DoneButton");
            Click("ConfirmButton");
            WaitForLanding();
        }
        var quests = ST.SaveManager.playerProgressData.questSaveData;
        quests.activeQuests.Clear();
        quests.completedQuestIds = [.. Enumerable.Range(0, quest)];
        ST.GameplayManager.playerLevelController.SetPlayerLevel(level);
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
    }

    /// <summary>Continues with the hero of an earlier session.</summary>
    public static void ContinueGame()
    {
        SignIn();
        WaitUntil("the hero has landed", () =>
        {
            // Close windows that can appear at the start: a warning for guests, a quest that is offered, and rewards from the last session.
            // There can be several buttons with the same name, and the first one may be covered.
            foreach (string name in (string[])["StandardButton", "StartButton", "declineButton", "Bg"])
                if (Time.Frame % 20 == 0 && Buttons.FirstOrDefault(button => button.Name == name) is { } button)
                    TestInput.Click(button);
            return HasLanded;
        });
    }

    private static bool HasLanded => ST.GameplayManager.OrNull() is { gameState: GameState.InGame, player.CanOperate: true };

    private static void WaitForLanding() => WaitUntil("the hero has landed", () => HasLanded);

    public void Dispose()
    {
        GameLoop.Shutdown();
        session.Dispose();
        GameLoop.Reset();
    }

    public static bool CanClick(string name) => TestInput.PositionOf(name) is not null;
}
