using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

public static unsafe partial class WorldRenderer
{
    internal const int MaxLamps = 6;
    internal const int ShadowPixels = 1536;

    /// <summary>
    /// Seconds after which the time in the shaders starts at 0 again. By then the clouds have completed a whole number of cycles, so the
    /// light doesn't jump.
    /// </summary>
    private const double TimeCycle = 50_000;

    /// <summary>Half the width of the area with shadows, for different distances of the camera. Shadows are finer when the camera is close.</summary>
    private static readonly float[] shadowReaches = [5, 8, 12, 17, 24, 34];

    private static uint shadowBuffer, shadowMap;

    /// <summary>Whether the graphics driver supports shadow maps. True until the first one has been created.</summary>
    private static bool hasShadowMap = true;

    private static readonly SceneLook defaultLook = new();

    /// <summary>Values for the current frame that are passed to all shaders with light.</summary>
    private static (Matrix4x4 View, Matrix4x4 SunView, Vector3 ToSun, bool HasShadows, float ShadowRoom) picture;

    /// <summary>The look of the scene. Models in the interface always have the default look, so they don't depend on the time of day.</summary>
    private static SceneLook Look => role == CameraRole.Interface ? defaultLook : SceneLook.Current ?? defaultLook;

    private static Vector3 ToSun(GameCamera camera) => role == CameraRole.Interface
        ? (camera.Transform.Up * 0.9f - camera.Transform.Forward * 0.75f - camera.Transform.Right * 0.5f).Unit()
        : air.ToSun ?? Sun.DirectionToSun;

    /// <summary>
    /// Distances at which the haze starts and at which it hides everything, and its density. If the density isn't 0, it replaces the
    /// distances.
    /// </summary>
    private static Vector3 HazeReach => Look switch
    {
        _ when role == CameraRole.Interface => new(1e6f, 2e6f, 0),
        { Fog: false } => new(1e6f, 2e6f, 0),
        _ when hasOwnAir => new(air.HazeReach, 0),
        { FogMode: FogMode.Density } look => new(0, 1, look.FogDensity),
        var look => new(look.FogStart, MathF.Max(look.FogEnd, look.FogStart + 0.01f), 0),
    };

    internal static Vector3 SunLight => Atmosphere.Sun;

    private static Vector3 Of(Color color) => new(color.R, color.G, color.B);

    /// <summary>Returns the light of the scene, which is used where the terrain doesn't have its own.</summary>
    private static Atmosphere SceneAir(SceneLook look, Sun? sun) => new()
    {
        Sun = sun is not null ? Of(sun.Color) * sun.Intensity : new Vector3(1.5f, 1.22f, 0.88f) * 1.15f,
        Sky = Of(look.AmbientSky),
        Floor = Of(look.AmbientGround),
        Rim = Of(look.RimLight),
        Haze = Of(look.FogColor * look.FogColor),
    };

    private static Atmosphere Atmosphere => role == CameraRole.Interface ? SceneAir(defaultLook, null) : air;

    private static void SetAir(ShaderProgram program)
    {
        var here = Atmosphere;
        program.Set("haze", here.Haze);
        program.Set("hazeReach", HazeReach);
        program.Set("below", here.Below);
        program.Set("belowReach", here.BelowReach);
        program.Set("time", (float)(Time.Now % TimeCycle));
    }

    private static void SetLight(ShaderProgram program)
    {
        var here = Atmosphere;
        program.Use();
        SetAir(program);
        SetWindow(program);
        program.Set("viewProjection", picture.View);
        program.Set("toSun", picture.ToSun);
        program.Set("sunLight", here.Sun);
        program.Set("skyLight", here.Sky);
        program.Set("groundLight", here.Floor);
        program.Set("rimLight", here.Rim);
        program.Set("shadows", picture.HasShadows ? 1f : 0f);
        program.Set("sunView", picture.SunView);
        program.Set("shadowRoom", picture.ShadowRoom);
        program.Set("lampCount", lampCount);
        if (lampCount > 0)
        {
            program.Set("lamps", lamps);
            program.Set("lampLights", lampLights);
        }
        program.SetTexture("shadowMap", 1, shadowMap);
    }

    private static void SetLight(GameCamera camera, in Matrix4x4 view, in Matrix4x4 sunView, bool hasShadows)
    {
        picture = (view, sunView, ToSun(camera), hasShadows, ShadowReach(camera) / shadowReaches[^2]);
        lampCount = role == CameraRole.Interface ? 0 : FindLamps(camera.Transform.Position + camera.Transform.Forward * camera.Focus);
        foreach (var program in lit.All)
        {
            SetLight(program);
            if (!SetBones(lit, program))
                SetLand(program);
            else if (program == lit.OpenSkinned)
                SetWindow(program);
        }
    }

