namespace Game.Tests;

public class ItemPictureTests
{
    [Fact]
    public async Task Every_item_has_an_icon_rendered_from_its_model()
    {
        var names = Data.All<ItemDatabase.ItemDatabaseEntry>().Select(i => i.presentationData.icon!.Name).ToList();
        Assert.All(names, name => Assert.StartsWith(ModelPictures.Prefix, name));
        foreach (string name in names)
        {
            byte[]? pixels;
            while ((pixels = ModelPictures.Get(name[ModelPictures.Prefix.Length..])) is null)
                await Task.Delay(5);
            Assert.True(pixels.Where((_, i) => i % 4 == 3).Average(alpha => alpha / 255.0) > 0.1, $"{name} is empty");
        }
    }

    [Fact]
    public async Task Rendered_picture_is_kept_until_a_slow_frame_fetches_it()
    {
        byte[]? pixels = null;
        // Pictures that other tests have requested may be rendered first.
        for (var stopwatch = System.Diagnostics.Stopwatch.StartNew(); pixels is null && stopwatch.Elapsed.TotalSeconds < 30;)
        {
            pixels = ModelPictures.Get("Gold");
            await Task.Delay(100);
            GC.Collect();
        }
        Assert.NotNull(pixels);
    }
}
