using System.Numerics;

namespace Engine;

/// <summary>Adds an ink outline, a soft shadow and a glow to a painted object. Works on whole pixels.</summary>
internal sealed class PictureFinish(int size)
{
    private static readonly Vector3 ink = new(0.086f, 0.051f, 0.122f);

    private readonly Vector3[] colors = new Vector3[size * size], glow = new Vector3[size * size], buffer = new Vector3[size * size];
    private readonly float[] cover = new float[size * size], distance = new float[size * size];

    public void Clear()
    {
        Array.Clear(colors);
        Array.Clear(glow);
        Array.Clear(cover);
    }

    public void Add(int x, int y, Vector3 color, Vector3 shining)
    {
        int at = y * size + x;
        colors[at] += color;
        glow[at] += shining;
        cover[at]++;
    }

    public void Average(int dots)
    {
        for (int i = 0; i < cover.Length; i++)
            if (cover[i] > 0)
            {
                colors[i] /= cover[i];
                glow[i] /= dots;
                cover[i] /= dots;
            }
    }

    public byte[] Finish()
    {
        MeasureDistance();
        Blur(glow, size / 44);
        float line = 0.0165f * size;
        int drop = size / 42;
        var pixels = new byte[size * size * 4];
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
            {
                int i = y * size + x, shadowIndex = Math.Max(0, y - drop) * size + x;
                float solid = MathF.Max(cover[i], Math.Clamp(line + 0.5f - distance[i], 0, 1));
                float shadow = 0.62f * Math.Clamp(1 - (distance[shadowIndex] - line) / (0.035f * size), 0, 1);
                float alpha = solid + (1 - solid) * shadow * shadow;
                var color = Vector3.Lerp(ink, colors[i], cover[i]) * (alpha > 0 ? solid / alpha : 0);
                var light = Vector3.Min(glow[i] * 2.1f, new(0.85f));
                float brightness = MathF.Max(light.X, MathF.Max(light.Y, light.Z)) * (1 - 0.72f * cover[i]);
                if (brightness > 0.004f)
                {
                    // The glow covers the outline and the shadow, but is only faint on the object itself.
                    float combinedAlpha = brightness + (1 - brightness) * alpha;
                    color = (light / MathF.Max(light.X, MathF.Max(light.Y, light.Z)) * brightness + color * (alpha * (1 - brightness))) / combinedAlpha;
                    alpha = combinedAlpha;
                }
                (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (Byte(color.X), Byte(color.Y), Byte(color.Z), Byte(alpha));
            }
        return pixels;

        static byte Byte(float value) => (byte)Math.Clamp(value * 255 + 0.5f, 0, 255);
    }

    /// <summary>
    /// Calculates the distance from each pixel to the edge of the object. Each pixel takes the shortest distance over its neighbors, in one pass down and one
    /// pass up.
    /// </summary>
    private void MeasureDistance()
    {
        const float maxDistance = 1e6f, diagonal = 1.4142f;
        for (int i = 0; i < cover.Length; i++)
            distance[i] = cover[i] > 0 ? MathF.Max(0, 0.5f - cover[i]) : maxDistance;
        for (int y = 0; y < size; y++)
        {
            for (int x = 0; x < size; x++)
                distance[y * size + x] = Nearest(x, y, -1);
            for (int x = size - 2; x >= 0; x--)
                distance[y * size + x] = MathF.Min(distance[y * size + x], distance[y * size + x + 1] + 1);
        }
        for (int y = size - 1; y >= 0; y--)
        {
            for (int x = size - 1; x >= 0; x--)
                distance[y * size + x] = Nearest(x, y, 1);
            for (int x = 1; x < size; x++)
                distance[y * size + x] = MathF.Min(distance[y * size + x], distance[y * size + x - 1] + 1);
        }

        float Nearest(int x, int y, int direction)
        {
            float best = MathF.Min(At(x, y), At(x + direction, y) + 1);
            best = MathF.Min(best, At(x, y + direction) + 1);
            return MathF.Min(best, MathF.Min(At(x - 1, y + direction), At(x + 1, y + direction)) + diagonal);
        }

        float At(int x, int y) => (uint)x < size && (uint)y < size ? distance[y * size + x] : maxDistance;
    }

    private void Blur(Vector3[] picture, int radius)
    {
        if (Array.TrueForAll(picture, static p => p == Vector3.Zero))
            return;
        for (int pass = 0; pass < 3; pass++)
        {
            Average(picture, buffer, 1, size, radius);
            Average(buffer, picture, size, 1, radius);
        }
    }

    /// <summary>Calculates the average of each pixel's neighbors along rows or columns.</summary>
    private void Average(Vector3[] from, Vector3[] to, int step, int line, int radius)
    {
        float share = 1f / (2 * radius + 1);
        for (int row = 0; row < size; row++)
        {
            int start = row * line;
            var sum = Vector3.Zero;
            for (int i = 0; i < Math.Min(radius, size); i++)
                sum += from[start + i * step];
            for (int i = 0; i < size; i++)
            {
                if (i + radius < size)
                    sum += from[start + (i + radius) * step];
                if (i - radius - 1 >= 0)
                    sum -= from[start + (i - radius - 1) * step];
                to[start + i * step] = Vector3.Max(Vector3.Zero, sum * share);
            }
        }
    }
}
