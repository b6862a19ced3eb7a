namespace Engine;

/// <summary>Tweens and delayed calls, one list in the order of creation.</summary>
internal static partial class Timeline
{
    public static void Run() { }

    public static void Reset() { }
}
