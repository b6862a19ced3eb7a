using System.Runtime.CompilerServices;

namespace Game.Tests;

/// <summary>
/// Also for tests that only read data: it is kept for all of the run, and what it names would be missing for everybody who comes after
/// one that has read it too early.
/// </summary>
internal static class OneContent
{
    [ModuleInitializer]
    internal static void Open() => Workbench.Open();
}
