namespace Game;

/// <summary>The wallet: it alone changes amounts.</summary>
public partial class CurrencyManager : Component
{
    protected override void Created() => RootManager.currencyManager = this;

    [NotBuilt]
    public long GetAmount(CurrencyType type)
    {
        NotBuilt.Report();
        return 0;
    }
}
