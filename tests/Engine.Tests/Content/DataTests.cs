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
    public void Misspelled_names_are_reported_with_a_suggestion(string json, string? suggestion)
    {
        Log.Clear();
        Assert.Equal(suggestion is null, Data.Read<Berry>(json, "data/berry/Blackberry.json") is not null);

        if (suggestion is null)
            Assert.Empty(Log.Entries);
        else
            Assert.EndsWith($"Did you mean `{suggestion}`?", Assert.Single(Log.Entries).Text);
    }
}
