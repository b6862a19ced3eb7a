using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// Its place on the desktop, its cursor and its icon.
public static partial class GameWindow
{
    private const string PlaceKey = "window";
    private const double SecondsToRemember = 1;
    private const int FramesPerIcon = 30, IconSize = 64;

    /// <summary>Its place is written into the preferences: once it is clear that no other running game writes them.</summary>
    public static bool IsRemembered { get; set; }

    /// <summary>The last free one, also while the window is maximised or full. Null: its size was given.</summary>
    private static WindowPlace? place, written;
    private static float scaleOfPlace;
    private static (int Count, int Width, int Height) display;
    private static double nextLook;
    private static MouseCursor cursor = MouseCursor.Default;
    private static bool hasIcon;

    /// <summary>Shows the window where the player left it.</summary>
    private static void PutInPlace()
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
        Window.FullScreen = at.State == WindowState.Full;
    }

    private static void Remember()
    {
        if (place is not { } last || Raylib.IsWindowMinimized())
            return;
        if (last.State == WindowState.Free && scaleOfPlace != Screen.Scale)
            Rescale();
        scaleOfPlace = Screen.Scale;
        var state = Window.FullScreen ? WindowState.Full : Raylib.IsWindowMaximized() ? WindowState.Maximized : WindowState.Free;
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
    /// Dragged to a display that shows everything larger: to the eye the window stays as large. About its
    /// middle, or it would fall back to the other display.
    /// </summary>
    private static void Rescale()
    {
        var size = new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        var grown = size * (Screen.Scale / scaleOfPlace);
        var corner = Raylib.GetWindowPosition() - (grown - size) / 2;
        Raylib.SetWindowSize((int)grown.X, (int)grown.Y);
        Raylib.SetWindowPosition(
            (int)corner.X, (int)MathF.Max(corner.Y, Raylib.GetMonitorPosition(Raylib.GetCurrentMonitor()).Y + WindowPlace.TitleBar * Screen.Scale));
    }

    /// <summary>A full window would reach beyond the display that is left when its own has gone or become smaller.</summary>
    private static void FitDisplay()
    {
        // Some systems put a minimised window nowhere.
        if (Raylib.IsWindowMinimized())
            return;
        int here = Raylib.GetCurrentMonitor();
        var found = (Raylib.GetMonitorCount(), Width: Raylib.GetMonitorWidth(here), Height: Raylib.GetMonitorHeight(here));
        if (Window.FullScreen && display != default && display != found)
        {
            var corner = Raylib.GetMonitorPosition(here);
            Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
            Raylib.SetWindowSize(found.Width, found.Height);
        }
        display = found;
    }

    private static void FollowDesktop(long frame, double now)
    {
        if (now >= nextLook)
        {
            nextLook = now + SecondsToRemember;
            Remember();
            FitDisplay();
        }
        if (CursorNow is var wanted && wanted != cursor)
            Raylib.SetMouseCursor(cursor = wanted);
        if (!hasIcon && place is not null && frame % FramesPerIcon == 0)
            hasIcon = TakeIcon();
    }

    private static MouseCursor CursorNow => MouseLight.Over switch
    {
        null => MouseCursor.Default,
        TextInput => MouseCursor.IBeam,
        _ => MouseCursor.PointingHand,
    };

    /// <summary>The game's lantern, once it is painted.</summary>
    private static unsafe bool TakeIcon()
    {
        // There the icon belongs to the program's bundle.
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
