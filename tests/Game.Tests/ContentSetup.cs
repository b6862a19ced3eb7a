using System.Runtime.CompilerServices;

namespace Game.Tests;

/// <summary>
/// Registers the content before the first test runs, even if that test only reads data. Data is cached for the whole test run. If it were
/// loaded before the content is registered, everything it refers to would be missing in all later tests.
/// </summary>
internal static class ContentSetup
{
    [ModuleInitializer]
    internal static void Open() => Workbench.Open();
}