    /// <summary>Finds the lamps closest to what the camera looks at. Returns their number.</summary>
    private static int FindLamps(Vector3 focus)
    {
        int count = 0;
        foreach (var lamp in PointLight.Active)
        {
            if (lamp.Intensity <= 0 || lamp.Range <= 0)
                continue;
            var at = lamp.Transform.Position;
            int index = count < MaxLamps ? count++ : Farthest(focus, Vector3.DistanceSquared(at, focus));
            if (index < 0)
                continue;
            lamps[index] = new(at, lamp.Range);
            lampLights[index] = new Vector4(lamp.Color.R, lamp.Color.G, lamp.Color.B, 1) * lamp.Intensity;
        }
        return count;
    }

    private static int Farthest(Vector3 focus, float nearerThan)
    {
        int index = -1;
        for (int i = 0; i < lamps.Length; i++)
            if (Vector3.DistanceSquared(new(lamps[i].X, lamps[i].Y, lamps[i].Z), focus) is var distance && distance > nearerThan)
            {
                index = i;
                nearerThan = distance;
            }
        return index;
    }

    /// <summary>
    /// Returns half the width of the area with shadows. It changes in steps. Otherwise the edges of shadows would crawl while the camera
    /// moves closer or farther away.
    /// </summary>
    internal static float ShadowReach(GameCamera camera)
    {
        foreach (float range in shadowReaches)
            if (range >= camera.Focus * 1.15f)
                return range;
        return shadowReaches[^1];
    }

    internal static Matrix4x4 SunView(GameCamera camera)
    {
        const float height = 60;
        float range = ShadowReach(camera);
        var toSun = air.ToSun ?? Sun.DirectionToSun;
        var focus = camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        var rotation = Rotations.Look(-toSun);
        Vector3 right = Vector3.Transform(Vector3.UnitX, rotation), up = Vector3.Transform(Vector3.UnitY, rotation);
        // Align the view to whole texels of the shadow map. Otherwise the edges of shadows would shimmer while the camera moves.
        float step = 2 * range / ShadowPixels;
        float x = MathF.Round(Vector3.Dot(focus, right) / step) * step, y = MathF.Round(Vector3.Dot(focus, up) / step) * step;
        var eye = right * x + up * y + toSun * (Vector3.Dot(focus, toSun) + height);
        return CameraMatrices.Look(eye, right, up, -toSun) * CameraMatrices.Orthographic(range, range, 1, height * 2);
    }

    private static void DrawShadows(in Matrix4x4 sunView, Vector2 targetSize)
    {
        uint target = Rlgl.GetActiveFramebuffer();
        if (shadowBuffer == 0)
            LoadShadowMap();
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.Viewport(0, 0, ShadowPixels, ShadowPixels);
        // Set this first, because the depth is only cleared if it can be written.
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        Rlgl.ClearScreenBuffers();
        foreach (var program in depth.All)
        {
            program.Use();
            program.Set("viewProjection", sunView);
            program.Set("time", (float)(Time.Now % TimeCycle));
            SetBones(depth, program);
        }
        Draw(depth, Sunlight);
        DrawScenery(depth, new Frustum(sunView));
        if (target == 0)
            Rlgl.DisableFramebuffer();
        else
            Rlgl.EnableFramebuffer(target);
        Rlgl.Viewport(0, 0, (int)targetSize.X, (int)targetSize.Y);
    }

    private static void LoadShadowMap()
    {
        shadowBuffer = Rlgl.LoadFramebuffer();
        shadowMap = Rlgl.LoadTextureDepth(ShadowPixels, ShadowPixels, false);
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.FramebufferAttach(shadowBuffer, shadowMap, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        if (!Rlgl.FramebufferComplete(shadowBuffer))
        {
            // Older drivers also require a texture for colors.
            uint unused = Rlgl.LoadTexture(null, ShadowPixels, ShadowPixels, PixelFormat.UncompressedR8G8B8A8, 1);
            Rlgl.FramebufferAttach(shadowBuffer, unused, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        }
        hasShadowMap = Rlgl.FramebufferComplete(shadowBuffer);
        if (!hasShadowMap)
            Log.Warning("The graphics driver doesn't support shadow maps, so the world is drawn without shadows.");
        Rlgl.DisableFramebuffer();
    }
}
