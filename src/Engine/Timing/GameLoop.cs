using System.Diagnostics;

namespace Engine;

/// <summary>
/// Runs the game frame by frame, updating all systems in a fixed order.
/// The game window passes the real seconds since the last frame; tests can pass any duration.
/// </summary>
public static class GameLoop
{
    /// <summary>Game seconds above which a frame is divided. Actors aim and attack at most once per frame, so longer frames would slow them down.</summary>
    private const double MaxStep = Time.FixedStep;

    /// <summary>If more real seconds pass between two rendered frames, the device must have been asleep.</summary>
    private const double SleepThreshold = 1;

    private static double accumulatedTime;

    /// <summary>How long the last frame took, in real seconds. Excludes drawing.</summary>
    public static double Work { get; private set; }

    /// <summary>Whether the game has been asked to quit. The game window closes after the current frame.</summary>
    public static bool QuitRequested { get; private set; }

    /// <summary>Whether the program is shutting down. Objects destroyed now don't need to clean up after themselves.</summary>
    public static bool IsEnding { get; private set; }

    public static void RequestQuit() => QuitRequested = true;

    /// <param name="realSeconds">Real seconds since the last frame.</param>
    /// <param name="draw">Draws the current state, or null if there is no game window.</param>
    /// <param name="longestStep">Maximum game seconds per frame. Keeps objects from passing through walls after a long frame.</param>
    public static void Step(double realSeconds, Action? draw = null, double longestStep = double.PositiveInfinity)
    {
        long began = Stopwatch.GetTimestamp();
        MainThread.Enter();
        Time.Advance(realSeconds, longestStep);
        Pointer.BeginFrame();
        Loader.Run();
        MainThread.RunDue();
        Preferences.RunDue();
        Lifecycle.RunStarts();
        UiEvents.Run();
        WindowSettings.Run();
        RunFixedSteps();
        Lifecycle.RunStarts();
        Lifecycle.RunFrames();
        Timeline.Run();
        RoutineRunner.Run();
        Animators.Run();
        ParticleSystem.RunAll();
        TrailRenderer.RunAll();
        GroundShape.RunAll();
        Lifecycle.RunLateFrames();
        MainThread.RunLastStage();
        Lifecycle.Sweep();
        Audio.Run();
        CameraRig.Run();
        WorldLabel.FaceAll();
        Renderer.TellVisibility();
        DebugDraw.Sweep();
        UiLayout.Run();
        Work = Stopwatch.GetElapsedTime(began).TotalSeconds;
        draw?.Invoke();
        RoutineRunner.RunEndOfFrame();
        Lifecycle.Sweep();
    }

    /// <summary>
    /// Runs one rendered frame of the game window. If it is long, it is divided into several frames of game logic.
    /// Otherwise actors would attack less often on slow devices, and projectiles would fly through their targets.
    /// </summary>
    /// <param name="maxSteps">Maximum number of frames of game logic. Limits the work on slow devices.</param>
    public static void StepEvenly(double realSeconds, Action? draw = null, double longestStep = double.PositiveInfinity, int maxSteps = int.MaxValue)
    {
        // After the device was asleep, all the time must pass in a single frame. Otherwise a clock that is synchronized between two frames would count the
        // remaining time twice.
        int steps = realSeconds > SleepThreshold ? 1 : (int)Math.Clamp(Math.Ceiling(Math.Min(realSeconds * Time.Scale, longestStep) / MaxStep), 1, maxSteps);
        for (int remaining = steps; remaining > 0; remaining--)
        {
            Pointer.StepsLeft = remaining;
            Step(realSeconds / steps, remaining == 1 ? draw : null, longestStep / steps);
        }
    }

    /// <summary>
    /// Runs frames until a condition is true, for at most ten real seconds. Returns whether it has become true.
    /// Tests must use this instead of awaiting a task, because the game doesn't run while they await.
    /// </summary>
    public static bool StepUntil(Func<bool> isDone, double frameSeconds = 0.02)
    {
        long began = Environment.TickCount64;
        while (!isDone())
        {
            if (Environment.TickCount64 - began > 10_000)
                return false;
            Step(frameSeconds);
            Thread.Yield();
        }
        return true;
    }

    /// <summary>Calls the <c>Quitting</c> hooks, saves the preferences and destroys the scene.</summary>
    public static void Shutdown()
    {
        IsEnding = true;
        Lifecycle.Broadcast(static c => c.CallQuitting());
        Preferences.Flush();
        Scene.Reset();
    }

    public static void TellFocus(bool focused) => Lifecycle.Broadcast(focused ? static c => c.CallFocusChanged(true) : static c => c.CallFocusChanged(false));

    public static void TellPause(bool paused) => Lifecycle.Broadcast(paused ? static c => c.CallPauseChanged(true) : static c => c.CallPauseChanged(false));

    /// <summary>Restores the state before the first frame, for tests. Also resets the random numbers, so that tests always give the same result.</summary>
    public static void Reset()
    {
        Scene.Reset();
        Lifecycle.Reset();
        RoutineRunner.Reset();
        Timeline.Reset();
        Loader.Reset();
        MainThread.Reset();
        Audio.Reset();
        Navigation.Reset();
        Physics.Reset();
        Animators.Reset();
        Visuals.Reset();
        UiEvents.Reset();
        UiLayout.Reset();
        Pointer.Reset();
        Time.Reset();
        StringTables.Language = StringTables.Fallback;
        Rng.Seed(1);
        accumulatedTime = 0;
        QuitRequested = false;
        IsEnding = false;
    }

    private static void RunFixedSteps()
    {
        accumulatedTime += Time.Step;
        if (accumulatedTime + 0.000001 >= Time.FixedStep)
            Physics.BeginSteps();
        while (accumulatedTime + 0.000001 >= Time.FixedStep)
        {
            accumulatedTime -= Time.FixedStep;
            Lifecycle.RunFixedFrames();
            Navigation.Step();
            Physics.Step();
        }
        Physics.Interpolate((float)(accumulatedTime / Time.FixedStep));
    }
}
