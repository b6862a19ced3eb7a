using System.Globalization;
using System.Runtime.CompilerServices;

/// <summary>Makes all tests use the same format for numbers and dates on every computer.</summary>
internal static class OneCulture
{
    [ModuleInitializer]
    internal static void Set() => CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
}
