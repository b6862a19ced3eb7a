using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Draws particles, ribbons and marks on the ground in one draw call per texture. The vertices store which of them add light.</summary>
internal static unsafe class EffectBatch
{
    private const int MaxQuads = 16000;

    [StructLayout(LayoutKind.Sequential)]
    public struct Corner
    {
        public Vector3 Position;
        public Vector2 Uv;
        public uint Color;
    }

    private static (Vector3 Left, Vector3 Right, uint Color) ribbonEnd;
    private static readonly Corner[] corners = new Corner[MaxQuads * 4];
    private static uint array, buffer, texture;
    private static int used;
    private static Vector3 right, up, eye;

    public static Vector3 Eye => eye;

    public static Vector3 Up => up;

    /// <summary>Factor for the opacity of all colors from <see cref="Pack"/>.</summary>
    public static float Opacity { get; set; } = 1;

    /// <summary>Number of quads drawn since <see cref="Begin"/>.</summary>
    public static int Drawn { get; private set; }

    public static void Begin(Transform camera)
    {
        if (array == 0)
            Load();
        right = camera.Right;
        up = camera.Up;
        eye = camera.Position;
        used = 0;
        texture = ParticlePictures.Texture;
        Drawn = 0;
    }

    public static void Use(uint textureId)
    {
        if (texture == textureId)
            return;
        Flush();
        texture = textureId;
    }

    /// <summary>Adds a picture that faces the camera.</summary>
    public static void Billboard(Vector3 at, Vector2 size, float angle, Vector4 uv, uint color)
    {
        var (sin, cos) = MathF.SinCos(angle);
        var x = (right * cos + up * sin) * (size.X / 2);
        var y = (up * cos - right * sin) * (size.Y / 2);
        Quad(at - x + y, at + x + y, at + x - y, at - x - y, uv, color, color);
    }

    /// <summary>
    /// Moves a picture toward the camera until its lower edge is above the ground, so that flames aren't cut off at the bottom. This hardly
    /// changes how it looks.
    /// </summary>
    /// <param name="half">Half the height of the picture.</param>
    public static Vector3 OutOfGround(Vector3 at, float half, float ground, float maxDistance)
    {
        float hidden = half * up.Y - (at.Y - ground);
        if (hidden <= 0)
            return at;
        var direction = (eye - at).Unit();
        return direction.Y <= 0.05f ? at : at + direction * MathF.Min(hidden / direction.Y, maxDistance);
    }

    /// <summary>Adds a flat band between two points. Its broad side faces the camera.</summary>
    public static void Band(Vector3 from, Vector3 to, float width, float endWidth, Vector4 uv, uint color, uint endColor)
    {
        var direction = to - from;
        var side = Vector3.Cross(direction, eye - from).Unit();
        Quad(from + side * (width / 2), to + side * (endWidth / 2), to - side * (endWidth / 2), from - side * (width / 2), uv, color, endColor);
    }

    /// <summary>Continues a ribbon to the next point. Its pieces share their corners, so that bends have neither gaps nor overlaps.</summary>
    /// <param name="direction">Direction of the ribbon at this point.</param>
    public static void Ribbon(bool isFirst, Vector3 at, Vector3 direction, float width, Vector4 uv, uint color)
    {
        var side = Vector3.Cross(direction, eye - at).Unit() * (width / 2);
        Vector3 left = at + side, right = at - side;
        if (!isFirst)
            Quad(ribbonEnd.Left, left, right, ribbonEnd.Right, uv, ribbonEnd.Color, color);
        ribbonEnd = (left, right, color);
    }

    /// <summary>Adds a quad whose corners are in order around the shape. The corners a and d have the first color, b and c the second.</summary>
    public static void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector4 uv, uint color, uint endColor)
    {
        if (used == MaxQuads)
            Flush();
        var at = corners.AsSpan(used++ * 4, 4);
        at[0] = new() { Position = a, Uv = new(uv.X, uv.Y), Color = color };
        at[1] = new() { Position = b, Uv = new(uv.Z, uv.Y), Color = endColor };
        at[2] = new() { Position = c, Uv = new(uv.Z, uv.W), Color = endColor };
        at[3] = new() { Position = d, Uv = new(uv.X, uv.W), Color = color };
    }

    public static uint Pack(Color color, bool additive)
    {
        float alpha = Math.Clamp(color.A, 0, 1) * 255 * Opacity;
        return Byte(color.R * alpha) | Byte(color.G * alpha) << 8 | Byte(color.B * alpha) << 16 | (additive ? 0 : Byte(alpha)) << 24;

        static uint Byte(float value) => (uint)Math.Clamp(value + 0.5f, 0, 255);
    }

    /// <summary>Makes a packed color more transparent.</summary>
    public static uint Fade(uint color, float opacity)
    {
        uint share = (uint)(opacity * 256);
        return ((color & 0xff00ff) * share >> 8 & 0xff00ff) | (color >> 8 & 0xff00ff) * share & 0xff00ff00;
    }

    public static void Flush()
    {
        if (used == 0)
            return;
        fixed (Corner* data = corners)
            Rlgl.UpdateVertexBuffer(buffer, data, used * 4 * sizeof(Corner), 0);
        Rlgl.ActiveTextureSlot(0);
        // Wait for pictures that have just been added and are still being painted.
        if (texture == PictureAtlas.Texture)
            PictureAtlas.Finish();
        Rlgl.EnableTexture(texture);
        Rlgl.EnableVertexArray(array);
        Rlgl.DrawVertexArrayElements(0, used * 6, null);
        Rlgl.DisableVertexArray();
        Drawn += used;
        used = 0;
    }

    private static void Load()
    {
        var indices = new ushort[MaxQuads * 6];
        for (int i = 0; i < MaxQuads; i++)
        {
            int at = i * 6, first = i * 4;
            (indices[at], indices[at + 1], indices[at + 2]) = ((ushort)first, (ushort)(first + 1), (ushort)(first + 2));
            (indices[at + 3], indices[at + 4], indices[at + 5]) = ((ushort)first, (ushort)(first + 2), (ushort)(first + 3));
        }
        array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        buffer = Rlgl.LoadVertexBuffer(buffer: null, corners.Length * sizeof(Corner), dynamic: true);
        Rlgl.SetVertexAttribute(0, 3, Rlgl.FLOAT, normalized: false, sizeof(Corner), 0);
        Rlgl.SetVertexAttribute(1, 2, Rlgl.FLOAT, normalized: false, sizeof(Corner), 12);
        Rlgl.SetVertexAttribute(2, 4, Rlgl.UNSIGNED_BYTE, normalized: true, sizeof(Corner), 20);
        for (uint i = 0; i < 3; i++)
            Rlgl.EnableVertexAttribute(i);
        fixed (ushort* data = indices)
            Rlgl.LoadVertexBufferElement(data, indices.Length * sizeof(ushort), dynamic: false);
        Rlgl.DisableVertexArray();
    }
}
