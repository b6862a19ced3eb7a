using System.Diagnostics;

namespace Autopilot;

/// <summary>
/// Plays the story like a player who follows the arrows, fights and improves the hero's equipment, but reads nothing. The hero only has what he has earned.
/// </summary>
internal sealed partial class Pilot(Session session, Journey journey)
{
    private const int FramesPerDecision = 10;

    /// <summary>Seconds between reports on the console, or 0 for no reports.</summary>
    public int ReportInterval { get; init; }

    /// <summary>Whether the hero takes no damage.</summary>
    public bool IsInvulnerable { get; init; }

    /// <summary>Whether to play like a new player, who reads all texts.</summary>
    public bool IsNewcomer { get; init; }

    /// <summary>How long a new player takes to read a tutorial or a window, in seconds.</summary>
    private const double TutorialTime = 2.2, WindowTime = 5;

    /// <summary>Whether the hero stays in the danger zones of normal enemies, like a player who hasn't understood them.</summary>
    public bool IsCareless { get; init; }

    /// <summary>Seconds after which the hero's equipment is improved again.</summary>
    private const double SecondsBetweenUpkeep = 45;

    private readonly List<string> notes = [];
    private bool hasProblem;

    /// <summary>Estimated seconds for long distances over which the hero was moved instead of walking.</summary>
    private double countedSeconds;

    private double lastUpkeep, questStart, trainingSeconds, riftSeconds, waitsUntil;
    private double? trainsSince;
    private QVActor? lastAttacker;
    private Tally? fights;
    private Attention? attention;
    private int deathCount;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    private static Vector3 Here => Hero.Transform.Position;

    /// <summary>Seconds of play so far, including <see cref="countedSeconds"/>.</summary>
    private double Played => Time.Now + countedSeconds;

