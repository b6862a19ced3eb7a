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

/// <summary>One texture for everything that is baked: panels, icons and letters. Full = it starts anew; larger if that happens soon again.</summary>
internal static unsafe class PictureAtlas
{
    /// <summary>From 16 to 64 MB. A small window begins with the first, and may never need the last.</summary>
    private static readonly (int Width, int Height)[] sizes = [(2048, 2048), (4096, 2048), (4096, 4096)];

    /// <summary>Milliseconds. What fills it more slowly was shown one after the other: painting anew what is still seen takes less than a frame.</summary>
    private const int SoonFull = 10_000;

    private static int step;
    private static long begun;

    private static int Across => sizes[step].Width;

    private static int Down => sizes[step].Height;

    /// <summary>How far down it is taken, from left to right: big panels and letters share it without gaps.</summary>
    private static readonly List<(int X, int Y, int Width)> skyline = [(0, 0, Across)];
    private static readonly List<(Task<SKBitmap> Painted, int X, int Y)> coming = [];
    private static uint texture;
    private static bool isTooSmall, isOutdated;

    /// <summary>Counts up when everything baked before is gone.</summary>
    public static int Generation { get; private set; }

    public static uint Texture
    {
        get
        {
            if (texture == 0)
            {
                texture = Rlgl.LoadTexture(null, Across, Down, PixelFormat.UncompressedR8G8B8A8, 1);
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
        isTooSmall |= !FitsWindow;
        width = Math.Clamp(width, 1, Across / 2);
        height = Math.Clamp(height, 1, Down / 2);
        var (x, y) = Place(width + 2, height + 2);
        coming.Add((Task.Run(() => Paint(width, height, paint)), x, y));
        return new()
        {
            Uv = new Vector4(x + 1, y + 1, x + 1 + width, y + 1 + height) / new Vector4(Across, Down, Across, Down),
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

    private static bool FitsWindow => Screen.Width <= Across / 2 && Screen.Height <= Down / 2;

    /// <summary>Another scene shows other things: what only the last one needed makes room.</summary>
    public static void Outdate() => isOutdated = true;

    /// <summary>Between two frames, when nothing refers to it any more.</summary>
    public static void Renew()
    {
        bool grows = isTooSmall && step < sizes.Length - 1;
        if (!grows && !isOutdated)
            return;
        isOutdated = isTooSmall = false;
        Finish();
        if (grows)
        {
            do
                step++;
            while (!FitsWindow && step < sizes.Length - 1);
            if (texture != 0)
                Rlgl.UnloadTexture(texture);
            texture = 0;
        }
        Clear();
    }

    public static void Clear()
    {
        Finish();
        UiBatch.Flush();
        skyline.Clear();
        skyline.Add((0, 0, Across));
        begun = Environment.TickCount64;
        Generation++;
    }

    private static (int X, int Y) Place(int width, int height)
    {
        int best = FindPlace(width, height, out int y);
        if (best < 0)
        {
            isTooSmall |= Environment.TickCount64 - begun < SoonFull;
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
        y = Down;
        for (int i = 0; i < skyline.Count && skyline[i].X + width <= Across; i++)
        {
            int depth = 0;
            for (int j = i; j < skyline.Count && skyline[j].X < skyline[i].X + width; j++)
                depth = Math.Max(depth, skyline[j].Y);
            if (depth + height <= Down && depth < y)
                (best, y) = (i, depth);
        }
        return best;
    }
}
