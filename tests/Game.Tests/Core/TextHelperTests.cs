namespace Game.Tests;

public sealed class TextHelperTests : IDisposable
{
    private readonly string language = StringTables.Language;

    public TextHelperTests()
    {
        TextCulture.Current = TextCulture.Fixed;
        StringTables.Add("Generic", "Test", """
            { "time_abbr_week": "w", "time_abbr_day": "d", "time_abbr_hour": "h", "time_abbr_minute": "m", "time_abbr_second": "s" }
            """);
        StringTables.Language = "Test";
    }

    public void Dispose() => StringTables.Language = language;

    [Theory]
    [InlineData(-5, "0s")]
    [InlineData(59, "59s")]
    [InlineData(125, "2m 5s")]
    [InlineData(3600, "1h 0m 0s")]
    [InlineData(90061, "1d 1h 1m")]
    [InlineData(604_800, "7d 0h 0m")]
    public void Durations_show_their_largest_units(int seconds, string expected) => Assert.Equal(expected, ST.FormatSeconds(seconds));

    [Theory]
    [InlineData(9_999, "9999")]
    [InlineData(12_345, "12.34k")]
    [InlineData(16_300, "16.3k")]
    [InlineData(5_419_999, "5.41m")]
    [InlineData(150_900_000, "150m")]
    [InlineData(16_300_000_000_000, "16.3t")]
    public void Large_numbers_are_truncated_and_not_rounded(long number, string expected) => Assert.Equal(expected, ST.FormatNumber(number));

    [Fact]
    public void Durations_can_include_weeks_and_omit_seconds()
    {
        Assert.Equal("1w 0d 0h", ST.FormatSeconds(604_800, includeWeek: true));
        Assert.Equal("2m", ST.FormatSeconds(125, includeSeconds: false));
    }

    [Fact]
    public void Enum_names_are_split_into_words() =>
        Assert.Equal("Special Item Descriptions", ST.ToFriendlyString(LocalizationTable.SpecialItemDescriptions));
}
