namespace Game;

/// <summary>The wallet: it alone changes amounts.</summary>
public partial class CurrencyManager : Component
{
    protected override void Created() => RootManager.currencyManager = this;
}
