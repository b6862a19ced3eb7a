using System.Net.NetworkInformation;

namespace Engine;

/// <summary>What only a real device can do; the window sets it.</summary>
public interface IDeviceServices
{
    /// <summary>Null when the clipboard is empty or holds no text.</summary>
    string? ReadClipboard();

    void WriteClipboard(string text);

    /// <summary>What the player's own keyboard has where this capital stands on an American one; nothing where nobody knows.</summary>
    char? LetterOn(char place) => null;

    void OpenAddress(Uri address);

    /// <summary>A phone, or a gamepad that is plugged in.</summary>
    bool CanPulse { get; }

    /// <param name="strength">0..1</param>
    void Pulse(float strength, double seconds);

    /// <summary>0..1; −1 = unknown.</summary>
    float Battery { get; }

    float Dpi { get; }

    /// <summary>Hides a phone's own bars; a desktop has none.</summary>
    void EnterImmersiveMode() { }
}

public static partial class Device
{
    private static string? clipboard;
    private static bool? isOnline;

    /// <summary>Null without a window: then the clipboard is kept here and nothing else happens.</summary>
    public static IDeviceServices? Services { get; set; }

    /// <summary>The text that was copied last, here or elsewhere; "" when there is none.</summary>
    public static string Clipboard
    {
        get => (Services is { } services ? services.ReadClipboard() : clipboard) ?? "";
        set
        {
            clipboard = value;
            Services?.WriteClipboard(value);
        }
    }

    /// <summary>How many pulses the player has felt; tests read it.</summary>
    public static int Pulses { get; private set; }

    /// <summary>0..1; −1 = unknown.</summary>
    public static float Battery => Services?.Battery ?? -1;

    public static bool CanPulse => Services?.CanPulse ?? false;

    public static float Dpi => Services?.Dpi ?? 96;

    /// <summary>Whether any network is there; set it to say otherwise.</summary>
    public static bool IsOnline
    {
        get => isOnline ?? NetworkInterface.GetIsNetworkAvailable();
        set => isOnline = value;
    }

    /// <summary>The clock on the wall; set <see cref="Clock"/> to say otherwise.</summary>
    public static DateTime LocalTime => Clock();

    public static Func<DateTime> Clock { get; set; } = static () => DateTime.Now;

    /// <summary>Shows a web page in the browser. Anything but http and https is refused with a log line.</summary>
    public static bool OpenAddress(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps)
        {
            Log.Warning($"Not a web address: {address}");
            return false;
        }
        Services?.OpenAddress(uri);
        return true;
    }

    public static void EnterImmersiveMode() => Services?.EnterImmersiveMode();

    /// <summary>One short pulse in the player's hand, where the device can.</summary>
    public static void Pulse(float strength = 0.5f, double seconds = 0.05)
    {
        Pulses++;
        Services?.Pulse(strength, seconds);
    }
}
