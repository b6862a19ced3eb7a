using Newtonsoft.Json;

namespace Game.Tests;

public class SaveRecordTests
{
    /// <summary>Lines are broken for the reader; the save itself is one line.</summary>
    private static string FullSave => string.Concat(File.ReadLines(Path.Combine(AppContext.BaseDirectory, "Online", "save.txt")));

    [Fact]
    public void A_save_is_written_as_it_was_read()
    {
        var save = Read(FullSave);

        Assert.Equal(FullSave, JsonConvert.SerializeObject(save, SaveManager.jsonSettings));

        // The same once more with the texts that items keep, and without an entry in the middle of a map.
        save.playerWorldData.CollectedShrines.Remove("s2");
        save.playerWorldData.CollectedShrines["s3"] = ShrineType.Power;
        Assert.Equal(
            FullSave.Replace("""{"s2":0,"s1":1}""", """{"s1":1,"s3":0}"""), JsonConvert.SerializeObject(save, SaveManager.jsonSettings));
    }

    [Fact]
    public void Keys_that_an_older_save_lacks_keep_their_first_value_and_unknown_ones_are_skipped()
    {
        var save = Read("""
            {"playerProgressData":{"level":3,"currencyData":{"Gold":5,"Doubloon":6},"laterFeature":[1]},
             "playerWorldData":{"lastPosition":[1,2,3]},"playerAccountData":{"shopData":{"signinTrackers":{"monthly":{"isPremium":true}}}}}
            """);

        Assert.Equal(-1, save.playerProgressData.bossTowerData.highestCompletedLevel.Value);
        Assert.Null(save.playerProgressData.tutorialProgressData);
        Assert.Equal([CurrencyType.Gold], save.playerProgressData.currencyData.Keys);
        Assert.Equal([1, 2, 3], save.playerWorldData.lastPosition);
        Assert.Equal(30, save.playerAccountData.shopData.signinTrackers.monthly.intervalDays);
        Assert.Null(save.playerAccountData.isTestAccount);
        Assert.Equal(Device.GameVersion, save.gameVersion);
    }

    [Theory]
    [InlineData("""{"playerProgressData":{"statistics":{"Dances":1}}}""")]
    [InlineData("""{"playerProgressData":{"mountData":{"mountProgress":{"Goat":{"level":1,"rank":"Shiny"}}}}}""")]
    [InlineData("""{"playerProgressData":{"inventoryData":[{"itemGrade":"Shiny"}]}}""")]
    [InlineData("""{"playerProgressData":[]}""")]
    public void A_damaged_save_is_refused_as_a_whole(string text) => Assert.ThrowsAny<JsonException>(() => Read(text));

    private static SaveManager.CombinedPlayerSaveData Read(string text) =>
        JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(text, SaveManager.jsonSettings)!;
}
