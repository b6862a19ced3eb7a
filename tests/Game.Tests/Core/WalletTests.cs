namespace Game.Tests;

public class WalletTests
{
    private readonly CurrencyManager wallet;
    private readonly List<string> told = [];

    public WalletTests()
    {
        Playing.Start();
        wallet = SceneObject.Create("Wallet").Add<CurrencyManager>();
        wallet.OnCurrencyChange += (type, old, now) => told.Add($"{type} {old} {now}");
        wallet.RiftCurrencyChange += type => told.Add($"rift {type}");
        wallet.OnGemSpent += amount => told.Add($"spent {amount}");
    }

    [Fact]
    public void Amounts_stop_at_the_cap_and_at_zero_while_statistics_count_what_was_asked_for()
    {
        wallet.GetCurrencyData(CurrencyType.Gem).cap = 1000;
        try
        {
            wallet.AddAmount(CurrencyType.Gem, 900);
            wallet.AddAmount(CurrencyType.Gem, 500);
            wallet.AddAmount(CurrencyType.Gem, 0);
            wallet.RemoveAmount(CurrencyType.Gem, 1050);
        }
        finally
        {
            wallet.GetCurrencyData(CurrencyType.Gem).cap = 0;
        }

        Assert.Equal(["Gem 0 900", "Gem 900 1000", "spent 1050", "Gem 1000 0"], told);
        var account = ST.SaveManager.playerAccountData;
        Assert.Equal((1400, 1050), (account.currencyTrack[CurrencyType.Gem].earned, account.currencyTrack[CurrencyType.Gem].spent));
        Assert.Equal(1050, (long)account.shopData.totalGemsSpent);
    }

    [Fact]
    public void Rift_gems_are_kept_but_only_the_rift_hears_of_them()
    {
        wallet.AddAmount(CurrencyType.LargeRiftXpGem, 3);

        Assert.Equal(["rift LargeRiftXpGem"], told);
        Assert.Equal(3, wallet.GetAmount(CurrencyType.LargeRiftXpGem));
        Assert.True(wallet.CanAffordCurrency(CurrencyType.None, 1_000_000));
    }
}
