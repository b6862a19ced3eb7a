using System.Globalization;
using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

public enum DeviceKind
{
    Unknown,
    Handheld,
    Console,
    Desktop,
}

/// <summary>Information about the device on which the game runs. Tests can change it.</summary>
public static partial class Device
{
    public static string GameVersion { get; set; } = (Assembly.GetEntryAssembly() ?? typeof(Device).Assembly).GetName().Version!.ToString(3);

    public static string Platform { get; set; } =
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOS" : OperatingSystem.IsLinux() ? "Linux" : "Unknown";

    public static string System { get; set; } = RuntimeInformation.OSDescription;

    /// <summary>English name of the system's language, without the region.</summary>
    public static string Language { get; set; } = NameOf(CultureInfo.InstalledUICulture);

    /// <summary>Language and region, such as "en-US".</summary>
    public static string Region { get; set; } = CultureInfo.CurrentCulture.Name;

    public static string Model { get; set; } = RuntimeInformation.OSArchitecture.ToString();

    public static string Name { get; set; } = Environment.MachineName;

    public static DeviceKind Kind { get; set; } = DeviceKind.Desktop;

    /// <summary>Memory in megabytes.</summary>
    public static int Memory { get; set; } = (int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Memory of the graphics card in megabytes, or 0 if it is unknown.</summary>
    public static int GraphicsMemory { get; set; }

    private static string NameOf(CultureInfo culture) => (culture.IsNeutralCulture || culture.Parent.Name.Length == 0 ? culture : culture.Parent).EnglishName;
}
