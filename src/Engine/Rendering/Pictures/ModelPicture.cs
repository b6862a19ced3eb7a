using System.Buffers;
using System.Numerics;

namespace Engine;

/// <summary>
/// Small pictures of models for the interface, drawn without a window. All with the same frame fit on each other:
/// a face and, tinted, the hair on it.
/// </summary>
/// <param name="Center">What is in the middle, in the space of the model.</param>
/// <param name="Height">How much of the model is seen from edge to edge.</param>
/// <param name="Turn">Degrees by which the model looks past the viewer.</param>
public sealed record ModelPicture(Vector3 Center, float Height, float Turn = 0, int Pixels = 192)
{
    /// <summary>Dots along a pixel: what smooths the edges.</summary>
    private const int Fineness = 3;

    /// <summary>Not so bright that a tint could not lighten it.</summary>
    private const float White = 0.66f;

    private const float Nowhere = float.NegativeInfinity;
    private static readonly Vector3 light = Vector3.Normalize(new(-0.45f, 0.75f, 0.8f));
    private static readonly Vector3 ink = new(0.09f, 0.07f, 0.12f);

    /// <summary>A transparent picture of what a model shows in its own colours.</summary>
    /// <param name="with">Something worn on the same bones, shown too.</param>
    /// <param name="before">Another model on the same bones that hides parts of it and stays unseen itself.</param>
    /// <param name="isWhite">Slots show no colour, so that the interface can tint them.</param>
    public Sprite Draw(string model, string? with = null, string? before = null, bool isWhite = false)
    {
        int size = Pixels * Fineness;
        // Five megabytes a picture would keep the garbage collector busy.
        var depths = ArrayPool<float>.Shared.Rent(size * size);
        var colors = ArrayPool<Vector3>.Shared.Rent(size * size);
        Array.Fill(depths, Nowhere);
        if (before is not null && Models.Get(before) is { } hiding)
            Fill(hiding, depths, null, size, false);
        var hidden = before is null ? null : (float[])depths.Clone();
        if (Models.Get(model) is { } shown)
            Fill(shown, depths, colors, size, isWhite);
        if (with is not null && Models.Get(with) is { } worn)
            Fill(worn, depths, colors, size, isWhite);
        var pixels = Smooth(depths, hidden, colors, size);
        ArrayPool<float>.Shared.Return(depths);
        ArrayPool<Vector3>.Shared.Return(colors);
        return Sprite.FromPixels(Pixels, Pixels, pixels);
    }

    private void Fill(ModelData model, float[] depths, Vector3[]? colors, int size, bool isWhite)
    {
        var turn = Matrix4x4.CreateTranslation(-Center) * Matrix4x4.CreateRotationY(Turn * MathF.PI / 180);
        float scale = size / Height;
        foreach (var (_, color, mesh) in model.Surfaces)
        {
            var tint = isWhite ? new Vector3(White) : new Vector3(color.R, color.G, color.B);
            for (int i = 0; i + 2 < mesh.Positions.Length; i += 3)
            {
                Vector3 a = Place(mesh.Positions[i]), b = Place(mesh.Positions[i + 1]), c = Place(mesh.Positions[i + 2]);
                float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
                if (MathF.Abs(area) < 1e-6f)
                    continue;
                var normal = Vector3.TransformNormal(mesh.Normals[i], turn);
                if (normal.Z < 0)
                    continue;
                float shade = 0.62f + 0.42f * MathF.Max(0, Vector3.Dot(normal, light));
                var painted = mesh.Colors[i];
                var shown = new Vector3(painted.R, painted.G, painted.B) * tint * shade;
                int left = Math.Max(0, (int)Least(a.X, b.X, c.X)), right = Math.Min(size - 1, (int)Most(a.X, b.X, c.X) + 1);
                int top = Math.Max(0, (int)Least(a.Y, b.Y, c.Y)), bottom = Math.Min(size - 1, (int)Most(a.Y, b.Y, c.Y) + 1);
                for (int y = top; y <= bottom; y++)
                    for (int x = left; x <= right; x++)
                    {
                        float u = ((b.X - x) * (c.Y - y) - (b.Y - y) * (c.X - x)) / area;
                        float v = ((c.X - x) * (a.Y - y) - (c.Y - y) * (a.X - x)) / area;
                        if (u < 0 || v < 0 || u + v > 1)
                            continue;
                        float depth = u * a.Z + v * b.Z + (1 - u - v) * c.Z;
                        int dot = y * size + x;
                        if (depth <= depths[dot])
                            continue;
                        depths[dot] = depth;
                        colors?[dot] = shown;
                    }
            }
        }

        // The model faces the viewer, so its right is on the left; rows go down.
        Vector3 Place(Vector3 point)
        {
            var seen = Vector3.Transform(point, turn);
            return new(size / 2f - seen.X * scale, size / 2f - seen.Y * scale, seen.Z);
        }

        static float Least(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
        static float Most(float a, float b, float c) => MathF.Max(a, MathF.Max(b, c));
    }

    /// <summary>Pixels out of dots, with dark lines where the depth jumps.</summary>
    private byte[] Smooth(float[] depths, float[]? hidden, Vector3[] colors, int size)
    {
        const float step = 0.09f;
        const int line = 2;
        var pixels = new byte[Pixels * Pixels * 4];
        for (int row = 0; row < Pixels; row++)
            for (int column = 0; column < Pixels; column++)
            {
                var sum = Vector3.Zero;
                int count = 0;
                for (int y = row * Fineness; y < (row + 1) * Fineness; y++)
                    for (int x = column * Fineness; x < (column + 1) * Fineness; x++)
                        if (IsShown(x, y))
                        {
                            sum += IsEdge(x, y) ? ink : colors[y * size + x];
                            count++;
                        }
                if (count == 0)
                    continue;
                var color = sum / count;
                int at = (row * Pixels + column) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2]) = (Byte(color.X), Byte(color.Y), Byte(color.Z));
                pixels[at + 3] = (byte)(255 * count / (Fineness * Fineness));
            }
        return pixels;

        bool IsShown(int x, int y) => depths[y * size + x] is var depth && depth > Nowhere && (hidden is null || depth > hidden[y * size + x]);
        bool IsEdge(int x, int y)
        {
            float depth = depths[y * size + x] - step;
            return IsBehind(x - line, y, depth) || IsBehind(x + line, y, depth) || IsBehind(x, y - line, depth) || IsBehind(x, y + line, depth);
        }

        bool IsBehind(int x, int y, float depth) => x < 0 || y < 0 || x >= size || y >= size || depths[y * size + x] < depth;
        static byte Byte(float value) => (byte)Math.Clamp(value * 255, 0, 255);
    }
}
