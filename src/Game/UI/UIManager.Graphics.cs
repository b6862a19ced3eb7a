namespace Game;

// The window's shape, resolution and quality.
public partial class UIManager
{
    /// <summary>Longer side over shorter side, the shape's name, and how far the height rules the scale.</summary>
    private static readonly (float Ratio, ScreenType Type, float Match)[] shapes =
    [
        (2.44f, ScreenType.GoogleFlip, 0.7f),
        (2.16f, ScreenType.SixPointFive, 1),
        (1.77f, ScreenType.FivePointFive, 1),
        (2.33f, ScreenType.Sony1V, 0.75f),
    ];

    [NotAuthored] public ScreenType activeDeviceScreenType;
    [NotAuthored] public bool CanvasScaleSet;

    /// <summary>Asks a phone to hide its own bars; a desktop has none.</summary>
    public static Action? EnterImmersiveMode { get; set; }

    /// <summary>Fits the canvases to the window's shape, once a run.</summary>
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

    /// <param name="i">Width of the picture in pixels; never more than the display has.</param>
    public static void SetResolution(int i, int fps)
    {
        // The window keeps its size: a smaller picture is stretched, a larger one ends at the window, however wide that will be.
        Quality.RenderWidth = i & ~1;
        Quality.FrameRate = fps;
        try
        {
            EnterImmersiveMode?.Invoke();
        }
        catch (Exception e)
        {
            Log.Error("Failed to initialize immersive mode: " + e.Message);
        }
    }

    /// <summary>Takes over the graphics choices of the options.</summary>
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
