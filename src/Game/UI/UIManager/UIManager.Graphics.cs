namespace Game;

// The aspect ratio of the game window, the resolution and the graphics quality.
public partial class UIManager
{
    /// <summary>
    /// Known aspect ratios (longer side divided by shorter side), and how much the height determines the scale of the canvases there (0 to 1).
    /// </summary>
    private static readonly (float Ratio, ScreenType Type, float Match)[] shapes =
    [
        (2.44f, ScreenType.GoogleFlip, 0.7f),
        (2.16f, ScreenType.SixPointFive, 1),
        (1.77f, ScreenType.FivePointFive, 1),
        (2.33f, ScreenType.Sony1V, 0.75f),
    ];

    [NotAuthored] public ScreenType activeDeviceScreenType;
    [NotAuthored] public bool CanvasScaleSet;

    /// <summary>Hides the system bars on a phone. Null on a desktop.</summary>
    public static Action? EnterImmersiveMode { get; set; }

    /// <summary>Adapts the scale of the canvases to the aspect ratio of the game window. Only the first call has an effect.</summary>
    public void UpdateCanvasScaler()
    {
        if (CanvasScaleSet)
            return;
        CanvasScaleSet = true;
        float ratio = MathF.Max(Screen.Width, Screen.Height) / MathF.Min(Screen.Width, Screen.Height);
        var (_, type, match) = shapes.FirstOrDefault(s => MathF.Abs(s.Ratio - ratio) < 0.02f, (0, ScreenType.SixPointFive, 1));
        activeDeviceScreenType = type;
        SetMatch(MainCanvasRect3D, match);
        SetMatch(BehindHeaderOverlayCanvas, match);
        foreach (var group in overlayCanvasGroups)
            SetMatch(group.Transform, match);

        static void SetMatch(Transform canvas, float match)
        {
            if (canvas.Get<Canvas>() is { } sheet)
                sheet.Match = match;
        }
    }

    /// <param name="i">Width in pixels at which the world is rendered, see <see cref="Quality.RenderWidth"/>.</param>
    public static void SetResolution(int i, int fps)
    {
        // This doesn't change the size of the game window. The rendered image is scaled to fit it.
        Quality.RenderWidth = i & ~1;
        Quality.FrameRate = fps;
        try
        {
            EnterImmersiveMode?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, "Failed to initialize immersive mode");
        }
    }

    /// <summary>Applies the graphics options.</summary>
    public static void ApplyOptions(bool applyCamera = true, bool fromOptions = false)
    {
        var options = SaveManager.options;
        int width = options.quality switch
        {
            1 => 720,
            2 => 800,
            3 => 960,
            _ => 640,
        };
        SetResolution(width, options.lowPowerModeOn ? 30 : 60);
        Quality.Level = options.quality;
        if (applyCamera)
            ApplyCameraSettings(options.quality);
    }

    public static void ApplyCameraSettings(int loadedQuality)
    {
        Quality.PostProcessing = loadedQuality == 3;
        Quality.Shadows = loadedQuality > 1;
    }
}
