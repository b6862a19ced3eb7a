using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The texture that stores how far the sunlight gets.</summary>
internal static unsafe class ShadowMap
{
    /// <summary>Width and height of the texture.</summary>
    public const int Pixels = 1536;

    /// <summary>Half the width of the area with shadows, for different distances of the camera. Shadows are finer when the camera is close.</summary>
    private static readonly float[] reaches = [5, 8, 12, 17, 24, 34];

    private static uint buffer;

    public static uint Texture { get; private set; }

    /// <summary>Whether the graphics driver supports shadow maps. True until the first one has been created.</summary>
    public static bool IsSupported { get; private set; } = true;

    /// <summary>Half the width of the area with shadows, as a share of that at the default distance of the camera.</summary>
    public static float ShareOfReach(GameCamera camera) => Reach(camera) / reaches[^2];

    /// <summary>
    /// Returns half the width of the area with shadows. It changes in steps. Otherwise the edges of shadows would crawl while the camera
    /// moves closer or farther away.
    /// </summary>
    private static float Reach(GameCamera camera)
    {
        foreach (float reach in reaches)
            if (reach >= camera.Focus * 1.15f)
                return reach;
        return reaches[^1];
    }

    /// <summary>Returns the matrix that converts positions in the world to positions in the shadow map.</summary>
    public static Matrix4x4 ViewOf(GameCamera camera, Vector3 toSun)
    {
        const float height = 60;
        float reach = Reach(camera);
        var focus = camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        var rotation = Rotations.Look(-toSun);
        Vector3 right = Vector3.Transform(Vector3.UnitX, rotation), up = Vector3.Transform(Vector3.UnitY, rotation);
        // Align the view to whole texels of the shadow map. Otherwise the edges of shadows would shimmer while the camera moves.
        float step = 2 * reach / Pixels;
        float x = MathF.Round(Vector3.Dot(focus, right) / step) * step, y = MathF.Round(Vector3.Dot(focus, up) / step) * step;
        var eye = right * x + up * y + toSun * (Vector3.Dot(focus, toSun) + height);
        return CameraMatrices.Look(eye, right, up, -toSun) * CameraMatrices.Orthographic(reach, reach, 1, height * 2);
    }

    /// <summary>Draws to the shadow map, and then continues with the current render target.</summary>
    /// <param name="targetSize">Size of the current render target in pixels.</param>
    public static void Draw(Vector2 targetSize, Action draw)
    {
        uint target = Rlgl.GetActiveFramebuffer();
        if (buffer == 0)
            Load();
        Rlgl.EnableFramebuffer(buffer);
        Rlgl.Viewport(0, 0, Pixels, Pixels);
        draw();
        if (target == 0)
            Rlgl.DisableFramebuffer();
        else
            Rlgl.EnableFramebuffer(target);
        Rlgl.Viewport(0, 0, (int)targetSize.X, (int)targetSize.Y);
    }

    private static void Load()
    {
        buffer = Rlgl.LoadFramebuffer();
        Texture = Rlgl.LoadTextureDepth(Pixels, Pixels, false);
        Rlgl.EnableFramebuffer(buffer);
        Rlgl.FramebufferAttach(buffer, Texture, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        if (!Rlgl.FramebufferComplete(buffer))
        {
            // Older drivers also require a texture for colors.
            uint unused = Rlgl.LoadTexture(null, Pixels, Pixels, PixelFormat.UncompressedR8G8B8A8, 1);
            Rlgl.FramebufferAttach(buffer, unused, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        }
        IsSupported = Rlgl.FramebufferComplete(buffer);
        if (!IsSupported)
            Log.Warning("The graphics driver doesn't support shadow maps, so the world is drawn without shadows.");
        Rlgl.DisableFramebuffer();
    }
}
