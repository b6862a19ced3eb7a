namespace Engine;

/// <summary>The one pointer: mouse or first touch. Constant for the whole frame.</summary>
public static partial class Pointer
{
    internal static void BeginFrame() { }

    internal static void Reset() { }
}
