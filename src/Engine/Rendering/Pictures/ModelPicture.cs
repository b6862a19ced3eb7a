using System.Buffers;
using System.Numerics;

namespace Engine;

/// <summary>
/// Draws small images of models for the user interface, without a window. Images with the same settings fit on top of each other, such as a face and its tinted
/// hair.
/// </summary>
/// <param name="Center">Point at the center of the image, in the model's space.</param>
/// <param name="Height">Height in units of the part of the model that is visible.</param>
/// <param name="Turn">Rotation of the model away from the viewer, in degrees.</param>
public sealed record ModelPicture(Vector3 Center, float Height, float Turn = 0, int Pixels = 192)
{
    /// <summary>Number of samples per pixel in each direction, for smooth edges.</summary>
    private const int SamplesPerSide = 3;

    /// <summary>Brightness of surfaces that the user interface tints. Below 1, so that a tint can also brighten them.</summary>
    private const float White = 0.66f;

    private const float Nowhere = float.NegativeInfinity;
    private static readonly Vector3 light = Vector3.Normalize(new(-0.45f, 0.75f, 0.8f));
    private static readonly Vector3 ink = new(0.09f, 0.07f, 0.12f);

    /// <summary>Draws a model with a transparent background.</summary>
    /// <param name="with">Another model on the same bones to draw as well, or null.</param>
    /// <param name="before">A model on the same bones that hides parts of the others but isn't drawn itself, or null.</param>
    /// <param name="isWhite">Whether to leave out the colors of the material slots, so that the user interface can tint the image.</param>
    public Sprite Draw(string model, string? with = null, string? before = null, bool isWhite = false)
    {
        int size = Pixels * SamplesPerSide;
        // Rent the buffers, because allocating five megabytes per image would keep the garbage collector busy.
        var depths = ArrayPool<float>.Shared.Rent(size * size);
        var colors = ArrayPool<Vector3>.Shared.Rent(size * size);
        Array.Fill(depths, Nowhere);
        if (before is not null && Models.Get(before) is { } hiding)
            Fill(hiding, depths, colors: null, size, isWhite: false);
        var hiddenDepths = before is null ? null : (float[])depths.Clone();
        if (Models.Get(model) is { } data)
            Fill(data, depths, colors, size, isWhite);
        if (with is not null && Models.Get(with) is { } wornData)
            Fill(wornData, depths, colors, size, isWhite);
        var pixels = CombineSamples(depths, hiddenDepths, colors, size);
        ArrayPool<float>.Shared.Return(depths);
        ArrayPool<Vector3>.Shared.Return(colors);
        return Sprite.FromPixels(Pixels, Pixels, pixels);
    }

    private void Fill(ModelData model, float[] depths, Vector3[]? colors, int size, bool isWhite)
    {
        var rotation = Matrix4x4.CreateTranslation(-Center) * Matrix4x4.CreateRotationY(Turn * MathF.PI / 180);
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
                var normal = Vector3.TransformNormal(mesh.Normals[i], rotation);
                if (normal.Z < 0)
                    continue;
                float shade = 0.62f + 0.42f * MathF.Max(0, Vector3.Dot(normal, light));
                var painted = mesh.Colors[i];
                var litColor = new Vector3(painted.R, painted.G, painted.B) * tint * shade;
                int left = Math.Max(0, (int)Min(a.X, b.X, c.X)), right = Math.Min(size - 1, (int)Max(a.X, b.X, c.X) + 1);
                int top = Math.Max(0, (int)Min(a.Y, b.Y, c.Y)), bottom = Math.Min(size - 1, (int)Max(a.Y, b.Y, c.Y) + 1);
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
                        colors?[dot] = litColor;
                    }
            }
        }

        // The model faces the viewer, so its right side is on the left. y increases downward.
        Vector3 Place(Vector3 point)
        {
            var turned = Vector3.Transform(point, rotation);
            return new(size / 2f - turned.X * scale, size / 2f - turned.Y * scale, turned.Z);
        }

        static float Min(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
        static float Max(float a, float b, float c) => MathF.Max(a, MathF.Max(b, c));
    }

    /// <summary>Combines the samples into pixels, with dark lines where the depth changes abruptly.</summary>
    private byte[] CombineSamples(float[] depths, float[]? hiddenDepths, Vector3[] colors, int size)
    {
        const float minDepthStep = 0.09f;
        const int lineWidth = 2;
        var pixels = new byte[Pixels * Pixels * 4];
        for (int row = 0; row < Pixels; row++)
            for (int column = 0; column < Pixels; column++)
            {
                var sum = Vector3.Zero;
                int count = 0;
                for (int y = row * SamplesPerSide; y < (row + 1) * SamplesPerSide; y++)
                    for (int x = column * SamplesPerSide; x < (column + 1) * SamplesPerSide; x++)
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
                pixels[at + 3] = (byte)(255 * count / (SamplesPerSide * SamplesPerSide));
            }
        return pixels;

        bool IsShown(int x, int y) => depths[y * size + x] is var depth && depth > Nowhere && (hiddenDepths is null || depth > hiddenDepths[y * size + x]);
        bool IsEdge(int x, int y)
        {
            float depth = depths[y * size + x] - minDepthStep;
            return IsBehind(x - lineWidth, y, depth) || IsBehind(x + lineWidth, y, depth)
                || IsBehind(x, y - lineWidth, depth) || IsBehind(x, y + lineWidth, depth);
        }

        bool IsBehind(int x, int y, float depth) => x < 0 || y < 0 || x >= size || y >= size || depths[y * size + x] < depth;
        static byte Byte(float value) => (byte)Math.Clamp(value * 255, 0, 255);
    }
}
