namespace Engine;

public enum FogMode : byte
{
    /// <summary>The fog thickens between a start and an end distance.</summary>
    Distance,

    /// <summary>Exponential squared fog. <see cref="SceneLook.FogDensity"/> sets its density.</summary>
    Density,
}

/// <summary>The sky, fog and light of the scene. All values can be read, so that windows can change them temporarily and restore them.</summary>
public sealed class SceneLook : Component
{
    private static readonly List<SceneLook> active = [];

    /// <summary>
    /// The look that is used: the one that was activated last. When it is deactivated, the previous one is used again. Null if there is none.
    /// </summary>
    public static SceneLook? Current => active.Count > 0 ? active[^1] : null;

    public Color SkyTop { get; set; } = new(0.36f, 0.56f, 0.80f);

    public Color SkyBottom { get; set; } = new(0.70f, 0.80f, 0.86f);

    /// <summary>Fraction (0 to 1) of the sky that is covered by clouds.</summary>
    public float Clouds { get; set; } = 0.45f;

    /// <summary>Brightness of the stars, from 0 to 1.</summary>
    public float Stars { get; set; }

    public bool Fog { get; set; } = true;

    /// <summary>Color of the fog and the horizon. Water reflects it, even if <see cref="Fog"/> is off.</summary>
    public Color FogColor { get; set; } = new(0.62f, 0.74f, 0.84f);

    public FogMode FogMode { get; set; }

    public float FogStart { get; set; } = 28;

    public float FogEnd { get; set; } = 95;

    /// <summary>Density of the fog. Only used with <see cref="FogMode.Density"/>.</summary>
    public float FogDensity { get; set; } = 0.014f;

    /// <summary>Ambient light from above. <see cref="AmbientGround"/> is the part from below.</summary>
    public Color AmbientSky { get; set; } = new(0.20f, 0.27f, 0.42f);

    public Color AmbientGround { get; set; } = new(0.10f, 0.08f, 0.10f);

    /// <summary>Color of the light along the edges of objects.</summary>
    public Color RimLight { get; set; } = new(0.5f, 0.7f, 1);

    protected internal override List<SceneLook> ActiveList => active;
}

/// <summary>Graphics quality, set in the game's options.</summary>
public static class Quality
{
    /// <summary>From 0 (lowest) to 3 (highest).</summary>
    public static int Level { get; set; } = 3;

    /// <summary>Width in pixels at which the world is drawn in a window up to 960 pixels wide. Wider windows may use more.</summary>
    public static int RenderWidth { get; set; } = 960;

    /// <summary>Maximum number of rendered frames per second.</summary>
    public static int FrameRate { get; set; } = 60;

    public static bool Shadows { get; set; } = true;

    public static bool PostProcessing { get; set; } = true;
}
