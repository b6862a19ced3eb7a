using System.Collections.Concurrent;
using SkiaSharp;

namespace Engine.Desktop;

// Pictures of models. Only a few of them are added to the atlas per frame.
internal static partial class Painter
{
    /// <summary>Maximum number of model pictures that are added to the atlas in a frame.</summary>
    private const int MaxModelPictures = 4;

    /// <summary>The most recently baked size of each picture.</summary>
    private static readonly Dictionary<Sprite, Region> latest = [];

    /// <summary>Copies of small pictures. Without them, pictures would flicker if the atlas is cleared in the middle of a fight.</summary>
    private static readonly ConcurrentDictionary<Sprite, SKImage> cache = [];

    private const int MaxKeptSize = 80, MaxKept = 150;

    /// <summary>
    /// The lantern is on every loading screen. Its pixels are always kept, because a loading screen may freeze immediately and would then
    /// lack the picture.
    /// </summary>
    private const string Lantern = "HandLantern";

    private static byte[]? lantern;

    /// <summary>
    /// Pixels of the most recent large pictures. This reference keeps them in memory: the atlas is cleared during loading, and pictures on
    /// the loading screen would flicker if they had to be read from disk again.
    /// </summary>
    private static readonly byte[]?[] held = new byte[]?[8];

    private static int heldCount;
    private static int baked;
    private static bool isMissing;

    /// <summary>Whether the last frame lacked pictures of models that are still being painted.</summary>
    public static bool IsWaiting { get; private set; }

    public static void EndFrame()
    {
        IsWaiting = isMissing;
        isMissing = false;
        baked = 0;
    }

    /// <summary>
    /// Returns the picture of a model. Until it has been painted in this size, returns it in another size, or an empty picture.
    /// </summary>
    private static Region ModelPicture(Sprite sprite, string model, int size)
    {
        if (cache.TryGetValue(sprite, out var small) && small.Width == size)
            return latest[sprite] = icons[(sprite, size)] = Store(PictureAtlas.Bake(
                size, size, default, canvas => canvas.DrawImage(small, 0, 0, SKSamplingOptions.Default)));
        if ((model == Lantern ? lantern ??= ModelPictures.Get(model) : baked < MaxModelPictures ? ModelPictures.Get(model) : null) is { } pixels)
        {
            baked++;
            if (size > MaxKeptSize)
                held[heldCount++ % held.Length] = pixels;
            return latest[sprite] = icons[(sprite, size)] = BakeModelPicture(sprite, pixels, size);
        }
        isMissing = true;
        return latest.GetValueOrDefault(sprite) ?? (nothing ??= Store(PictureAtlas.Bake(4, 4, default, static _ => { })));
    }

    private static unsafe Region BakeModelPicture(Sprite sprite, byte[] pixels, int size)
    {
        fixed (byte* data = pixels)
        {
            var whole = SKImage.FromPixelCopy(new SKImageInfo(ModelPictures.Size, ModelPictures.Size, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)data);
            return Store(PictureAtlas.Bake(size, size, default, canvas =>
            {
                using (whole)
                {
                    using var picture = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
                    using (var painter = new SKCanvas(picture))
                    {
                        painter.Clear(SKColors.Transparent);
                        painter.DrawImage(whole, new SKRect(0, 0, size, size), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
                    }
                    var fitting = SKImage.FromBitmap(picture);
                    canvas.DrawImage(fitting, 0, 0, SKSamplingOptions.Default);
                    if (size > MaxKeptSize)
                    {
                        fitting.Dispose();
                        return;
                    }
                    if (cache.Count >= MaxKept)
                        cache.Clear();
                    cache[sprite] = fitting;
                }
            }));
        }
    }
}
