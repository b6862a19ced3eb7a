using System.Globalization;
using Newtonsoft.Json;

namespace Engine.Tests;

public class TextTests
{
    private static readonly TextSettings settings = new(40, FontWeight.Bold);

    [Theory]
    [InlineData("Hero", "Hero")]
    [InlineData("<color=red>He<b>ro</b></color>", "Hero")]
    [InlineData("<color=#FF8800>He<size=20>ro", "Hero")]
    [InlineData("He</color>ro</b>", "Hero")]
    [InlineData("3 < 4 and <unknown>x</unknown>", "3 < 4 and <unknown>x</unknown>")]
    [InlineData("<color=nocolour>x", "<color=nocolour>x")]
    [InlineData("<sprite name=\"heroPower\"> 12<br>a", "* 12\na")]
    [InlineData("<sprite index=4 color=#FFFFFF><sprite name=statIcon>", "**")]
    public void Known_tags_are_applied_and_unknown_ones_stay_visible(string text, string visible)
    {
        Assert.Equal(visible, VisibleText(text));
        Assert.Equal(visible.Replace("*", ""), RichText.Strip(text));
        Assert.Equal(text, VisibleText(RichText.Literal(text)));
    }

    [Fact]
    public void Arrows_are_replaced_except_in_texts_of_players()
    {
        Assert.Equal("2 › 3", VisibleText("2 -> 3"));
        Assert.Equal("2 -> 3", VisibleText(RichText.Literal("2 -> 3")));
    }

    [Fact]
    public void Text_wraps_only_below_its_measured_width()
    {
        float before = 0;
        for (int length = 1; length <= 12; length++)
        {
            float width = Arrange("Wanderers 12"[..length], settings with { Wrap = true }).Size.X;
            Assert.True(width >= before);
            before = width;
        }
        Assert.Equal(before, Arrange("Wanderers <color=red>12</color>", settings).Size.X, 0.001f);
        Assert.Equal(1, Arrange("Wanderers 12", settings with { Wrap = true }, before).LineCount);
        Assert.Equal(2, Arrange("Wanderers 12", settings with { Wrap = true }, before - 1).LineCount);

        // The picture wraps to the next line together with its number.
        const string price = "For <sprite name=Gold> 12";
        var broken = Arrange(price, settings with { Wrap = true }, Arrange(price, settings).Size.X - 1);
        Assert.True(broken.Glyphs[4].Y < broken.Glyphs[0].Y);

        var cut = Arrange("Wanderers 12", settings with { Overflow = TextOverflow.Dots }, 150);
        Assert.EndsWith("…", VisibleText(cut));
        Assert.InRange(cut.Size.X, 80, 150);
    }

    [Fact]
    public void Culture_changes_numbers_in_texts_but_not_keys_or_data()
    {
        var before = TextCulture.Current;
        try
        {
            StringTables.Reload();
            StringTables.Add(
                "Shop", "English",
                """{ "price_1": "{0:N1} for {1:P0}", "gems": "{0} {0:plural:gem|gems}", "raw": "{{power}} {0}", "rank": "{0}{0:place:st|nd|rd|th}" }""");
            TextCulture.Current = TextCulture.Fixed;
            Assert.Equal(
                "1st 2nd 3rd 4th 11th 12th 21st 103rd 113th",
                string.Join(' ', new[] { 1, 2, 3, 4, 11, 12, 21, 103, 113 }.Select(static place => StringTables.Get("Shop", "rank", place))));
            Assert.Equal("1,234.5 for 37%", StringTables.Get("Shop", "price_1", 1234.5, 0.37));

            TextCulture.Current = CultureInfo.GetCultureInfo("de-DE");
            Assert.StartsWith("1.234,5 for", StringTables.Get("Shop", "price_1", 1234.5, 0.37));
            Assert.Equal("[1234.5]", JsonConvert.SerializeObject(new[] { 1234.5 }));
            Assert.Equal(0.5f, Theme.Current.Color("white/0.5").A);

            Assert.Equal("1 gem, 2 gems", $"{StringTables.Get("Shop", "gems", 1)}, {StringTables.Get("Shop", "gems", 2L)}");
            Assert.Equal("{{power}} {0}", StringTables.Get("Shop", "raw"));
            Assert.Equal("missing", StringTables.Get("Shop", "missing"));
            Assert.Throws<FormatException>(() => StringTables.Get("Shop", "price_1", 1));
        }
        finally
        {
            TextCulture.Current = before;
            StringTables.Reload();
        }
    }

