using System.Diagnostics;

namespace Autopilot;

/// <summary>
/// Plays as somebody who follows the story: walks, fights, reads nothing, and looks after his gear. He is as strong as what he has won makes him.
/// Long ways are counted, not walked.
/// </summary>
internal sealed partial class Pilot(Session session, Journey journey)
{
    private const int Thinking = 10;

    /// <summary>Seconds; 0 if he keeps silent.</summary>
    public int TalksEvery { get; init; }

    /// <summary>Nothing takes his health.</summary>
    public bool IsSpared { get; init; }

    /// <summary>He reads everything and walks every step.</summary>
    public bool IsNewcomer { get; init; }

    /// <summary>Seconds for the words of a lesson, and for those of a window.</summary>
    private const double LessonTime = 2.2, WindowTime = 5;

    /// <summary>He stays in the marks of common enemies, as somebody does who has not understood them.</summary>
    public bool IsCareless { get; init; }

    /// <summary>Seconds between two looks into the bag.</summary>
    private const double UpkeepPause = 45;

    private readonly List<string> notes = [];

    /// <summary>Seconds that were counted instead of played.</summary>
    private double counted;

    private double lastUpkeep, legBegan, gathered, ofItInRifts, lingersUntil;
    private double? gathersSince;
    private QVActor? lastFoe;
    private Tally? tally;
    private Attention? attention;
    private int deaths;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    private static Vector3 Here => Hero.Transform.Position;

    private double Played => Time.Now + counted;

