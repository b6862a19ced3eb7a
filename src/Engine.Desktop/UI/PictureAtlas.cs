using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>A baked picture: its spot in the atlas, and where it lies around the point or rectangle it was painted for.</summary>
internal sealed class Region
{
    /// <summary>Left, top, right, bottom in the texture.</summary>
    public Vector4 Uv;
    public int Width, Height;

    /// <summary>From the painted thing's origin to the region's upper left corner, in pixels, y down.</summary>
    public Vector2 Offset;

    /// <summary>Distance of the stretched middle from the left and right, and from the upper and lower edge; 0 = not sliced.</summary>
    public float SliceX, SliceY;

    /// <summary>It has colours of its own, which the text's would spoil.</summary>
    public bool IsColored;
}

/// <summary>One texture for everything that is baked: panels, icons and letters. Full = it starts anew, larger if it can.</summary>
internal static unsafe class PictureAtlas
{
    private const int Largest = 4096;

    /// <summary>Enough for play in a small window, which saves 48 MB.</summary>
    private static int size = 2048;

    /// <summary>How far down it is taken, from left to right: big panels and letters share it without gaps.</summary>
    private static readonly List<(int X, int Y, int Width)> skyline = [(0, 0, size)];
    private static readonly List<(Task<SKBitmap> Painted, int X, int Y)> coming = [];
    private static uint texture;
    private static bool isTooSmall;

    /// <summary>Counts up when everything baked before is gone.</summary>
    public static int Generation { get; private set; }

    public static uint Texture
    {
        get
        {
            if (texture == 0)
            {
                texture = Rlgl.LoadTexture(null, size, size, PixelFormat.UncompressedR8G8B8A8, 1);
                const int MagFilter = 0x2800, MinFilter = 0x2801, Linear = 0x2601;
                Rlgl.TextureParameters(texture, MagFilter, Linear);
                Rlgl.TextureParameters(texture, MinFilter, Linear);
            }
            return texture;
        }
    }

    /// <summary>Gives a picture its spot. Other cores paint it, while the frame goes on to find out what else it needs.</summary>
    /// <param name="paint">Runs once, on another thread.</param>
    public static Region Bake(int width, int height, Vector2 offset, Action<SKCanvas> paint)
    {
        // What is larger than the window is soft light.
        isTooSmall |= MathF.Max(Screen.Width, Screen.Height) > size / 2;
        width = Math.Clamp(width, 1, size / 2);
        height = Math.Clamp(height, 1, size / 2);
        var (x, y) = Place(width + 2, height + 2);
        coming.Add((Task.Run(() => Paint(width, height, paint)), x, y));
        return new()
        {
            Uv = new Vector4(x + 1, y + 1, x + 1 + width, y + 1 + height) / size,
            Width = width,
            Height = height,
            Offset = offset,
        };
    }

    private static SKBitmap Paint(int width, int height, Action<SKCanvas> paint)
    {
        // An empty rim keeps neighbours from bleeding in.
        var bitmap = new SKBitmap(new SKImageInfo(width + 2, height + 2, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Translate(1, 1);
        canvas.ClipRect(new(0, 0, width, height));
        paint(canvas);
        return bitmap;
    }

    /// <summary>Waits for what is being painted and brings it to its spot: before anything is drawn with it.</summary>
    public static void Finish()
    {
        foreach (var (painted, x, y) in coming)
        {
            using var bitmap = painted.Result;
            Rlgl.UpdateTexture(Texture, x, y, bitmap.Width, bitmap.Height, PixelFormat.UncompressedR8G8B8A8, (void*)bitmap.GetPixels());
        }
        coming.Clear();
    }

    /// <summary>Between two frames, when nothing refers to it any more.</summary>
    public static void Grow()
    {
        if (!isTooSmall || size == Largest)
            return;
        size = Largest;
        Clear();
        if (texture != 0)
            Rlgl.UnloadTexture(texture);
        texture = 0;
    }

    public static void Clear()
    {
        Finish();
        UiBatch.Flush();
        skyline.Clear();
        skyline.Add((0, 0, size));
        Generation++;
    }

    private static (int X, int Y) Place(int width, int height)
    {
        int best = FindPlace(width, height, out int y);
        if (best < 0)
        {
            isTooSmall = true;
            Clear();
            best = FindPlace(width, height, out y);
        }
        int x = skyline[best].X, right = x + width;
        skyline.Insert(best, (x, y + height, width));
        for (int next = best + 1; next < skyline.Count && skyline[next].X < right;)
        {
            var (from, depth, reach) = skyline[next];
            if (from + reach <= right)
                skyline.RemoveAt(next);
            else
                skyline[next] = (right, depth, from + reach - right);
        }
        return (x, y);
    }

    /// <summary>Where the picture reaches down least, or -1.</summary>
    private static int FindPlace(int width, int height, out int y)
    {
        int best = -1;
        y = size;
        for (int i = 0; i < skyline.Count && skyline[i].X + width <= size; i++)
        {
            int depth = 0;
            for (int j = i; j < skyline.Count && skyline[j].X < skyline[i].X + width; j++)
                depth = Math.Max(depth, skyline[j].Y);
            if (depth + height <= size && depth < y)
                (best, y) = (i, depth);
        }
        return best;
    }
}
