namespace Engine.Tests;

public sealed class Berry : DataAsset
{
    public float sweetness;
    public Layer growsOn;
    public Dictionary<Layer, int> amounts = [];
}

public class DataTests
{
    [Theory]
    [InlineData("{ \"sweetnes\": 2 }", "sweetness")]
    [InlineData("{ \"growsOn\": \"Enemmy\" }", "Enemy")]
    [InlineData("{ \"amounts\": { \"Playr\": 2 } }", "Player")]
    [InlineData("{ \"sweetness\": 2, \"growsOn\": \"Enemy\", \"amounts\": { \"Player\": 2 } }", null)]
    public void A_misspelt_word_is_said_with_the_nearest_right_one(string json, string? meant)
    {
        Log.Clear();
        Assert.Equal(meant is null, Data.Read<Berry>(json, "data/berry/Blackberry.json") is not null);

        if (meant is null)
            Assert.Empty(Log.Entries);
        else
            Assert.EndsWith($"Did you mean `{meant}`?", Assert.Single(Log.Entries).Text);
    }
}
