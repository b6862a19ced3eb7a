namespace Engine;

/// <summary>Measures changed rectangles, layout groups and labels.</summary>
internal static partial class UiLayout
{
    public static void Run() { }

    public static void Reset() { }
}
