namespace Engine;

/// <summary>The clocks. They stand still within a frame.</summary>
public static class Time
{
    /// <summary>Length of every physics step, in game seconds.</summary>
    public const float FixedStep = 0.02f;

    /// <summary>Sixty steps of a sixtieth make a whole second in spite of rounding.</summary>
    private const double Tolerance = 0.000001;

    /// <summary>Windows and features that let the game stand still. The last to let go lets it run at its usual speed.</summary>
    public static readonly Hold Stopped = new();

    private static float scale = 1;

    /// <summary>Game seconds a real second holds: 0 while the game is <see cref="Stopped"/>, else the last write. It acts from the next frame on.</summary>
    public static float Scale
    {
        get => Stopped.IsOn ? 0 : scale;
        set => scale = value;
    }

    /// <summary>Game time since the start.</summary>
    public static double Now { get; internal set; }

    /// <summary>Game seconds of this frame.</summary>
    public static float Step { get; internal set; }

    /// <summary>Real time since the start.</summary>
    public static double RealNow { get; internal set; }

    /// <summary>Real seconds of this frame.</summary>
    public static float RealStep { get; internal set; }

    public static int Frame { get; internal set; }

    internal static double SceneLoadedAt { get; set; }

    /// <summary>Game seconds since the scene was loaded.</summary>
    public static double SinceSceneLoaded => Now - SceneLoadedAt;

    /// <summary>True once a clock has reached a time. Game time does not end anything while it stands still.</summary>
    public static bool IsDue(double due, bool realTime) =>
        realTime ? RealNow + Tolerance >= due : Step > 0 && Now + Tolerance >= due;

    internal static void Advance(double realSeconds, double longestStep)
    {
        Frame++;
        if (Stopped.IsOn)
            scale = 1;
        RealStep = (float)realSeconds;
        RealNow += realSeconds;
        double step = Math.Min(realSeconds * Scale, longestStep);
        Step = (float)step;
        Now += step;
    }

    internal static void Reset()
    {
        Stopped.Clear();
        (scale, Now, Step, RealNow, RealStep, Frame, SceneLoadedAt) = (1, 0, 0, 0, 0, 0, 0);
    }
}
