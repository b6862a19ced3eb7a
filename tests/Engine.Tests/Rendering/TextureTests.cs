namespace Engine.Tests.Rendering;

public class TextureTests
{
    [Fact]
    public void Textures_can_be_edited_scaled_and_shown_as_sprites()
    {
        // A white circle around the lower left corner, like a revealed part of the map.
        var mask = new Texture(64, 64, gray: true);
        mask.Shade((u, v, before) => MathF.Sqrt(u * u + v * v) < 0.25f ? Color.White : before);
        Assert.Equal((255, 0, 0), (mask.Pixels[0], mask.Pixels[63], mask.Pixels[^1]));

        var small = new Texture(8, 8);
        small.CopyFrom(mask);
        Assert.Equal(Color.White, small[0, 0]);
        Assert.Equal(0, small[7, 0].R);

        // Sprites store their rows from top to bottom, textures from bottom to top.
        var sprite = small.ToSprite();
        Assert.Equal(255, sprite.Pixels![7 * 8 * 4]);
        Assert.Equal(0, sprite.Pixels[0]);
        small.Fill(Color.Black);
        Assert.Same(sprite, small.ToSprite());
        Assert.Equal(0, sprite.Pixels[7 * 8 * 4]);
    }
}
