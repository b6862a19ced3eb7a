namespace Engine;

/// <summary>Turns pointer and keys into press, drag, release, click and changed values.</summary>
internal static partial class UiEvents
{
    public static void Run() { }

    public static void Reset() { }
}