    /// <summary>From the first picture into the world; a new player's hero keeps his looks.</summary>
    public void Begin(int quest)
    {
        Until(static () => ST.GameplayManager.OrNull() is { gameState: GameState.InGame, player.CanOperate: true }, () =>
        {
            if (Scene.FindFirst<GenericPopUp>() is { } question)
            {
                Tap(question.buttons[0].button.Object);
                return;
            }
            // He was left beside somebody who has something to ask.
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
        Hero.OnGetHit += foe => lastFoe = foe;
        Hero.OnDeath += () =>
        {
            deaths++;
            notes.Add($"killed by {(lastFoe as Enemy)?.type.ToString() ?? "the land"}");
            lastFoe = null;
        };
        ST.QuestManager.OnQuestComplete += Complete;
        tally = new(Hero);
        attention = IsNewcomer ? new() : null;
        legBegan = Played;
        Preferences.SetInt("AutoSelectRiftUpgrades", 1);
    }

    /// <param name="last">He stops after this quest.</param>
    public void Play(TimeSpan time, int last = LastQuest)
    {
        var watch = Stopwatch.StartNew();
        double began = Time.Now;
        while (watch.Elapsed < time && !ST.QuestManager.IsQuestCompleted(last))
        {
            if (Time.Frame % Thinking == 0)
                Think();
            if (Hero.CanOperate && Fight() is { } place)
                aim = place;
            if (TalksEvery > 0 && Time.Frame % (30 * TalksEvery) == 0)
                Console.WriteLine(Describe());
            Steer();
            double before = Played;
            session.Step();
            tally!.Watch();
            attention?.Watch();
            if (gathersSince is not null && Hub.gameMode != GameMode.OpenWorld)
                ofItInRifts += Played - before;
        }
        Hold(default);
        // The last seconds are saved, too.
        for (double end = Time.Now + 8; Time.Now < end;)
            session.Step();
        journey.Now = journey.Now.AddSeconds(Time.RealNow + 60);
        Console.WriteLine($"{(Time.Now - began) / watch.Elapsed.TotalSeconds:N1} times as fast as real time; {Describe()}");
        if (attention is not null)
            Console.WriteLine(attention.Describe());
    }

    private void Until(Func<bool> isSo, Action act)
    {
        for (int frame = 0; !isSo(); frame++)
        {
            if (frame % 15 == 0)
                act();
            session.Step();
            if (frame > 30 * 600)
                throw new TimeoutException("The game does not begin");
        }
    }

    private void Think()
    {
        aim = null;
        Hero.actualDamageTakenPrevented = IsSpared;
        if (Hub.gameMode == GameMode.BossTower)
            AnswerTower();
        else if (Hub.gameMode == GameMode.EternalRift)
            AnswerRift();
        if (AnswerWindows() || Hub.gameState != GameState.InGame || !Hero.CanOperate)
            return;
        if (Hub.gameMode == GameMode.EternalRift)
            aim = InRift() is var way && StepAside() is { } aside ? aside : way;
        else if (Hub.gameMode == GameMode.BossTower)
            aim = StepAside() ?? InTower();
        else if (Hub.gameMode == GameMode.OpenWorld)
        {
            if (Time.Now - lastUpkeep > UpkeepPause)
            {
                lastUpkeep = Time.Now;
                Upkeep.Grow();
            }
            aim = StepAside() ?? Globe() ?? Attacker() ?? OnErrand() ?? (Time.Now < lingersUntil ? null : InWorld());
        }
    }

    private void Complete(Quest quest)
    {
        if (quest.type is not (QuestType.Main or QuestType.Side))
            return;
        attention?.Add(quest.id);
        var (common, strong) = tally!.Take();
        journey.Add(new()
        {
            Quest = quest.id,
            Level = Hub.playerLevelController.playerLevel,
            Minutes = Math.Round((Played - legBegan) / 60, 1),
            Rift = Math.Round(ofItInRifts / 60, 1),
            Hunting = Math.Round((gathered - ofItInRifts) / 60, 1),
            Deaths = deaths,
            Blow = Math.Round(Hero.GetDamage()),
            Toughness = $"{Hero.stats.GetActualStatCapped(Stat.MaxHp):N0}, {Hero.stats.GetActualStatCapped(Stat.Armor):N0}",
            Common = common,
            Strong = strong,
            Purse = ST.CurrencyManager.PlayerCurrencyInventory.ToDictionary(static held => held.Key.ToString(), static held => (long)held.Value),
            Notes = string.Join(", ", notes.CountBy(static note => note).Select(static note => note.Value > 1 ? $"{note.Value} x {note.Key}" : note.Key)),
        });
        notes.Clear();
        (legBegan, gathered, ofItInRifts, deaths, riftsOfLeg) = (Played, 0, 0, 0, 0);
        journey.Save();
        lingersUntil = Time.Now + 4;
        lastUpkeep = Time.Now + 3 - UpkeepPause;
        Hub.CallAfter(static () => Hub.LootAllItemsOnGround(), 1.5f);
    }

    /// <summary>For whoever wonders why he comes no farther.</summary>
    private string Describe()
    {
        var text = new System.Text.StringBuilder($"{Played / 60:N1} min, level {Hub.playerLevelController.playerLevel}, {Hub.gameMode}, at {Here:N0} on the "
            + $"way to {aim:N0}, health {Hero.stats.GetActualStatCapped(Stat.CurrentHp):N0}");
        foreach (var quest in Quests.GetPlayerQuestSaveData().activeQuests)
            text.Append(
                $"; quest {quest.id} {quest.state} {string.Join(' ', quest.objectives.Select(static o => $"{o.type} {o.activeAmount}/{o.targetAmount}"))}");
        text.Append(Hero.CanOperate ? "" : "; held").Append(ST.TutorialManager.tutorialActive ? "; in a lesson" : "");
        if (Scene.FindFirst<Game.Window>() is { } window)
            text.Append($"; {window.GetType().Name} is open");
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && !enemy.IsDead && Vector3.Distance(enemy.Transform.Position, Here) is < 12 and var distance)
                text.Append($"; {enemy.type} {enemy.level} {enemy.state} {distance:N0} m {enemy.stats.GetActualStatCapped(Stat.CurrentHp):N0}");
        return text.ToString();
    }

    // What opens over the game.

    private double openSince;

    /// <summary>Taps lessons, questions and pages away. True while something holds the game.</summary>
    private bool AnswerWindows()
    {
        if (Time.Frame % (3 * Thinking) != 0)
            return false;
        var lessons = ST.TutorialManager;
        if (lessons.tutorialActive)
        {
            if (openSince == 0)
                openSince = Time.RealNow;
            if (IsNewcomer && !IsRead(lessons.activeTutorialSequence.FirstOrDefault(), LessonTime))
                return true;
            if (Time.RealNow - openSince > 15)
                lessons.ForceFinishActiveTutorialSequence();
            else
                Tap(lessons.focusArea.ToScreen(lessons.focusArea.Area.Center));
            return true;
        }
        openSince = 0;
        // A question lies over any page.
        if ((Scene.FindFirst<GenericPopUp>() ?? Scene.FindFirst<Game.Window>()) is not { } window)
        {
            // A lesson has led into a page, or a menu lies over the stick.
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

    private object? reads;
    private double readsSince;

    private bool IsRead(object? words, double seconds)
    {
        if (!ReferenceEquals(words, reads))
            (reads, readsSince) = (words, Time.RealNow);
        return Time.RealNow - readsSince > seconds;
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
