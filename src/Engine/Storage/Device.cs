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

/// <summary>What the game knows of the machine it runs on. A test may set other facts.</summary>
public static partial class Device
{
    public static string GameVersion { get; set; } = (Assembly.GetEntryAssembly() ?? typeof(Device).Assembly).GetName().Version!.ToString(3);

    public static string Platform { get; set; } =
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOS" : OperatingSystem.IsLinux() ? "Linux" : "Unknown";

    public static string System { get; set; } = RuntimeInformation.OSDescription;

    /// <summary>The English name of the system's language, without its region.</summary>
    public static string Language { get; set; } = NameOf(CultureInfo.InstalledUICulture);

    /// <summary>Language and region, as "en-US".</summary>
    public static string Region { get; set; } = CultureInfo.CurrentCulture.Name;

    public static string Model { get; set; } = RuntimeInformation.OSArchitecture.ToString();

    public static string Name { get; set; } = Environment.MachineName;

    public static DeviceKind Kind { get; set; } = DeviceKind.Desktop;

    /// <summary>Megabytes.</summary>
    public static int Memory { get; set; } = (int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Memory of the graphics card in megabytes; 0 if unknown.</summary>
    public static int GraphicsMemory { get; set; }

    private static string NameOf(CultureInfo culture) => (culture.IsNeutralCulture || culture.Parent.Name.Length == 0 ? culture : culture.Parent).EnglishName;
}
