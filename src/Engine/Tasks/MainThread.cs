namespace Engine;

/// <summary>Brings the continuations of tasks back to the game's thread.</summary>
public static partial class MainThread
{
    internal static void RunDue() { }

    internal static void RunLastStage() { }

    internal static void Reset() { }
}
