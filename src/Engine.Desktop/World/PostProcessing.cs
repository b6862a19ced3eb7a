using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Effects of the highest quality level on the finished frame: a soft glow around bright objects, and a slightly darker edge of the screen.
/// The opacity of a pixel says how much it glows.
/// </summary>
internal static unsafe partial class PostProcessing
{
    private const int GlowDivisor = 4;
    private const int ReadBuffer = 0x8CA8, WriteBuffer = 0x8CA9, ColorBits = 0x4000;

    private static ShaderProgram? shine, blur, finish, stretch, copy;
    private static uint emptyArray;
    private static Target whole, small, other;

    /// <summary>Declared here because the version in the library's C# binding lacks the parameters.</summary>
    [LibraryImport("raylib")]
    private static partial void rlBlitFramebuffer(
        int fromX, int fromY, int fromWidth, int fromHeight, int toX, int toY, int toWidth, int toHeight, int buffers);

    private struct Target
    {
        public uint Buffer, Texture;
        public int Width, Height;

        public void Fit(int width, int height)
        {
            if (Width == width && Height == height)
                return;
            if (Buffer != 0)
            {
                Rlgl.UnloadTexture(Texture);
                Rlgl.UnloadFramebuffer(Buffer);
            }
            (Width, Height) = (width, height);
            Buffer = Rlgl.LoadFramebuffer();
            Texture = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1);
            Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
            Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
            Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
            Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
            Rlgl.EnableFramebuffer(Buffer);
            Rlgl.FramebufferAttach(Buffer, Texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
            Rlgl.DisableFramebuffer();
        }
    }

    /// <summary>
    /// Returns whether the window's pixels can be copied together with their opacity. Otherwise everything in the window would glow. Call
    /// this after opening the window and before drawing the first frame.
    /// </summary>
    public static bool CanCopyWindow()
    {
        whole.Fit(1, 1);
        Raylib.ClearBackground(new(255, 0, 0, 0));
        Rlgl.BindFramebuffer(ReadBuffer, 0);
        Rlgl.BindFramebuffer(WriteBuffer, whole.Buffer);
        rlBlitFramebuffer(0, 0, 1, 1, 0, 0, 1, 1, ColorBits);
        Rlgl.DisableFramebuffer();
        byte* pixel = (byte*)Rlgl.ReadTexturePixels(whole.Texture, 1, 1, PixelFormat.UncompressedR8G8B8A8);
        bool isSame = pixel[0] == 255 && pixel[3] == 0;
        Raylib.MemFree(pixel);
        return isSame;
    }

    /// <summary>Applies the effects to the current render target, whose size is given in pixels.</summary>
    public static void Draw(Vector2 size)
    {
        if (shine is null)
        {
            shine = new("FullScreen.vert", "Shine.frag");
            blur = new("FullScreen.vert", "Blur.frag");
            finish = new("FullScreen.vert", "Finish.frag");
            if (emptyArray == 0)
                emptyArray = Rlgl.LoadVertexArray();
        }
        uint target = Rlgl.GetActiveFramebuffer();
        int width = (int)size.X, height = (int)size.Y;
        whole.Fit(width, height);
        small.Fit(width / GlowDivisor, height / GlowDivisor);
        other.Fit(width / GlowDivisor, height / GlowDivisor);

        Rlgl.BindFramebuffer(ReadBuffer, target);
        Rlgl.BindFramebuffer(WriteBuffer, whole.Buffer);
        rlBlitFramebuffer(0, 0, width, height, 0, 0, width, height, ColorBits);

        RenderState.Set(Blending.None, Sides.Both, Depth.Ignored);
        Rlgl.Viewport(0, 0, small.Width, small.Height);
        Pass(shine, whole, small.Buffer, new(1f / width, 1f / height));
        Pass(blur!, small, other.Buffer, new(1f / small.Width, 0));
        Pass(blur!, other, small.Buffer, new(0, 1f / small.Height));
        Pass(blur!, small, other.Buffer, new(2.2f / small.Width, 0));
        Pass(blur!, other, small.Buffer, new(0, 2.2f / small.Height));
        Rlgl.Viewport(0, 0, width, height);
        RenderState.Set(Blending.Premultiplied, Sides.Both, Depth.Ignored);
        Pass(finish!, small, target, default);
        RenderState.Reset();
    }

    /// <summary>Stretches a picture to the window and smooths its edges.</summary>
    public static void Stretch(uint texture, Vector2 size)
    {
        // The lowest quality level doesn't smooth edges, because that takes several texture reads per pixel.
        var program = Quality.Level == 0
            ? copy ??= new("FullScreen.vert", "Copy.frag")
            : stretch ??= new("FullScreen.vert", "Stretch.frag");
        if (emptyArray == 0)
            emptyArray = Rlgl.LoadVertexArray();
        Rlgl.DrawRenderBatchActive();
        RenderState.Set(Blending.None, Sides.Both, Depth.Ignored);
        Pass(program, new() { Texture = texture }, 0, Vector2.One / size);
        RenderState.Reset();
    }

    private static void Pass(ShaderProgram program, in Target from, uint to, Vector2 texel)
    {
        Rlgl.EnableFramebuffer(to);
        program.Use();
        program.SetTexture("picture", 0, from.Texture);
        program.Set("texel", texel);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture(from.Texture);
        Rlgl.EnableVertexArray(emptyArray);
        Rlgl.DrawVertexArray(0, 3);
    }
}
