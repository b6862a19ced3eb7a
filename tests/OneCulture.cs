using System.Globalization;
using System.Runtime.CompilerServices;

/// <summary>Tests write and read numbers and dates in one way, wherever they run.</summary>
internal static class OneCulture
{
    [ModuleInitializer]
    internal static void Set() => CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
}
