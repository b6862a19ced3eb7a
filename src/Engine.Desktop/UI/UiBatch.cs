using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The area to which drawing is limited: a rectangle on the screen with rounded corners. Y points up.</summary>
internal readonly record struct Clip(Vector2 Min, Vector2 Max, float Radius)
{
    public Clip And(Vector2 min, Vector2 max, float radius)
    {
        Vector2 bothMin = Vector2.Max(Min, min), bothMax = Vector2.Min(Max, max);
        // The corners stay rounded only if one of the areas is completely inside the other.
        return new(bothMin, Vector2.Max(bothMin, bothMax), bothMin == min && bothMax == max ? radius : bothMin == Min && bothMax == Max ? Radius : 0);
    }

    public bool Misses(Vector2 min, Vector2 max) => max.X <= Min.X || max.Y <= Min.Y || min.X >= Max.X || min.Y >= Max.Y;
}

/// <summary>Color and clipping of a picture.</summary>
internal struct Paint
{
    public Color Color;
    public Clip Clip;
    public float Grayscale;
    public bool Additive;

    /// <summary>Whether to fill the shape of the picture with the color, ignoring its own colors.</summary>
    public bool Silhouette;
}

/// <summary>
/// Draws the whole interface in a few draw calls. Masks, grayscale and additive light are stored in the vertices, so they don't interrupt a
/// batch.
/// </summary>
internal static unsafe class UiBatch
{
    private const int MaxQuads = 8000;
    private const int BufferCount = 3;

    [StructLayout(LayoutKind.Sequential)]
    private struct Corner
    {
        public Vector2 Position, Uv;
        public uint Color;
        public Vector4 Mask;
        public Vector3 Extra;
    }

    private static readonly Corner[] corners = new Corner[MaxQuads * 4];
    private static readonly (uint Array, uint Buffer)[] buffers = new (uint, uint)[BufferCount];
    private static ShaderProgram? shader;
    private static int used, next;
    private static uint texture;

    public static int DrawCalls { get; private set; }

    public static int Quads { get; private set; }

    public static void Begin()
    {
        if (shader is null)
            Load();
        DrawCalls = 0;
        Quads = 0;
        texture = 0;
        Rlgl.DrawRenderBatchActive();
        RenderState.Set(Blending.Premultiplied, Sides.Both, Depth.Ignored);
    }

    public static void End()
    {
        Flush();
        RenderState.Reset();
    }

    public static void Use(uint textureId)
    {
        if (texture == textureId)
            return;
        Flush();
        texture = textureId;
    }

    /// <summary>
    /// Adds a quad whose corners are in order around the shape. The first two corners have the color of <paramref name="paint"/>, the
    /// others that of <paramref name="foot"/>.
    /// </summary>
    public static void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Vector4 uv, in Paint paint, Color foot)
    {
        var min = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
        var max = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
        if (paint.Clip.Misses(min, max))
            return;
        uint head = Pack(paint.Color, paint.Additive), feet = Pack(foot, paint.Additive);
        if ((head | feet) == 0)
            return;
        var at = Take(paint);
        (at[0].Position, at[0].Uv, at[0].Color) = (a, new(uv.X, uv.Y), head);
        (at[1].Position, at[1].Uv, at[1].Color) = (b, new(uv.Z, uv.Y), head);
        (at[2].Position, at[2].Uv, at[2].Color) = (c, new(uv.Z, uv.W), feet);
        (at[3].Position, at[3].Uv, at[3].Color) = (d, new(uv.X, uv.W), feet);
    }

    public static void Triangle(
        Vector2 a, Vector2 b, Vector2 c, Vector2 uvA, Vector2 uvB, Vector2 uvC, Color colorA, Color colorB, Color colorC, in Paint paint)
    {
        if (paint.Clip.Misses(Vector2.Min(a, Vector2.Min(b, c)), Vector2.Max(a, Vector2.Max(b, c))))
            return;
        var at = Take(paint);
        (at[0].Position, at[0].Uv, at[0].Color) = (a, uvA, Pack(colorA, paint.Additive));
        (at[1].Position, at[1].Uv, at[1].Color) = (b, uvB, Pack(colorB, paint.Additive));
        (at[2].Position, at[2].Uv, at[2].Color) = (c, uvC, Pack(colorC, paint.Additive));
        at[3] = at[2];
    }

    private static Span<Corner> Take(in Paint paint)
    {
        if (used == MaxQuads)
            Flush();
        var at = corners.AsSpan(used++ * 4, 4);
        var mask = new Vector4(paint.Clip.Min, paint.Clip.Max.X, paint.Clip.Max.Y);
        var extra = new Vector3(paint.Clip.Radius, paint.Grayscale, paint.Silhouette ? 1 : 0);
        foreach (ref var corner in at)
            (corner.Mask, corner.Extra) = (mask, extra);
        return at;
    }

    public static void Flush()
    {
        if (used == 0)
            return;
        PictureAtlas.Finish();
        DrawCalls++;
        Quads += used;
        var (array, buffer) = buffers[next];
        next = (next + 1) % BufferCount;
        fixed (Corner* data = corners)
            Rlgl.UpdateVertexBuffer(buffer, data, used * 4 * sizeof(Corner), 0);
        shader!.Use();
        shader.Set("screen", Screen.Size);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture(texture);
        Rlgl.EnableVertexArray(array);
        Rlgl.DrawVertexArrayElements(0, used * 6, null);
        Rlgl.DisableVertexArray();
        Rlgl.DisableTexture();
        Rlgl.DisableShader();
        used = 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static uint Pack(Color color, bool additive)
    {
        float alpha = Math.Clamp(color.A, 0, 1) * 255;
        return Byte(color.R * alpha) | Byte(color.G * alpha) << 8 | Byte(color.B * alpha) << 16 | (additive ? 0 : Byte(alpha)) << 24;

        static uint Byte(float value) => (uint)Math.Clamp(value + 0.5f, 0, 255);
    }

    private static void Load()
    {
        shader = new("Interface.vert", "Interface.frag");
        var indices = new ushort[MaxQuads * 6];
        for (int i = 0; i < MaxQuads; i++)
        {
            int at = i * 6, first = i * 4;
            (indices[at], indices[at + 1], indices[at + 2]) = ((ushort)first, (ushort)(first + 1), (ushort)(first + 2));
            (indices[at + 3], indices[at + 4], indices[at + 5]) = ((ushort)first, (ushort)(first + 2), (ushort)(first + 3));
        }
        for (int i = 0; i < BufferCount; i++)
        {
            uint array = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(array);
            uint buffer = Rlgl.LoadVertexBuffer(buffer: null, corners.Length * sizeof(Corner), dynamic: true);
            int offset = 0;
            Attribute(0, 2, Rlgl.FLOAT, 8);
            Attribute(1, 2, Rlgl.FLOAT, 8);
            Attribute(2, 4, Rlgl.UNSIGNED_BYTE, 4);
            Attribute(3, 4, Rlgl.FLOAT, 16);
            Attribute(4, 3, Rlgl.FLOAT, 12);
            fixed (ushort* data = indices)
                Rlgl.LoadVertexBufferElement(data, indices.Length * sizeof(ushort), dynamic: false);
            Rlgl.DisableVertexArray();
            buffers[i] = (array, buffer);

            void Attribute(uint index, int parts, int type, int bytes)
            {
                Rlgl.SetVertexAttribute(index, parts, type, type == Rlgl.UNSIGNED_BYTE, sizeof(Corner), offset);
                Rlgl.EnableVertexAttribute(index);
                offset += bytes;
            }
        }
    }
}
