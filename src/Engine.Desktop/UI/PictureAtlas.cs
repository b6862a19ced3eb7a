using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>A baked picture: its position in the atlas, and its offset from the object it was painted for.</summary>
internal sealed class Region
{
    /// <summary>Left, top, right and bottom edge in the texture, from 0 to 1.</summary>
    public Vector4 Uv;
    public int Width, Height;

    /// <summary>Offset in pixels from the origin of the painted object to the region's upper left corner. Y points down.</summary>
    public Vector2 Offset;

    /// <summary>
    /// Distance in pixels of the stretchable middle from the left and right edges, and from the upper and lower edges. 0 if the region
    /// isn't sliced.
    /// </summary>
    public float SliceX, SliceY;

    /// <summary>Whether the picture has its own colors and must not be tinted with the text color.</summary>
    public bool IsColored;
}

/// <summary>
/// A texture that contains all baked panels, icons and letters. When it is full, it is cleared. If it fills up quickly, it is also
/// enlarged.
/// </summary>
internal static unsafe class PictureAtlas
{
    /// <summary>Sizes of the texture, which take 16 to 64 MB. A small window starts with the first one and may never need the last.</summary>
    private static readonly (int Width, int Height)[] sizes = [(2048, 2048), (4096, 2048), (4096, 4096)];

    /// <summary>
    /// An atlas that fills up within this time (in milliseconds) is too small. If it takes longer, its pictures were shown one after the
    /// other, and painting the visible ones again takes less than a frame.
    /// </summary>
    private const int TooSmallMilliseconds = 10_000;

    private static int sizeIndex;
    private static long startedAt;

    private static int Across => sizes[sizeIndex].Width;

    private static int Down => sizes[sizeIndex].Height;

    /// <summary>Used height of each section of the texture, from left to right. Pictures of any size can be added below with few gaps.</summary>
    private static readonly List<(int X, int Y, int Width)> skyline = [(0, 0, Across)];
    private static readonly List<(Task<SKBitmap> Painted, int X, int Y)> pending = [];
    private static uint texture;
    private static bool isTooSmall, isOutdated;

    /// <summary>Incremented when the atlas is cleared, which makes all earlier regions invalid.</summary>
    public static int Generation { get; private set; }

    public static uint Texture
    {
        get
        {
            if (texture == 0)
            {
                texture = Rlgl.LoadTexture(null, Across, Down, PixelFormat.UncompressedR8G8B8A8, 1);
                Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
                Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
            }
            return texture;
        }
    }

    /// <summary>Reserves space for a picture, which other threads paint while the frame continues.</summary>
    /// <param name="paint">Paints the picture. Called once, on another thread.</param>
    public static Region Bake(int width, int height, Vector2 offset, Action<SKCanvas> paint)
    {
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        // The atlas needs space for a picture as large as the window. Larger pictures are painted smaller, and stretched when they are drawn.
        isTooSmall |= !FitsWindow;
        int columns = Math.Min(width, Across - 2), rows = Math.Min(height, Down / 2);
        var (x, y) = Place(columns + 2, rows + 2);
        pending.Add((Task.Run(() => Paint(columns, rows, new((float)columns / width, (float)rows / height), paint)), x, y));
        return new()
        {
            Uv = new Vector4(x + 1, y + 1, x + 1 + columns, y + 1 + rows) / new Vector4(Across, Down, Across, Down),
            Width = width,
            Height = height,
            Offset = offset,
        };
    }

    private static SKBitmap Paint(int width, int height, Vector2 scale, Action<SKCanvas> paint)
    {
        // An empty rim keeps neighboring pictures from bleeding in.
        var bitmap = new SKBitmap(new SKImageInfo(width + 2, height + 2, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Translate(1, 1);
        canvas.ClipRect(new(0, 0, width, height));
        canvas.Scale(scale.X, scale.Y);
        paint(canvas);
        return bitmap;
    }

    /// <summary>Waits for pictures that are still being painted, and copies them to the texture. Call this before drawing with it.</summary>
    public static void Finish()
    {
        foreach (var (painted, x, y) in pending)
        {
            using var bitmap = painted.Result;
            Rlgl.UpdateTexture(Texture, x, y, bitmap.Width, bitmap.Height, PixelFormat.UncompressedR8G8B8A8, (void*)bitmap.GetPixels());
        }
        pending.Clear();
    }

    private static bool FitsWindow => Screen.Width <= Across / 2 && Screen.Height <= Down / 2;

    /// <summary>Marks the atlas to be cleared, because a new scene shows other pictures.</summary>
    public static void Outdate() => isOutdated = true;

    /// <summary>Clears or enlarges the atlas if necessary. Call this only when everything that uses its pictures has been drawn.</summary>
    public static void Renew()
    {
        bool grows = isTooSmall && sizeIndex < sizes.Length - 1;
        if (!grows && !isOutdated)
            return;
        isOutdated = isTooSmall = false;
        Finish();
        if (grows)
        {
            do
                sizeIndex++;
            while (!FitsWindow && sizeIndex < sizes.Length - 1);
            if (texture != 0)
                Rlgl.UnloadTexture(texture);
            texture = 0;
        }
        Clear();
    }

    private static void Clear()
    {
        Finish();
        UiBatch.Flush();
        skyline.Clear();
        skyline.Add((0, 0, Across));
        startedAt = Environment.TickCount64;
        Generation++;
    }

    private static (int X, int Y) Place(int width, int height)
    {
        int best = FindPlace(width, height, out int y);
        if (best < 0)
        {
            isTooSmall |= Environment.TickCount64 - startedAt < TooSmallMilliseconds;
            Clear();
            best = FindPlace(width, height, out y);
        }
        int x = skyline[best].X, right = x + width;
        skyline.Insert(best, (x, y + height, width));
        for (int next = best + 1; next < skyline.Count && skyline[next].X < right;)
        {
            var (from, depth, segmentWidth) = skyline[next];
            if (from + segmentWidth <= right)
                skyline.RemoveAt(next);
            else
                skyline[next] = (right, depth, from + segmentWidth - right);
        }
        return (x, y);
    }

    /// <summary>Returns the index of the skyline segment where the picture ends highest up, or -1 if there is no space.</summary>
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
            {
                best = i;
                y = depth;
            }
        }
        return best;
    }
}
