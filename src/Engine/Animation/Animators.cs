namespace Engine;

/// <summary>Advances all animators and fires the events of their clips.</summary>
internal static partial class Animators
{
    public static void Run() { }

    public static void Reset() { }
}
