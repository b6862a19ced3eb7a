using System.Diagnostics;

namespace Engine;

/// <summary>
/// One frame, in the order that everything leans on. The window calls it with the real seconds that have passed,
/// tests with any length they like.
/// </summary>
public static class GameLoop
{
    /// <summary>Whatever looks, aims or strikes once a frame does it at its pace in steps no longer than this.</summary>
    private const double EvenStep = Time.FixedStep;

    /// <summary>Between two pictures: then the machine has slept.</summary>
    private const double Asleep = 1;

    private static double gathered;

    /// <summary>Real seconds that the last step has taken without its picture.</summary>
    public static double Work { get; private set; }

    /// <summary>Set by a request to quit; the window ends after the frame.</summary>
    public static bool QuitRequested { get; private set; }

    /// <summary>The program ends: what is destroyed now need not tidy up after itself.</summary>
    public static bool IsEnding { get; private set; }

    public static void RequestQuit() => QuitRequested = true;

    /// <param name="realSeconds">Real time since the last frame.</param>
    /// <param name="draw">Reads the state and draws it; null without a window.</param>
    /// <param name="longestStep">The most game time that a frame may hold, so that a hitch throws nothing through walls.</param>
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
        Window.Run();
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
    /// One picture of the window. On a slow machine it holds several steps: else whoever sees fewer pictures would also strike less often,
    /// and what flies would pass through whom it meets.
    /// </summary>
    /// <param name="mostSteps">As many as the machine has time for.</param>
    public static void StepEvenly(double realSeconds, Action? draw = null, double longestStep = double.PositiveInfinity, int mostSteps = int.MaxValue)
    {
        // A sleep passes at once: whoever heard the time from elsewhere between two steps would add the rest of it again.
        int steps = realSeconds > Asleep ? 1 : (int)Math.Clamp(Math.Ceiling(Math.Min(realSeconds * Time.Scale, longestStep) / EvenStep), 1, mostSteps);
        for (int left = steps; left > 0; left--)
        {
            Pointer.StepsLeft = left;
            Step(realSeconds / steps, left == 1 ? draw : null, longestStep / steps);
        }
    }

    /// <summary>
    /// Steps until something is true, at most ten seconds by the clock on the wall: how tests wait for tasks.
    /// A test must not await them itself, since nobody would step the game meanwhile.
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

    /// <summary>The quit hooks, then the end of everything.</summary>
    public static void Shutdown()
    {
        IsEnding = true;
        Lifecycle.Broadcast(static c => c.CallQuitting());
        Preferences.Flush();
        Scene.Reset();
    }

    public static void TellFocus(bool focused) => Lifecycle.Broadcast(focused ? static c => c.CallFocusChanged(true) : static c => c.CallFocusChanged(false));

    public static void TellPause(bool paused) => Lifecycle.Broadcast(paused ? static c => c.CallPauseChanged(true) : static c => c.CallPauseChanged(false));

    /// <summary>Back to the state before the first frame, for tests. Chance begins anew with it: what passes once passes always.</summary>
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
        gathered = 0;
        (QuitRequested, IsEnding) = (false, false);
    }

    private static void RunFixedSteps()
    {
        gathered += Time.Step;
        if (gathered + 0.000001 >= Time.FixedStep)
            Physics.BeginSteps();
        while (gathered + 0.000001 >= Time.FixedStep)
        {
            gathered -= Time.FixedStep;
            Lifecycle.RunFixedFrames();
            Navigation.Step();
            Physics.Step();
        }
        Physics.Interpolate((float)(gathered / Time.FixedStep));
    }
}
