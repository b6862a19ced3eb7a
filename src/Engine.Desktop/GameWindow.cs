using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The window and its loop: devices in, one frame, picture out.</summary>
public static partial class GameWindow
{
    /// <summary>After a hitch the game goes on where it was, instead of catching up.</summary>
    private const double LongestStep = 0.1;

    /// <summary>What more steps than one may take of a long frame: a slow processor shall not show fewer pictures for them.</summary>
    private const double SpareSeconds = 0.01;

    /// <summary>The quality's widths are meant for this one. A wider window keeps the share, so that it is never smeared.</summary>
    private const float PhoneWidth = 960;

    /// <summary>Minimised it only hears the server, and whoever closes it.</summary>
    private const int FrameRateUnseen = 10;

    private static RenderTexture2D? smallTarget;
    private static int frameRate;
    private static bool isSmooth;

    /// <summary>Opens the window; false with a log line when the machine has no display or no fitting graphics driver.</summary>
    /// <param name="size">Without one it comes back where the player left it.</param>
    public static bool Open(string title, (int Width, int Height)? size)
    {
        MemoryTrimmer.Prepare();
        // Other cores paint while the window opens.
        BrushTextures.Prepare();
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(
            ConfigFlags.ResizableWindow | ConfigFlags.Msaa4xHint | ConfigFlags.AlwaysRunWindow | (size is null ? ConfigFlags.HiddenWindow : 0));
        bool isUsable = Display.IsUsable;
        if (isUsable)
            Raylib.InitWindow(size?.Width ?? 540, size?.Height ?? 960, title);
        if (!isUsable || !Raylib.IsWindowReady())
        {
            Log.Error("No window could be opened. The game needs a desktop with OpenGL 3.3.");
            return false;
        }
        // Escape belongs to the game.
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(270, 480);
        if (size is null)
            PutInPlace();
        isSmooth = Multisampling.IsThere();
        // From the first scene on, which comes before the first frame.
        RectTransform.Appeared = UiRenderer.Notice;
        return true;
    }

    /// <summary>Every how many frames a picture is drawn: all of them, unless nobody looks.</summary>
    public static int DrawsEvery { get; set; } = 1;

    /// <summary>Runs until the window closes or the game asks to quit.</summary>
    /// <param name="afterFrame">Called with the seconds since the start; returning false ends the loop.</param>
    /// <param name="step">Seconds of every frame, for pictures that must not depend on the speed of the machine; else they pass as they do.</param>
    public static void Run(Func<double, bool>? afterFrame = null, double? step = null)
    {
        var clock = Stopwatch.StartNew();
        double last = 0;
        long frame = 0;
        bool isFocused = true, isMinimised = false;
        while (!Raylib.WindowShouldClose() && !GameLoop.QuitRequested)
        {
            if (Raylib.IsWindowFocused() is var focused && focused != isFocused)
                GameLoop.TellFocus(isFocused = focused);
            if (Raylib.IsWindowMinimized() is var minimised && minimised != isMinimised)
                GameLoop.TellPause(isMinimised = minimised);
            FollowWishes();
            DeviceReader.Read();
            double now = step is { } length ? last + length : clock.Elapsed.TotalSeconds;
            bool isDrawn = ++frame % DrawsEvery == 0;
            // Minimised it stands still: nobody dies unseen.
            int mostSteps = step is null ? (int)Math.Min(1 + SpareSeconds / GameLoop.Work, 100) : 1;
            GameLoop.StepEvenly(now - last, isDrawn ? Draw : null, isMinimised ? 0 : LongestStep, mostSteps);
            FollowDesktop(frame, now);
            MemoryTrimmer.FindNowAndThen(now);
            if (!isDrawn)
                Raylib.PollInputEvents();
            last = now;
            if (afterFrame?.Invoke(now) == false)
                break;
        }
    }

