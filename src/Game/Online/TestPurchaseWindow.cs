namespace Game;

/// <summary>The test store's till.</summary>
public sealed class TestPurchaseWindow : TestQuestion
{
    public Label productTitle = null!;
    public Label price = null!;
    public Button buy = null!;
    public Button cancel = null!;

    public Task<bool> Ask(StoreProduct product)
    {
        productTitle.Text = RichText.Literal(product.LocalizedTitle);
        price.Text = RichText.Literal(product.LocalizedPriceText);
        buy.Click.Add(() => End(true));
        cancel.Click.Add(() => End(false));
        return Answer;
    }
}
