namespace Engine;

public enum FogMode : byte
{
    /// <summary>From a start to an end distance.</summary>
    Distance,

    /// <summary>Thickens by its density.</summary>
    Density,
}

/// <summary>Sky, haze and light of the running scene. Screens change it for a while and put it back, so everything can be read.</summary>
public sealed class SceneLook : Component
{
    private static readonly List<SceneLook> active = [];

    /// <summary>The one in force: that which became active last. When it goes, the one before it is back.</summary>
    public static SceneLook? Current => active.Count > 0 ? active[^1] : null;

    public Color SkyTop { get; set; } = new(0.36f, 0.56f, 0.80f);

    public Color SkyBottom { get; set; } = new(0.70f, 0.80f, 0.86f);

    /// <summary>Share of the sky under clouds, 0 to 1.</summary>
    public float Clouds { get; set; } = 0.45f;

    /// <summary>Brightness of the stars, 0 to 1.</summary>
    public float Stars { get; set; }

    public bool Fog { get; set; } = true;

    public Color FogColor { get; set; } = new(0.62f, 0.74f, 0.84f);

    public FogMode FogMode { get; set; }

    public float FogStart { get; set; } = 28;

    public float FogEnd { get; set; } = 95;

    /// <summary>Higher is thicker; only by <see cref="FogMode.Density"/>.</summary>
    public float FogDensity { get; set; } = 0.014f;

    /// <summary>Light that comes from everywhere: from above and from the ground.</summary>
    public Color AmbientSky { get; set; } = new(0.20f, 0.27f, 0.42f);

    public Color AmbientGround { get; set; } = new(0.10f, 0.08f, 0.10f);

    /// <summary>Light of the sky along the edges of things.</summary>
    public Color RimLight { get; set; } = new(0.5f, 0.7f, 1);

    protected override void Activated() => active.Add(this);

    protected override void Deactivated() => active.Remove(this);

    internal static void Reset() => active.Clear();
}

/// <summary>How much the drawing may cost; the game's options set it.</summary>
public static class Quality
{
    /// <summary>0 to 3.</summary>
    public static int Level { get; set; } = 3;

    /// <summary>Width in pixels at which the world is drawn, apart from the window's.</summary>
    public static int RenderWidth { get; set; } = 960;

    /// <summary>Frames a second at most.</summary>
    public static int FrameRate { get; set; } = 60;

    public static bool Shadows { get; set; } = true;

    public static bool PostProcessing { get; set; } = true;
}
