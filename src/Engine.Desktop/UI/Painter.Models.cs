using System.Collections.Concurrent;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>Pictures of models, brought into the atlas a few a frame.</summary>
internal static partial class Painter
{
    /// <summary>Pictures of models that go into the atlas in one frame.</summary>
    private const int MostModelPictures = 4;

    /// <summary>The last size of each that was baked.</summary>
    private static readonly Dictionary<Sprite, Region> latest = [];

    /// <summary>Small ones as they were shown last: when the atlas begins anew in the middle of a fight, what stands beside it must not blink.</summary>
    private static readonly ConcurrentDictionary<Sprite, SKImage> kept = [];

    private const int LargestKept = 80, MostKept = 150;

    /// <summary>It hangs on every loading screen, which may stand still at once: its pixels are never given up, or it would begin without it.</summary>
    private const string Lantern = "HandLantern";

    private static byte[]? lantern;

    /// <summary>The last large ones: the atlas begins anew under a loading screen, and what stands on it must not blink while its pixels come back.</summary>
    private static readonly byte[]?[] held = new byte[]?[8];

    private static int holds;
    private static int baked;
    private static bool isMissing;

    /// <summary>Whether the last frame lacked pictures of models that will come.</summary>
    public static bool IsWaiting { get; private set; }

    public static void EndFrame() => (IsWaiting, isMissing, baked) = (isMissing, false, 0);

    /// <summary>Nothing until the picture is painted; then the size that is there, until there is time for this one.</summary>
    private static Region ModelPicture(Sprite sprite, string model, int size)
    {
        if (kept.TryGetValue(sprite, out var small) && small.Width == size)
            return latest[sprite] = icons[(sprite, size)] = Store(PictureAtlas.Bake(
                size, size, default, canvas => canvas.DrawImage(small, 0, 0, SKSamplingOptions.Default)));
        if ((model == Lantern ? lantern ??= ModelPictures.Get(model) : baked < MostModelPictures ? ModelPictures.Get(model) : null) is { } pixels)
        {
            baked++;
            if (size > LargestKept)
                held[holds++ % held.Length] = pixels;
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
                    if (size > LargestKept)
                    {
                        fitting.Dispose();
                        return;
                    }
                    if (kept.Count >= MostKept)
                        kept.Clear();
                    kept[sprite] = fitting;
                }
            }));
        }
    }
}
