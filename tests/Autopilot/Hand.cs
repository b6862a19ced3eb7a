using System.Runtime.CompilerServices;

namespace Autopilot;

/// <summary>
/// Uses the game's windows like a player: with the Escape key, and with clicks that must reach their target. The game continues until the methods return.
/// </summary>
internal static class Hand
{
    /// <summary>Seconds of real time after which a click is given up.</summary>
    private const double Patience = 4;

    /// <summary>Seconds after which a tutorial is skipped because clicks don't complete it.</summary>
    private const double TutorialTimeout = 30;

    /// <summary>Maximum movement in pixels per frame at which a player can hit an element.</summary>
    private const float MaxMovement = 20;

    /// <summary>Seconds between two clicks in the same place. The game could ignore a faster one as the second click of a double click.</summary>
    private const double ClickPause = 0.5;

    /// <summary>Distance in pixels by which lists are dragged.</summary>
    private const float DragDistance = 100;

    /// <summary>How long the player reads each step of a tutorial, and each window that appears by itself, in seconds.</summary>
    public static (double Tutorial, double Window) ReadingTime { get; set; } = (0.3, 0.3);

    /// <summary>Raised with an explanation when something can't be clicked, because a player may have the same problem.</summary>
    public static event Action<string>? Failed;

    private static (Vector2 Position, double Time) lastClick;

    private static UIManager UI => ST.UIManager;

    /// <summary>
    /// Clicks an element as soon as a player could do that. Completes tutorials and accepts quests that are in the way. Returns false if the element can't be
    /// clicked.
    /// </summary>
    /// <param name="find">Returns the element, or null if it doesn't exist yet.</param>
    public static bool Click(Func<Component?> find, [CallerArgumentExpression(nameof(find))] string name = "")
    {
        string problem = "it doesn't exist";
        bool isInterrupted = false;
        var last = new Vector2(float.MinValue);
        for (double end = Time.RealNow + Patience; Time.RealNow < end; TestInput.Step())
        {
            if (HandleInterruption())
            {
                isInterrupted = true;
                end = Time.RealNow + Patience;
            }
            if (find() is not { } target || !target.Alive())
                continue;
            try
            {
                TestInput.ScrollTo(target.Object);
                var point = TestInput.PointOn(target.Object);
                bool isMoving = Vector2.Distance(point, last) > MaxMovement;
                last = point;
                if (isMoving || target.Get<Control>() is { Reacts: false })
                {
                    problem = isMoving ? "it is moving" : "it doesn't react";
                    continue;
                }
                if (Vector2.Distance(point, lastClick.Position) < MaxMovement && Time.RealNow - lastClick.Time is >= 0 and < ClickPause)
                    continue;
                ClickAt(point);
                return true;
            }
            catch (InvalidOperationException e)
            {
                problem = e.Message;
            }
        }
        // The tutorial may have led to another page.
        if (!isInterrupted)
            Failed?.Invoke($"can't click {string.Join(' ', name.Split('\n', StringSplitOptions.TrimEntries)).Replace("() => ", "")}: {problem}");
        return false;
    }

    /// <summary>Clicks an object, given by its name, if a click would reach it. Unlike <see cref="Click"/>, this doesn't wait for it.</summary>
    public static void TryClick(string name) => TryClick(TestInput.PositionOf(name));

    public static void TryClick(SceneObject target) => TryClick(TestInput.PositionOf(target));

    private static void TryClick(Vector2? position)
    {
        if (position is { } point)
            ClickAt(point);
    }

    private static void ClickAt(Vector2 point)
    {
        TestInput.Click(point);
        lastClick = (point, Time.RealNow);
    }

    /// <summary>Waits until a condition is true. Returns false if that takes too long.</summary>
    public static bool WaitFor(Func<bool> condition, double seconds = Patience)
    {
        for (double end = Time.RealNow + seconds; !condition(); TestInput.Step())
            if (Time.RealNow > end)
                return false;
        return true;
    }

    /// <summary>Returns an open window of this type, or null if there is none.</summary>
    public static T? Open<T>() where T : Game.Window => Scene.FindAll<T>().Find(static window => !window.isDone);

    /// <summary>Opens a page of the bar at the bottom.</summary>
    public static bool OpenPage(Component page)
    {
        var bar = UI.footer!;
        return OpenFromMenu(() => Array.Find(bar.navigationTabs, tab => tab.tabUiInstance == page.Object)!.tab, () => bar.activeTabUi == page.Object)
            && WaitFor(() => !bar.inTransition);
    }

    /// <summary>Clicks a button of the menu until it has opened something. Opens the menu before, and again if it closes because the hero moves.</summary>
    public static bool OpenFromMenu(Func<Component?> find, Func<bool> isOpen)
    {
        const double timeout = 8;
        TestInput.HoldStick(default);
        for (double end = Time.RealNow + timeout; !isOpen();)
            if (Time.RealNow > end || !Click(() => UI.uiHidden ? UI.showMenuButton : find()))
                return false;
            else
                WaitFor(isOpen, 0.3);
        return true;
    }

    /// <summary>Closes all windows above the current page.</summary>
    public static void CloseWindows() => Escape(static () => Scene.FindFirst<Game.Window>() is not null);

    /// <summary>Closes all windows and pages, so that the hero can walk again.</summary>
    public static void Leave() => Escape(static () => Scene.FindFirst<Game.Window>() is not null || ST.Hero?.disabledByUi == true);

    private static void Escape(Func<bool> isOpen)
    {
        const double timeout = 10, interval = 0.4;
        for (double end = Time.RealNow + timeout; isOpen();)
        {
            if (Time.RealNow > end)
            {
                Failed?.Invoke($"can't leave {Scene.FindFirst<Game.Window>()?.Object.Name ?? "the page"}");
                return;
            }
            TestInput.Tap(Key.Escape);
            WaitFor(() => !isOpen(), interval);
        }
    }

    /// <summary>Completes a tutorial, or accepts the quest that an NPC is talking about. Returns false if there is neither.</summary>
    public static bool HandleInterruption() => CompleteTutorial() || AcceptQuest();

    /// <summary>Does what a tutorial asks for, until it is over. Returns false if there is none.</summary>
    private static bool CompleteTutorial()
    {
        var tutorials = ST.TutorialManager;
        if (!IsBlocking())
            return false;
        string key = tutorials.activeTutorialKey;
        double end = Time.RealNow + TutorialTimeout;
        for (int attempt = 1; IsBlocking() && Time.RealNow < end; attempt++)
        {
            WaitFor(static () => !IsBlocking(), ReadingTime.Tutorial);
            var target = tutorials.focusArea.ToScreen(tutorials.focusArea.Area.Center);
            // Lists must be dragged.
            if (attempt % 4 == 0)
                TestInput.Drag(target, target - Vector2.UnitX * DragDistance);
            else
                ClickAt(target);
        }
        if (IsBlocking())
        {
            Failed?.Invoke($"can't complete the tutorial {key}");
            Escape(IsBlocking);
        }
        return true;

        static bool IsBlocking() => ST.TutorialManager.OrNull() is { tutorialActive: true, canvasGroup.BlocksTouches: true };
    }

    private static bool AcceptQuest()
    {
        if (!UI.questUiOpen)
            return false;
        WaitFor(static () => !UI.questUiOpen, ReadingTime.Window);
        for (double end = Time.RealNow + TutorialTimeout; UI.questUiOpen && Time.RealNow < end; WaitFor(static () => !UI.questUiOpen, 0.3))
            TryClick("acceptButton");
        return true;
    }
}
