using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The game's window and its main loop, which reads the input, runs a frame of the game and draws it.</summary>
public static partial class GameWindow
{
    /// <summary>
    /// Maximum number of seconds that a frame advances the game. After a longer pause, the game continues where it was instead of catching up.
    /// </summary>
    private const double MaxStep = 0.1;

    /// <summary>
    /// Seconds per rendered frame that may be spent on additional frames of game logic. On a slow processor, fewer of them fit in, but the game
    /// is still rendered as often.
    /// </summary>
    private const double SecondsForMoreSteps = 0.01;

    /// <summary>
    /// Window width that <see cref="Quality.RenderWidth"/> is meant for. In wider windows the world is rendered at the same share of the
    /// width, so that it never gets blurrier.
    /// </summary>
    private const float PhoneWidth = 960;

    /// <summary>Frame rate while the window is minimized. The game is then paused, but must stay connected and react to the window.</summary>
    private const int MinimizedFrameRate = 10;

    private static RenderTexture2D? smallTarget;
    private static int frameRate;
    private static bool isSmooth;

    /// <summary>Opens the window. Reports the reason and returns false if the computer lacks something that the window needs.</summary>
    /// <param name="size">Size of the window, or null to open it where the player left it.</param>
    public static unsafe bool Open(string title, (int Width, int Height)? size)
    {
        MemoryTrimmer.Prepare();
        if (Display.FindProblem() is { } problem)
        {
            Display.Report(problem);
            return false;
        }
        // Other threads paint the textures while the window opens.
        BrushTextures.Prepare();
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(
            ConfigFlags.ResizableWindow | ConfigFlags.Msaa4xHint | ConfigFlags.AlwaysRunWindow | (size is null ? ConfigFlags.HiddenWindow : 0));
        Raylib.SetTraceLogCallback(&Display.QuitIfWindowFails);
        Raylib.InitWindow(size?.Width ?? 540, size?.Height ?? 960, title);
        Raylib.SetTraceLogCallback(null);
        // The game handles the Escape key itself.
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(270, 480);
        if (size is null)
            RestorePlace();
        isSmooth = Multisampling.IsThere() && PostProcessing.CanCopyWindow();
        // The first scene is created before the first frame, so this must be set now.
        RectTransform.Appeared = UiRenderer.RememberHidden;
        return true;
    }

    /// <summary>Number of frames per rendered frame: 1 renders every frame, 10 only every tenth. Use more than 1 if nobody is watching.</summary>
    public static int DrawsEvery { get; set; } = 1;

    /// <summary>Runs the game until the window is closed or the game asks to quit.</summary>
    /// <param name="afterFrame">Called after every frame with the seconds since the start. Returns false to end the loop.</param>
    /// <param name="step">Fixed duration of a frame in seconds, for screenshots that must not depend on the speed of the computer. Null for real time.</param>
    public static void Run(Func<double, bool>? afterFrame = null, double? step = null)
    {
        var clock = Stopwatch.StartNew();
        double last = 0;
        long frame = 0;
        bool isFocused = true, isMinimized = false;
        while (!Raylib.WindowShouldClose() && !GameLoop.QuitRequested)
        {
            if (Raylib.IsWindowFocused() is var focused && focused != isFocused)
                GameLoop.TellFocus(isFocused = focused);
            if (Raylib.IsWindowMinimized() is var minimized && minimized != isMinimized)
                GameLoop.TellPause(isMinimized = minimized);
            ApplySettings();
            DeviceReader.Read();
            double now = step is { } length ? last + length : clock.Elapsed.TotalSeconds;
            bool isDrawn = ++frame % DrawsEvery == 0;
            int maxSteps = step is null ? (int)Math.Min(1 + SecondsForMoreSteps / GameLoop.Work, 100) : 1;
            // The game is paused while the window is minimized, so that the hero can't die unnoticed.
            GameLoop.StepEvenly(now - last, isDrawn ? Draw : null, isMinimized ? 0 : MaxStep, maxSteps);
            UpdateDesktop(frame, now);
            MemoryTrimmer.TrimRegularly(now);
            if (!isDrawn)
                Raylib.PollInputEvents();
            last = now;
            if (afterFrame?.Invoke(now) == false)
                break;
        }
    }

    private static void ApplySettings()
    {
        int newFrameRate = Raylib.IsWindowMinimized() ? MinimizedFrameRate : Quality.FrameRate;
        if (frameRate != newFrameRate)
            Raylib.SetTargetFPS(frameRate = newFrameRate);
        if (Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode) != WindowSettings.FullScreen)
            Raylib.ToggleBorderlessWindowed();
        // The window library keeps a full-screen window above all others, so the player couldn't switch to them. Undo that, except on
        // Linux while the window has the focus, because the desktop's bars would cover it there.
        bool isAbove = WindowSettings.FullScreen && OperatingSystem.IsLinux() && Raylib.IsWindowFocused();
        if (isAbove && !Raylib.IsWindowState(ConfigFlags.TopmostWindow))
            Raylib.SetWindowState(ConfigFlags.TopmostWindow);
        else if (!isAbove && Raylib.IsWindowState(ConfigFlags.TopmostWindow))
            Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
    }

    public static void Close()
    {
        SavePlace();
        GameLoop.Shutdown();
        SoundDevice.Close();
        Raylib.CloseWindow();
    }

    /// <summary>Saves a screenshot as a PNG file. Returns false if that fails.</summary>
    public static bool SavePicture(string file)
    {
        // Some pictures are painted in the background. Wait for them, because a screenshot must include them.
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

    /// <summary>Draws the world and the interface, but doesn't show the result on the screen yet.</summary>
    internal static void DrawPicture()
    {
        Raylib.ClearBackground(new(16, 18, 28, 255));
        if (GameCamera.World.OrNull() is { } camera)
            DrawWorld(camera);
        UiRenderer.Draw(DrawModels);
        if (PerformanceMonitor.IsShown)
            DrawMonitor();
    }

    /// <summary>
    /// Draws the world at the resolution that the quality level allows. If that is lower than the window's, or if the window has no
    /// antialiasing or can't be copied, the world is drawn to a texture first, and then stretched to the window with smoothed edges.
    /// </summary>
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

    /// <summary>
    /// Width at which the world is rendered, as a share of the window's width. Only the lowest quality level also reduces it in small
    /// windows.
    /// </summary>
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

    /// <summary>Clears the depth buffer, but not the colors.</summary>
    private static void ClearDepth()
    {
        RenderState.Set(Blending.None, Sides.Both, Depth.OnlyWritten);
        Rlgl.ClearScreenBuffers();
    }

    private static void DrawMonitor()
    {
        var (calls, triangles) = WorldRenderer.Statistics;
        string text = $"{Raylib.GetFPS()} fps  {Raylib.GetFrameTime() * 1000:F1} ms\n{calls} calls  {triangles / 1000} k triangles";
        Raylib.DrawRectangle(4, 4, 190, 44, new(0, 0, 0, 150));
        Raylib.DrawText(text, 10, 8, 16, Raylib_cs.Color.White);
    }
}