    private static void FollowWishes()
    {
        int wanted = Raylib.IsWindowMinimized() ? FrameRateUnseen : Quality.FrameRate;
        if (frameRate != wanted)
            Raylib.SetTargetFPS(frameRate = wanted);
        if (Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode) != Window.FullScreen)
            Raylib.ToggleBorderlessWindowed();
        // The window library puts a full one above all others, so that nobody could change to them. On Linux the desktop's bars would cover it.
        bool isAbove = Window.FullScreen && OperatingSystem.IsLinux() && Raylib.IsWindowFocused();
        if (isAbove && !Raylib.IsWindowState(ConfigFlags.TopmostWindow))
            Raylib.SetWindowState(ConfigFlags.TopmostWindow);
        else if (!isAbove && Raylib.IsWindowState(ConfigFlags.TopmostWindow))
            Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
    }

    public static void Close()
    {
        Remember();
        GameLoop.Shutdown();
        SoundDevice.Close();
        Raylib.CloseWindow();
    }

    /// <summary>Writes the last picture as PNG.</summary>
    public static bool SavePicture(string file)
    {
        // What comes a moment later in play belongs into a still.
        for (; Painter.IsWaiting; Thread.Sleep(1))
            Draw();
        var image = Raylib.LoadImageFromScreen();
        bool isSaved = Raylib.ExportImage(image, file);
        Raylib.UnloadImage(image);
        return isSaved;
    }

    public static void Draw()
    {
        Raylib.BeginDrawing();
        if (!Raylib.IsWindowMinimized())
            DrawPicture();
        Raylib.EndDrawing();
    }

    /// <summary>All that the game itself does for a picture; what comes after it is the driver's.</summary>
    internal static void DrawPicture()
    {
        Raylib.ClearBackground(new(16, 18, 28, 255));
        if (GameCamera.World.OrNull() is { } camera)
            DrawWorld(camera);
        UiRenderer.Draw(DrawModels);
        if (PerformanceMonitor.IsShown)
            DrawMonitor();
    }

    /// <summary>The world at the width that the quality allows, stretched to the window if that is wider. The stretching also smooths edges.</summary>
    private static void DrawWorld(GameCamera camera)
    {
        int width = (int)(Screen.Width * ShareOfWidth);
        if (width >= Screen.Width - 1 && isSmooth)
        {
            DrawWorld(camera, Screen.Size);
            return;
        }
        int height = (int)(width * Screen.Height / Screen.Width) & ~1;
        if (smallTarget is not { } target || target.Texture.Width != width || target.Texture.Height != height)
        {
            if (smallTarget is { } old)
                Raylib.UnloadRenderTexture(old);
            smallTarget = target = Raylib.LoadRenderTexture(width, height);
            Raylib.SetTextureFilter(target.Texture, TextureFilter.Bilinear);
        }
        Raylib.BeginTextureMode(target);
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        DrawWorld(camera, new(width, height));
        Raylib.EndTextureMode();
        PostProcessing.Stretch(target.Texture.Id, new(width, height));
    }

    /// <summary>The lowest quality saves in every window, small or wide; the others never smear.</summary>
    private static float ShareOfWidth => Quality.Level == 0
        ? Math.Clamp(Quality.RenderWidth / Screen.Width, 0.5f, Quality.RenderWidth / PhoneWidth)
        : MathF.Min(1, Quality.RenderWidth / MathF.Min(PhoneWidth, Screen.Width));

    private static void DrawWorld(GameCamera camera, Vector2 size)
    {
        WorldRenderer.Draw(camera, size);
        if (Quality.PostProcessing)
            PostProcessing.Draw(size);
        if (!WorldRenderer.HasThingsInFront)
            return;
        ClearDepth();
        WorldRenderer.Draw(camera, size, CameraRole.Overlay);
    }

    private static void DrawModels()
    {
        if (GameCamera.Interface.OrNull() is not { } camera)
            return;
        ClearDepth();
        WorldRenderer.Draw(camera, Screen.Size);
    }

    /// <summary>Only the depth begins anew, the picture stays.</summary>
    private static void ClearDepth()
    {
        Rlgl.ColorMask(false, false, false, false);
        Rlgl.EnableDepthMask();
        Rlgl.ClearScreenBuffers();
        Rlgl.ColorMask(true, true, true, true);
    }

    private static void DrawMonitor()
    {
        var (calls, triangles) = WorldRenderer.Load;
        string text = $"{Raylib.GetFPS()} fps  {Raylib.GetFrameTime() * 1000:F1} ms\n{calls} calls  {triangles / 1000} k triangles";
        Raylib.DrawRectangle(4, 4, 190, 44, new(0, 0, 0, 150));
        Raylib.DrawText(text, 10, 8, 16, Raylib_cs.Color.White);
    }
}