    /// <summary>Starts the game and waits until the hero is in the world. A new hero keeps his default look.</summary>
    /// <param name="quest">Quest with which a new journey starts, or 0 for the beginning of the story.</param>
    public void Begin(int quest)
    {
        Until(static () => ST.GameplayManager.OrNull() is { gameState: GameState.InGame, player.CanOperate: true }, () =>
        {
            if (Scene.FindFirst<GenericPopUp>() is { } question)
            {
                Tap(question.buttons[0].button.Object);
                return;
            }
            // An NPC next to the hero may offer a quest immediately.
            if (Scene.FindFirst<QuestDialogue>() is not null)
            {
                Tap("acceptButton");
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
        Hero.OnGetHit += target => lastAttacker = target;
        Hero.OnDeath += () =>
        {
            deathCount++;
            notes.Add($"killed by {(lastAttacker as Enemy)?.type.ToString() ?? "the terrain"}");
            lastAttacker = null;
        };
        ST.QuestManager.OnQuestComplete += Complete;
        fights = new(Hero);
        session.Stepped += fights.Watch;
        if (IsNewcomer)
        {
            attention = new();
            session.Stepped += attention.Watch;
            Hand.SecondsPerText = TutorialTime;
        }
        questStart = Played;
        Hand.Failed += AddProblem;
    }

    /// <summary>Plays the story.</summary>
    /// <param name="time">Maximum real time.</param>
    /// <param name="last">The quest after which to stop. After the last quest of the story, all side quests follow.</param>
    public void Play(TimeSpan time, int last = LastQuest)
    {
        var watch = Stopwatch.StartNew();
        double began = Time.Now;
        while (watch.Elapsed < time && (!Quests.IsQuestCompleted(last) || last == LastQuest && OpenQuests().Any()))
        {
            if (Time.Frame % FramesPerDecision == 0)
                Think();
            if (Hero.CanOperate && Fight() is { } place)
                goalPosition = place;
            if (ReportInterval > 0 && Time.Frame % (30 * ReportInterval) == 0)
                Console.WriteLine(Describe());
            Steer();
            double before = Played;
            session.Step();
            if (trainsSince is not null && Hub.gameMode != GameMode.OpenWorld)
                riftSeconds += Played - before;
        }
        Hold(default);
        // Wait until the last seconds have been saved as well.
        for (double end = Time.Now + 8; Time.Now < end;)
            session.Step();
        journey.Now = journey.Now.AddSeconds(Time.RealNow + 60);
        Console.WriteLine($"{(Time.Now - began) / watch.Elapsed.TotalSeconds:N1} times as fast as real time; {Describe()}");
        if (attention is not null)
            Console.WriteLine(attention.Describe());
    }

    private void Until(Func<bool> condition, Action act)
    {
        for (int frame = 0; !condition(); frame++)
        {
            if (frame % 15 == 0)
                act();
            session.Step();
            // Give the threads that load the game time to finish.
            Thread.Sleep(1);
            if (frame > 30 * 600)
                throw new TimeoutException("The game doesn't start.");
        }
    }

    private void Think()
    {
        goalPosition = null;
        WatchProgress();
        Hero.actualDamageTakenPrevented = IsInvulnerable;
        if (Hub.gameMode == GameMode.BossTower)
            CloseTowerPages();
        else if (Hub.gameMode == GameMode.EternalRift)
            CloseRiftPages();
        if (CloseWindows() || Hub.gameState != GameState.InGame || !Hero.CanOperate)
            return;
        if (Hub.gameMode == GameMode.EternalRift)
            goalPosition = RiftGoal() is var riftGoal && SafePosition() is { } safePosition ? safePosition : riftGoal;
        else if (Hub.gameMode == GameMode.BossTower)
            goalPosition = SafePosition() ?? TowerGoal();
        else if (Hub.gameMode == GameMode.OpenWorld)
        {
            if (Time.Now - lastUpkeep > SecondsBetweenUpkeep && !Hero.inCombat)
            {
                lastUpkeep = Time.Now;
                Upkeep.ImproveHero();
                // He stood still meanwhile, but isn't lost.
                FindWay();
            }
            goalPosition = SafePosition() ?? HealthGlobePosition() ?? AttackerPosition() ?? SideFight() ?? (Time.Now < waitsUntil ? null : StoryGoal());
        }
    }

    private void Complete(Quest quest)
    {
        if (quest.type is not (QuestType.Main or QuestType.Side))
            return;
        attention?.Add(quest.id);
        var (common, strong) = fights!.Take();
        journey.Add(new()
        {
            Quest = quest.id,
            Level = Hub.playerLevelController.playerLevel,
            Minutes = Math.Round((Played - questStart) / 60, 1),
            Rift = Math.Round(riftSeconds / 60, 1),
            Hunting = Math.Round((trainingSeconds - riftSeconds) / 60, 1),
            Deaths = deathCount,
            Blow = Math.Round(Hero.GetDamage()),
            Toughness = $"{Hero.stats.GetActualStatCapped(Stat.MaxHp):N0}, {Hero.stats.GetActualStatCapped(Stat.Armor):N0}",
            Common = common,
            Strong = strong,
            Purse = ST.CurrencyManager.PlayerCurrencyInventory.ToDictionary(static held => held.Key.ToString(), static held => (long)held.Value),
            Notes = string.Join(", ", notes.CountBy(static note => note).Select(static note => note.Value > 1 ? $"{note.Value} x {note.Key}" : note.Key)),
            HasProblem = hasProblem,
        });
        notes.Clear();
        hasProblem = false;
        (questStart, trainingSeconds, riftSeconds, deathCount, riftRuns) = (Played, 0, 0, 0, 0);
        journey.Save();
        waitsUntil = Time.Now + 4;
        lastUpkeep = Time.Now + 3 - SecondsBetweenUpkeep;
    }

    private void AddProblem(string text)
    {
        notes.Add(text);
        hasProblem = true;
    }

    /// <summary>Describes the current state, to find out why the hero makes no progress.</summary>
    private string Describe()
    {
        var text = new System.Text.StringBuilder($"{Played / 60:N1} min, level {Hub.playerLevelController.playerLevel}, {Hub.gameMode}, at {Here:N0} on the "
            + $"way to {goalPosition:N0}, health {Hero.stats.GetActualStatCapped(Stat.CurrentHp):N0}");
        foreach (var quest in Quests.GetPlayerQuestSaveData().activeQuests)
            text.Append(
                $"; quest {quest.id} {quest.state} {string.Join(' ', quest.objectives.Select(static o => $"{o.type} {o.activeAmount}/{o.targetAmount}"))}");
        text.Append(Hero.CanOperate ? "" : "; can't move").Append(ST.TutorialManager.tutorialActive ? "; in a tutorial" : "");
        if (Scene.FindFirst<Game.Window>() is { } window)
            text.Append($"; {window.GetType().Name} is open");
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && !enemy.IsDead && Vector3.Distance(enemy.Transform.Position, Here) is < 12 and var distance)
                text.Append($"; {enemy.type} {enemy.level} {enemy.state} {distance:N0} m {enemy.stats.GetActualStatCapped(Stat.CurrentHp):N0}");
        return text.ToString();
    }

    /// <summary>Real time at which the current tutorial was first seen, or 0 if there is none.</summary>
    private double openSince;

    /// <summary>Closes tutorials, questions and windows. Returns whether there was one.</summary>
    private bool CloseWindows()
    {
        if (Time.Frame % (3 * FramesPerDecision) != 0)
            return false;
        var tutorials = ST.TutorialManager;
        if (tutorials.tutorialActive)
        {
            if (openSince == 0)
                openSince = Time.RealNow;
            if (IsNewcomer && !IsRead(tutorials.activeTutorialSequence.FirstOrDefault(), TutorialTime))
                return true;
            if (Time.RealNow - openSince > 15)
                tutorials.ForceFinishActiveTutorialSequence();
            else
                Tap(tutorials.focusArea.ToScreen(tutorials.focusArea.Area.Center));
            return true;
        }
        openSince = 0;
        // Questions appear on top of other windows, so close them first.
        if ((Scene.FindFirst<GenericPopUp>() ?? Scene.FindFirst<Game.Window>()) is not { } window)
        {
            // A tutorial may have opened a page, or a menu may cover the joystick.
            if (Hero.disabledByUi)
                Tap("WorldTab");
            else if (Hero.CanOperate && !Hero.joystick.background.IsReachable)
                ST.UIManager.UIPlayMode();
            return false;
        }
        if (IsNewcomer && !IsRead(window, WindowTime))
            return true;
        if (window is GenericPopUp question)
            Tap(question.buttons[0].button.Object);
        else if (window.Object.GetInParents<QuestDialogue>() is not null || window.Object.GetInChildren<QuestDialogue>() is not null)
            Tap("acceptButton");
        else if (window is ERTemporaryUpgradePanel)
            Tap(nameof(ERTemporaryUpgradeHolder));
        else if (window is { isDone: false } and not TeleportBookUI)
            window.Close();
        return true;
    }

    private object? currentText;
    private double readingSince;

    private bool IsRead(object? text, double seconds)
    {
        if (!ReferenceEquals(text, currentText))
            (currentText, readingSince) = (text, Time.RealNow);
        return Time.RealNow - readingSince > seconds;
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
