using System.Diagnostics;

namespace Autopilot;

/// <summary>
/// Plays the story like a player who follows the arrows, fights and improves the hero's equipment, but reads nothing. The hero only has what he has earned.
/// </summary>
internal sealed partial class Pilot(Session session, Journey journey)
{
    private const int DecisionsPerSecond = 3;

    /// <summary>Seconds between reports on the console, or 0 for no reports.</summary>
    public int ReportInterval { get; init; }

    /// <summary>Whether the hero takes no damage.</summary>
    public bool IsInvulnerable { get; init; }

    /// <summary>Whether to play like a new player, who reads all texts.</summary>
    public bool IsNewcomer { get; init; }

    /// <summary>Whether the hero stays in the danger zones of normal enemies, like a player who hasn't understood them.</summary>
    public bool IsCareless { get; init; }

    /// <summary>Whether the hero walks in only eight directions, like that of a player with a keyboard.</summary>
    public bool HasKeyboard { get; init; }

    /// <summary>Seconds after which the hero's equipment is improved again.</summary>
    private const double SecondsBetweenUpkeep = 45;

    private readonly List<string> notes = [];
    private bool hasProblem;

    /// <summary>Estimated walking time, in seconds, for all distances over which the hero was moved instead.</summary>
    private double countedSeconds;

    private double lastUpkeep, questStart, huntingSeconds, riftSeconds, waitsUntil;

    /// <summary>Whether the hero is gaining experience because the next quest requires a higher level.</summary>
    private bool isTraining;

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
        for (int frame = 0; ST.GameplayManager.OrNull() is not { gameState: GameState.InGame, player.CanOperate: true }; frame++)
        {
            if (frame > session.FramesPerSecond * 600)
                throw new TimeoutException("The game doesn't start.");
            if (frame % 15 == 0)
            {
                if (Scene.FindFirst<GenericPopUp>() is { } question)
                    Hand.TryClick(question.buttons[0].Object);
                // An NPC next to the hero may offer a quest immediately.
                foreach (string button in (string[])["GuestLoginButton", "DoneButton", "ConfirmButton", "StartButton", "acceptButton"])
                    Hand.TryClick(button);
            }
            session.Step();
            // Give the threads that load the game time to finish.
            Thread.Sleep(1);
        }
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
            Hand.ReadingTime = (2.2, 5);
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
            PlayFrame();
        Hold(default);
        // Wait until the last seconds have been saved as well.
        TestInput.Wait(8);
        journey.Now = journey.Now.AddSeconds(Time.RealNow + 60);
        Console.WriteLine($"{(Time.Now - began) / watch.Elapsed.TotalSeconds:N1} times as fast as real time; {Describe()}");
        if (attention is not null)
            Console.WriteLine(attention.Describe());
    }

    private void PlayFrame()
    {
        double before = Played;
        if (Time.Frame % (session.FramesPerSecond / DecisionsPerSecond) == 0)
            Think();
        if (Hero.CanOperate && Fight() is { } position)
            goalPosition = position;
        if (ReportInterval > 0 && Time.Frame % (session.FramesPerSecond * ReportInterval) == 0)
            Console.WriteLine(Describe());
        Steer();
        session.Step();
        if (isTraining)
            (Hub.gameMode == GameMode.OpenWorld ? ref huntingSeconds : ref riftSeconds) += Played - before;
    }

    private void Think()
    {
        goalPosition = null;
        // Closing windows and improving the equipment take time, during which the hero must not keep walking.
        Hold(default);
        WatchProgress();
        Hero.actualDamageTakenPrevented = IsInvulnerable;
        if (CloseWindows() || Hub.gameState != GameState.InGame || !Hero.CanOperate)
            return;
        if (Hub.gameMode == GameMode.OpenWorld && Time.Now - lastUpkeep > SecondsBetweenUpkeep && !Hero.inCombat)
        {
            lastUpkeep = Time.Now;
            Upkeep.ImproveHero();
            // He stood still meanwhile, but isn't lost.
            CountAsProgress();
        }
        goalPosition = SafePosition() ?? Hub.gameMode switch
        {
            GameMode.OpenWorld => HealthGlobePosition() ?? AttackerPosition() ?? SideFight() ?? (Time.Now < waitsUntil ? null : StoryGoal()),
            GameMode.EternalRift => RiftGoal(),
            GameMode.BossTower => TowerGoal(),
            GameMode.Labyrinth => LabyrinthGoal(),
            GameMode.ProvingGrounds when Hero.targeter!.activeTargets.Count == 0 => Nearest(static _ => true, float.MaxValue),
            _ => null,
        };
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
            Hunting = Math.Round(huntingSeconds / 60, 1),
            Deaths = deathCount,
            Blow = Math.Round(Hero.GetDamage()),
            Toughness = $"{Hero.stats.GetActualStatCapped(Stat.MaxHp):N0}, {Hero.stats.GetActualStatCapped(Stat.Armor):N0}",
            Common = common,
            Strong = strong,
            Purse = ST.CurrencyManager.PlayerCurrencyInventory.ToDictionary(static entry => entry.Key.ToString(), static entry => (long)entry.Value),
            Notes = string.Join(", ", notes.CountBy(static note => note).Select(static note => note.Value > 1 ? $"{note.Value} x {note.Key}" : note.Key)),
            HasProblem = hasProblem,
        });
        notes.Clear();
        hasProblem = false;
        questStart = Played;
        huntingSeconds = 0;
        riftSeconds = 0;
        deathCount = 0;
        riftRuns = 0;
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

    /// <summary>Closes tutorials, questions and windows, and starts and leaves runs in game modes. Returns whether anything was open.</summary>
    private static bool CloseWindows()
    {
        if (Hub.gameMode != GameMode.OpenWorld)
            foreach (string button in (string[])["ReadyButton", "ContinueButton", "LeaveButton", "LeaveRiftButton"])
                Hand.TryClick(button);
        if (Hand.HandleInterruption())
            return true;
        // Questions appear on top of other windows, so close them first.
        if ((Scene.FindFirst<GenericPopUp>() ?? Scene.FindFirst<Game.Window>()) is not { } window)
        {
            // A tutorial may have opened a page, or a menu may cover the joystick.
            if (Hero.disabledByUi)
                Hand.TryClick("WorldTab");
            else if (Hero.CanOperate && !Hero.joystick.background.IsReachable)
                ST.UIManager.UIPlayMode();
            return false;
        }
        Hand.WaitFor(() => !window.Alive(), Hand.ReadingTime.Window);
        if (window is GenericPopUp question)
            Hand.TryClick(question.buttons[0].Object);
        else if (window is ERTemporaryUpgradePanel)
            Hand.TryClick(nameof(ERTemporaryUpgradeHolder));
        else if (window is { isDone: false } and not ResultWindow)
            window.Close();
        return true;
    }
}
