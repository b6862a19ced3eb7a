using System.Net.NetworkInformation;

namespace Engine;

/// <summary>Functions that only a real device has. The game window provides them.</summary>
public interface IDeviceServices
{
    /// <summary>Returns the text in the clipboard, or null if there is none.</summary>
    string? ReadClipboard();

    void WriteClipboard(string text);

    /// <summary>
    /// Returns the letter on the player's keyboard at the position that this capital letter has on an American keyboard, or null if it is unknown.
    /// </summary>
    char? LetterOn(char place) => null;

    void OpenAddress(Uri address);

    /// <summary>Whether the device can vibrate, because it is a phone or has a gamepad connected.</summary>
    bool CanPulse { get; }

    /// <param name="strength">Strength from 0 to 1.</param>
    void Pulse(float strength, double seconds);

    /// <summary>Battery level from 0 to 1, or -1 if it is unknown.</summary>
    float Battery { get; }

    float Dpi { get; }

    /// <summary>Hides the system bars of a phone. Does nothing on a desktop.</summary>
    void EnterImmersiveMode() { }
}

public static partial class Device
{
    private static string? clipboard;
    private static bool? isOnline;

    /// <summary>
    /// Functions of the real device, or null if there is no game window. The clipboard then only works within the game, and the other functions do nothing.
    /// </summary>
    public static IDeviceServices? Services { get; set; }

    /// <summary>Text in the clipboard, or an empty string if there is none.</summary>
    public static string Clipboard
    {
        get => (Services is { } services ? services.ReadClipboard() : clipboard) ?? "";
        set
        {
            clipboard = value;
            Services?.WriteClipboard(value);
        }
    }

    /// <summary>Number of vibrations requested so far, for tests.</summary>
    public static int Pulses { get; private set; }

    /// <summary>Battery level from 0 to 1, or -1 if it is unknown.</summary>
    public static float Battery => Services?.Battery ?? -1;

    public static bool CanPulse => Services?.CanPulse ?? false;

    public static float Dpi => Services?.Dpi ?? 96;

    /// <summary>Whether a network is available. Set this to simulate another state.</summary>
    public static bool IsOnline
    {
        get => isOnline ?? NetworkInterface.GetIsNetworkAvailable();
        set => isOnline = value;
    }

    /// <summary>Current local time. Set <see cref="Clock"/> to simulate another time.</summary>
    public static DateTime LocalTime => Clock();

    public static Func<DateTime> Clock { get; set; } = static () => DateTime.Now;

    /// <summary>Opens a web page in the browser. For addresses other than http and https, logs a warning and returns false.</summary>
    public static bool OpenAddress(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps)
        {
            Log.Warning($"Only web addresses (http or https) can be opened, not \"{address}\".");
            return false;
        }
        Services?.OpenAddress(uri);
        return true;
    }

    public static void EnterImmersiveMode() => Services?.EnterImmersiveMode();

    /// <summary>Makes the device vibrate briefly, if it can.</summary>
    public static void Pulse(float strength = 0.5f, double seconds = 0.05)
    {
        Pulses++;
        Services?.Pulse(strength, seconds);
    }
}
