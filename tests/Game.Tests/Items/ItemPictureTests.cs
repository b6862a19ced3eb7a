namespace Game.Tests;

public class ItemPictureTests
{
    [Fact]
    public async Task Every_item_has_a_picture_painted_from_its_model()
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
    public async Task A_picture_waits_for_a_slow_frame()
    {
        byte[]? pixels = null;
        // The painters may still have much to do for others who asked before.
        for (var patience = System.Diagnostics.Stopwatch.StartNew(); pixels is null && patience.Elapsed.TotalSeconds < 30;)
        {
            pixels = ModelPictures.Get("Gold");
            await Task.Delay(100);
            GC.Collect();
        }
        Assert.NotNull(pixels);
    }
}
