using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// The window's position on the desktop, its mouse cursor and its icon.
public static partial class GameWindow
{
    private const string PlaceKey = "window";
    private const double CheckSeconds = 1;
    private const int FramesPerIcon = 30, IconSize = 64;

    /// <summary>Whether to store the window's position in the preferences. Set this once it is clear that no other running game writes them.</summary>
    public static bool IsRemembered { get; set; }

    /// <summary>
    /// Current position of the window, and the one that was stored last. A maximized or full-screen window keeps the position to which it will
    /// return. Null if the size of the window was given at the start.
    /// </summary>
    private static WindowPlace? place, written;
    private static float scaleOfPlace;
    private static (int Count, int Width, int Height) display;
    private static double nextCheck;
    private static MouseCursor cursor = MouseCursor.Default;
    private static bool hasIcon;

    /// <summary>Shows the window where the player left it.</summary>
    private static void RestorePlace()
    {
        var monitors = new Rect[Raylib.GetMonitorCount()];
        for (int i = 0; i < monitors.Length; i++)
            monitors[i] = new(Raylib.GetMonitorPosition(i).X, Raylib.GetMonitorPosition(i).Y, Raylib.GetMonitorWidth(i), Raylib.GetMonitorHeight(i));
        float scale = scaleOfPlace = Screen.Scale = DeviceReader.DisplayScale;
        var at = WindowPlace.Read(Preferences.GetString(PlaceKey), monitors, scale) ?? WindowPlace.First(monitors[Raylib.GetCurrentMonitor()], scale);
        place = at;
        Raylib.SetWindowSize(at.Width, at.Height);
        Raylib.SetWindowPosition(at.X, at.Y);
        Raylib.ClearWindowState(ConfigFlags.HiddenWindow);
        if (at.State == WindowState.Maximized)
            Raylib.MaximizeWindow();
        WindowSettings.FullScreen = at.State == WindowState.Full;
    }

    private static void SavePlace()
    {
        if (place is not { } last || Raylib.IsWindowMinimized())
            return;
        if (last.State == WindowState.Free && scaleOfPlace != Screen.Scale)
            Rescale();
        scaleOfPlace = Screen.Scale;
        var state = WindowSettings.FullScreen ? WindowState.Full : Raylib.IsWindowMaximized() ? WindowState.Maximized : WindowState.Free;
        var corner = Raylib.GetWindowPosition();
        place = state == WindowState.Free
            ? new((int)corner.X, (int)corner.Y, Raylib.GetScreenWidth(), Raylib.GetScreenHeight(), state)
            : last with { State = state };
        if (!IsRemembered || place == written)
            return;
        written = place;
        Preferences.SetString(PlaceKey, place.Value.ToString());
    }

    /// <summary>
    /// Keeps the apparent size of a window that was dragged to a display with another scale. Resizes it around its center, because it could
    /// otherwise jump back to the first display.
    /// </summary>
    private static void Rescale()
    {
        var size = new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        var newSize = size * (Screen.Scale / scaleOfPlace);
        var corner = Raylib.GetWindowPosition() - (newSize - size) / 2;
        Raylib.SetWindowSize((int)newSize.X, (int)newSize.Y);
        Raylib.SetWindowPosition(
            (int)corner.X, (int)MathF.Max(corner.Y, Raylib.GetMonitorPosition(Raylib.GetCurrentMonitor()).Y + WindowPlace.TitleBar * Screen.Scale));
    }

    /// <summary>Fits a full-screen window to its display if that has changed, for example because another one was disconnected.</summary>
    private static void FitDisplay()
    {
        // On some systems, a minimized window isn't on any display.
        if (Raylib.IsWindowMinimized())
            return;
        int monitor = Raylib.GetCurrentMonitor();
        var found = (Raylib.GetMonitorCount(), Width: Raylib.GetMonitorWidth(monitor), Height: Raylib.GetMonitorHeight(monitor));
        if (WindowSettings.FullScreen && display != default && display != found)
        {
            var corner = Raylib.GetMonitorPosition(monitor);
            Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
            Raylib.SetWindowSize(found.Width, found.Height);
        }
        display = found;
    }

    private static void UpdateDesktop(long frame, double now)
    {
        if (now >= nextCheck)
        {
            nextCheck = now + CheckSeconds;
            SavePlace();
            FitDisplay();
        }
        if (CursorNow is var newCursor && newCursor != cursor)
            Raylib.SetMouseCursor(cursor = newCursor);
        if (!hasIcon && place is not null && frame % FramesPerIcon == 0)
            hasIcon = SetIcon();
    }

    private static MouseCursor CursorNow => MouseLight.Over switch
    {
        null => MouseCursor.Default,
        TextInput => MouseCursor.IBeam,
        _ => MouseCursor.PointingHand,
    };

    /// <summary>Uses the picture of the game's lantern as the icon. Returns false if it hasn't been painted yet.</summary>
    private static unsafe bool SetIcon()
    {
        // On macOS the icon is part of the application bundle.
        if (OperatingSystem.IsMacOS())
            return true;
        if (ModelPictures.Get("HandLantern") is not { Length: > 0 } pixels)
            return false;
        fixed (byte* first = pixels)
        {
            var icon = Raylib.ImageCopy(new Raylib_cs.Image
            {
                Data = first,
                Width = ModelPictures.Size,
                Height = ModelPictures.Size,
                Mipmaps = 1,
                Format = PixelFormat.UncompressedR8G8B8A8,
            });
            Raylib.ImageResize(ref icon, IconSize, IconSize);
            Raylib.SetWindowIcon(icon);
            Raylib.UnloadImage(icon);
        }
        return true;
    }
}
