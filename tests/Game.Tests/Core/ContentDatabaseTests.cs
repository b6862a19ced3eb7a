namespace Game.Tests;

public class ContentDatabaseTests
{
    public ContentDatabaseTests()
    {
        TestGame.Start();
        TextCulture.Current = TextCulture.Fixed;
    }

    [Fact]
    public void Every_currency_stat_and_item_has_data_and_a_name()
    {
        Log.Clear();
        var content = ST.ContentManager;
        var currencies = Data.Single<CurrencyDatabase>().AvailableCurrencies;
        Assert.Equal(Enum.GetValues<CurrencyType>(), currencies.Keys);
        foreach (var type in Enum.GetValues<CurrencyType>())
            Assert.True(StringTables.Has("Currency", type.ToString()), type.ToString());
        foreach (var rank in Enum.GetValues<ItemRank>())
            Assert.NotNull(content.GetItemGradePresentationData(rank).slotBg);
        foreach (var type in Enum.GetValues<ItemGreaterType>())
            Assert.NotNull(content.GetItemTypePresentationData(type).icon);
        foreach (var slot in Enum.GetValues<EquipmentSlot>())
            Assert.NotNull(content.GetItemSlotPresentationData(slot).icon);
        foreach (var stat in Enum.GetValues<Stat>())
            Assert.NotEqual($"Stat_{stat}", content.GetStatName(stat));
        Assert.NotEmpty(content.getAllItems());
        foreach (int id in content.getAllItems())
            Assert.NotEqual($"Item_{id}_Name", ContentDatabase.GetItemName(id));
        Check.NoErrors();
    }

    [Theory]
    [InlineData(Stat.MaxHp, 150, true, false, "<sprite name=statIcon> Max health <color=green>+150</color>")]
    [InlineData(Stat.MaxHp, -20, false, false, "Max health <color=red>-20</color>")]
    [InlineData(Stat.IncreasedDamageTaken, 0, false, false, "Damage taken <color=red>+0%</color>")]
    [InlineData(Stat.AllDamage, 12.5f, false, true, "12.5%")]
    [InlineData(Stat.DamageReduction, 12.5f, false, true, "12")]
    public void Stat_bonuses_are_formatted(Stat stat, float amount, bool withIcon, bool justValue, string expected) =>
        Assert.Equal(expected, ContentDatabase.GetFormattedStatBonusText(stat, amount, withIcon, justValue));

    [Theory]
    [InlineData(0.5f, "#FF9999", "0%")]
    [InlineData(1.1f, "#FF7F00", "40%")]
    [InlineData(2f, "#33CC33", "100%")]
    public void Rank_rolls_are_shown_as_colored_percentages(float roll, string color, string percentage) =>
        Assert.Equal($"<color={color}>{percentage}</color>", ContentDatabase.GetRankRollText(roll));
}
