namespace Game.Tests;

public class CurrencyTests
{
    private readonly CurrencyManager currencies;
    private readonly List<string> events = [];

    public CurrencyTests()
    {
        TestGame.Start();
        currencies = SceneObject.Create("Currencies").Add<CurrencyManager>();
        currencies.OnCurrencyChange += (type, old, now) => events.Add($"{type} {old} {now}");
        currencies.RiftCurrencyChange += type => events.Add($"rift {type}");
        currencies.OnGemSpent += amount => events.Add($"spent {amount}");
    }

    [Fact]
    public void Amounts_stop_at_cap_and_zero_but_statistics_count_the_requested_change()
    {
        currencies.GetCurrencyData(CurrencyType.Gem).cap = 1000;
        try
        {
            currencies.AddAmount(CurrencyType.Gem, 900);
            currencies.AddAmount(CurrencyType.Gem, 500);
            currencies.AddAmount(CurrencyType.Gem, 0);
            currencies.RemoveAmount(CurrencyType.Gem, 1050);
        }
        finally
        {
            currencies.GetCurrencyData(CurrencyType.Gem).cap = 0;
        }

        Assert.Equal(["Gem 0 900", "Gem 900 1000", "spent 1050", "Gem 1000 0"], events);
        var account = ST.SaveManager.playerAccountData;
        Assert.Equal((1400, 1050), (account.currencyTrack[CurrencyType.Gem].earned, account.currencyTrack[CurrencyType.Gem].spent));
        Assert.Equal(1050, (long)account.shopData.totalGemsSpent);
    }

    /// <summary>The player has 100 gold and 5 gems.</summary>
    [Theory]
    [InlineData(true, 100, 0, 5)]
    [InlineData(false, 100, 0, 6)]
    [InlineData(false, 101, 0, 5)]
    [InlineData(true, 60, 40, 0)]
    [InlineData(false, 60, 60, 0)]
    [InlineData(true, 0, 0, 0)]
    public void Price_is_paid_completely_or_not_at_all(bool isPaid, int gold, int moreGold, int gems)
    {
        currencies.AddAmount(CurrencyType.Gold, 100);
        currencies.AddAmount(CurrencyType.Gem, 5);
        Assert.Equal(isPaid, currencies.TryPay([new(CurrencyType.Gold, gold), new(CurrencyType.Gold, moreGold), new(CurrencyType.Gem, gems)]));
        Assert.Equal(
            isPaid ? (100 - gold - moreGold, 5 - gems) : (100, 5), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.Gem)));
    }

    [Fact]
    public void Rift_gems_only_raise_the_rift_event()
    {
        currencies.AddAmount(CurrencyType.LargeRiftXpGem, 3);

        Assert.Equal(["rift LargeRiftXpGem"], events);
        Assert.Equal(3, currencies.GetAmount(CurrencyType.LargeRiftXpGem));
        Assert.True(currencies.CanAffordCurrency(CurrencyType.None, 1_000_000));
    }
}
