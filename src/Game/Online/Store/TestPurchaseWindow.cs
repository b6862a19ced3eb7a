namespace Game;

/// <summary>Asks the player to confirm a purchase with play money.</summary>
public sealed class TestPurchaseWindow : TestQuestion
{
    public Label productTitle = null!;
    public Label price = null!;
    public Label hint = null!;
    public Button buy = null!;
    public Button cancel = null!;

    public Task<bool> Ask(StoreProduct product, PlayMoney money)
    {
        productTitle.Text = RichText.Literal(product.LocalizedTitle);
        price.Text = RichText.Literal(product.LocalizedPriceText);
        bool isEnough = money.DaysToPlay == 0;
        hint.Text = ST.Text(isEnough ? "play_money_owned" : "play_money_missing", money.Owned, money.EachDay, money.DaysToPlay);
        buy.Interactable = isEnough;
        buy.Click.Add(() => End(true));
        cancel.Click.Add(() => End(false));
        return Answer;
    }
}
