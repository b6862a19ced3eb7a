using System.Numerics;

namespace Game;

/// <summary>Not used by the game: scrolls a repeating image.</summary>
public sealed class ImageScroller : Component
{
    /// <summary>Distance per second, as a multiple of the image's width and height.</summary>
    public Vector2 scrollSpeed;
    private Image image = null!;

    protected override void FirstFrame() => image = Get<Image>()!;

    protected override void Frame() => image.Part += new Vector4(scrollSpeed * Time.Step, 0, 0);
}