    [Theory]
    [InlineData("English", "1 0 2 1.5", "0 1 1 1")]
    [InlineData("French", "0 1 1.5 2", "0 0 0 1")]
    [InlineData("Russian", "1 3 5 11 12 21 22 111", "0 1 2 2 2 0 1 2")]
    [InlineData("Polish", "1 2 5 12 21 22", "0 1 2 2 2 1")]
    [InlineData("Arabic", "0 1 2 3 11 100 103", "0 1 2 3 4 5 3")]
    [InlineData("Japanese", "1 2", "0 0")]
    public void Plural_forms_follow_the_rules_of_each_language(string language, string numbers, string forms) =>
        Assert.Equal(
            forms, string.Join(' ', numbers.Split(' ').Select(number => PluralRules.FormOf(language, double.Parse(number, CultureInfo.InvariantCulture)))));

    [Fact]
    public void Untranslated_text_uses_English_plurals_and_the_test_language_alters_all_texts()
    {
        string before = StringTables.Language;
        try
        {
            StringTables.Add("Shop", "English", """{ "gems": "{0} {0:plural:gem|gems}", "sale": "Every <color=red>sale</color> for {0}" }""");
            StringTables.Add("Shop", "Russian", """{ "coins": "{0} {0:plural:монета|монеты|монет}" }""");
            StringTables.Language = "Russian";
            Assert.Equal(
                "5 gems, 21 монета, 5 монет",
                $"{StringTables.Get("Shop", "gems", 5)}, {StringTables.Get("Shop", "coins", 21)}, {StringTables.Get("Shop", "coins", 5)}");
            StringTables.Language = StringTables.TestLanguage;
            Assert.Equal("Évéérý <color=red>šååléé</color> föör 5", StringTables.Get("Shop", "sale", 5));
            Assert.Equal("1 géém, 5 géémš", $"{StringTables.Get("Shop", "gems", 1)}, {StringTables.Get("Shop", "gems", 5)}");
        }
        finally
        {
            StringTables.Language = before;
            StringTables.Reload();
        }
    }

    /// <summary><c>visible</c> contains the characters in the order in which they appear from left to right.</summary>
    [Theory]
    [InlineData("abc אבג def", "abc גבא def")]
    [InlineData("אבג 12:30 (דה)!", "!(הד) 12:30 גבא")]
    [InlineData("אב: see you 3", "see you 3 :בא")]
    [InlineData("at 3 אב 20% גד.", "at 3 דג 20% בא.")]
    [InlineData("12\u066C345 / 6\u066B5\u066A", "12\u066C345 / 6\u066B5\u066A")]
    public void Text_runs_in_the_direction_of_its_script(string text, string visible) =>
        Assert.Equal(visible, string.Concat(Arrange(text, settings).Glyphs.OrderBy(static glyph => glyph.X).Select(static glyph => (char)glyph.Character)));

    /// <summary>Texts of other players can contain incomplete surrogate pairs and invisible formatting characters.</summary>
    [Fact]
    public void Invalid_characters_are_replaced_and_invisible_ones_are_skipped() =>
        Assert.Equal("a\uFFFD \uFFFDa ab 1\u00A0234", VisibleText("a\uD83C \uDF83a a\u200F\u2067b\u2069 1\u202F234"));

    private static TextLayout Arrange(string text, TextSettings style, float width = float.PositiveInfinity)
    {
        var layout = new TextLayout();
        layout.Arrange(text, style, new(width, float.PositiveInfinity));
        return layout;
    }

    /// <summary>Returns the visible characters, with * for each picture.</summary>
    private static string VisibleText(string text) => VisibleText(Arrange(text, settings));

    private static string VisibleText(TextLayout layout) =>
        string.Concat(layout.Glyphs.Select(g => g.Picture is not null ? "*" : char.ConvertFromUtf32(g.Character)));
}
