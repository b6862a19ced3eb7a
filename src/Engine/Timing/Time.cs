namespace Engine;

/// <summary>Game time and real time. The values don't change during a frame.</summary>
public static class Time
{
    /// <summary>Duration of a physics step in game seconds.</summary>
    public const float FixedStep = 0.02f;

    /// <summary>Compensates for rounding errors: 60 steps of 1/60 second must add up to a full second.</summary>
    private const double Tolerance = 0.000001;

    /// <summary>Held by windows and features to stop the game. When the last one releases it, the game continues at normal speed.</summary>
    public static readonly Hold Stopped = new();

    private static float scale = 1;

    /// <summary>Game seconds per real second, or 0 while the game is <see cref="Stopped"/>. Changes apply from the next frame.</summary>
    public static float Scale
    {
        get => Stopped.IsOn ? 0 : scale;
        set => scale = value;
    }

    /// <summary>Game seconds since the start.</summary>
    public static double Now { get; internal set; }

    /// <summary>Game seconds that pass in the current frame.</summary>
    public static float Step { get; internal set; }

    /// <summary>Real seconds since the start.</summary>
    public static double RealNow { get; internal set; }

    /// <summary>Real seconds that pass in the current frame.</summary>
    public static float RealStep { get; internal set; }

    public static int Frame { get; internal set; }

    internal static double SceneLoadedAt { get; set; }

    /// <summary>Game seconds since the scene was loaded.</summary>
    public static double SinceSceneLoaded => Now - SceneLoadedAt;

    /// <summary>Returns whether a time has been reached. For game time, always returns false while the game is stopped.</summary>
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
        scale = 1;
        Now = 0;
        Step = 0;
        RealNow = 0;
        RealStep = 0;
        Frame = 0;
        SceneLoadedAt = 0;
    }
}
