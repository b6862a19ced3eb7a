namespace Engine.Tests.Storage;

public class PngTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Images_survive_saving_as_PNG_and_damaged_files_are_rejected(bool isGray)
    {
        var picture = new Texture(5, 3, isGray);
        new Random(1).NextBytes(picture.Pixels);
        byte[] file = Png.Write(picture);
        var back = Png.Read(file)!;
        Assert.Equal((5, 3, isGray), (back.Width, back.Height, back.IsGray));
        Assert.Equal(picture.Pixels, back.Pixels);
        Assert.Null(Png.Read(file[..(file.Length / 2)]));
        Assert.Null(Png.Read([1, 2, 3]));
        // Damages the header of the compressed pixels, then the length of the file's first chunk.
        file[42] = 0xBB;
        Assert.Null(Png.Read(file));
        file[11] = 9;
        Assert.Null(Png.Read(file));
    }

    [Fact]
    public void PNG_files_with_all_row_filters_can_be_read()
    {
        // 4 x 5 RGB pixels with a different filter in each row, saved by another program.
        byte[] file = Convert.FromBase64String(Filtered);
        var read = Png.Read(file)!;
        for (int y = 0; y < 5; y++)
            for (int x = 0; x < 4; x++)
                Assert.Equal([(byte)(x * 50), (byte)(y * 40), (byte)(x * y * 10), 255], read.Pixels.AsSpan(((4 - y) * 4 + x) * 4, 4).ToArray());
    }

    private const string Filtered = "iVBORw0KGgoAAAANSUhEUgAAAAQAAAAFCAIAAADtz9qMAAAAO0lEQVR4nCXJqQ3AQAwAwcmDjE1MDhunkhSRmlJv7hRpyWjh4uFl0xPxt0/o0KnH4VaZlVU5znUEyfgAnvcEdeZfVB4AAAAASUVORK5CYII=";
}
