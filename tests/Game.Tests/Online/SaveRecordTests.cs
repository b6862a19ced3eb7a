using Newtonsoft.Json;

namespace Game.Tests;

public class SaveRecordTests
{
    /// <summary>The content of save.txt without its line breaks, which only make the file readable.</summary>
    private static string FullSave => string.Concat(File.ReadLines(Path.Combine(AppContext.BaseDirectory, "Online", "save.txt")));

    [Fact]
    public void Save_is_written_exactly_as_it_was_read()
    {
        var save = Read(FullSave);

        Assert.Equal(FullSave, JsonConvert.SerializeObject(save, SaveManager.jsonSettings));

        // Write the save again. Items reuse their cached text now, and the first entry of a dictionary has been removed.
        save.playerWorldData.CollectedShrines.Remove("s2");
        save.playerWorldData.CollectedShrines["s3"] = ShrineType.Power;
        Assert.Equal(
            FullSave.Replace("""{"s2":0,"s1":1}""", """{"s1":1,"s3":0}"""), JsonConvert.SerializeObject(save, SaveManager.jsonSettings));
    }

    [Fact]
    public void Missing_keys_get_default_values_and_unknown_keys_are_skipped()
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
    public void Save_with_invalid_data_is_rejected_completely(string text) => Assert.ThrowsAny<JsonException>(() => Read(text));

    private static SaveManager.CombinedPlayerSaveData Read(string text) =>
        JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(text, SaveManager.jsonSettings)!;
}
