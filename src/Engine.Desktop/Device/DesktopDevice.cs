using System.Diagnostics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Services of the computer: clipboard, browser and gamepad vibration.</summary>
public sealed class DesktopDevice : IDeviceServices
{
    private const int Pads = 4;

    private DesktopDevice() { }

    public float Battery => -1;

    public float Dpi => 96 * Raylib.GetWindowScaleDPI().X;

    /// <summary>Makes the services available to the engine. Call this after opening the window.</summary>
    public static void Install()
    {
        Engine.Device.Services = new DesktopDevice();
        TextLayout.Shaper = new SystemFonts();
    }

    public string? ReadClipboard() => Raylib.GetClipboardText_();

    public void WriteClipboard(string text) => Raylib.SetClipboardText(text);

    public char? LetterOn(char place) => KeyLetters.On((KeyboardKey)place);

    public void OpenAddress(Uri address)
    {
        try
        {
            using var browser = Process.Start(new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true });
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException or PlatformNotSupportedException)
        {
            Log.Warning($"The browser couldn't be opened for {address}: {e.Message}");
        }
    }

    public bool CanPulse => Enumerable.Range(0, Pads).Any(static pad => Raylib.IsGamepadAvailable(pad));

    public void Pulse(float strength, double seconds)
    {
        for (int pad = 0; pad < Pads; pad++)
            if (Raylib.IsGamepadAvailable(pad))
                Raylib.SetGamepadVibration(pad, strength, strength, (float)seconds);
    }
}
