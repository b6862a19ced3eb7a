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

/// <summary>One texture for everything that is baked: panels, icons and letters. Full = it starts anew.</summary>
internal static unsafe class PictureAtlas
{
    private const int Size = 4096;
    private static readonly List<(int Y, int Height, int Used)> shelves = [];
    private static readonly List<(Task<SKBitmap> Painted, int X, int Y)> coming = [];
    private static uint texture;
    private static int top;

    /// <summary>Counts up when everything baked before is gone.</summary>
    public static int Generation { get; private set; }

    public static uint Texture
    {
        get
        {
            if (texture == 0)
            {
                texture = Rlgl.LoadTexture(null, Size, Size, PixelFormat.UncompressedR8G8B8A8, 1);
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
        width = Math.Clamp(width, 1, Size / 2);
        height = Math.Clamp(height, 1, Size / 2);
        var (x, y) = Place(width + 2, height + 2);
        coming.Add((Task.Run(() => Paint(width, height, paint)), x, y));
        return new()
        {
            Uv = new Vector4(x + 1, y + 1, x + 1 + width, y + 1 + height) / Size,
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

    public static void Clear()
    {
        Finish();
        UiBatch.Flush();
        shelves.Clear();
        top = 0;
        Generation++;
    }

    private static (int X, int Y) Place(int width, int height)
    {
        int best = -1;
        for (int i = 0; i < shelves.Count; i++)
            if (shelves[i].Height >= height && shelves[i].Height <= height + 4 + height / 8 && shelves[i].Used + width <= Size)
            {
                best = i;
                break;
            }
        if (best < 0)
        {
            int shelfHeight = Math.Min(Size, (height + 3) / 4 * 4);
            if (top + shelfHeight > Size)
                Clear();
            shelves.Add((top, shelfHeight, 0));
            top += shelfHeight;
            best = shelves.Count - 1;
        }
        var shelf = shelves[best];
        shelves[best] = shelf with { Used = shelf.Used + width };
        return (shelf.Used, shelf.Y);
    }
}
